export interface PrintOptions {
  ftype: 'pdf' | 'doc'
  /** The protocol, its act, or acts two to a sheet. */
  ffile: 'prot' | 'act' | 'act2'
  /** 1 joins all documents into one file. */
  fone: 0 | 1
  /** The server makes all documents in one job. */
  inone: boolean
  remake: boolean
  /** A blank page follows an odd number of pages. */
  duplex: boolean
  format_a5: boolean
  for_etp: boolean
  /** Two different documents on a sheet. */
  double: boolean
  toEmail: boolean
  email: string
}

export const defaults: PrintOptions = {
  ftype: 'pdf',
  ffile: 'act',
  fone: 0,
  inone: true,
  remake: false,
  duplex: false,
  format_a5: false,
  toEmail: false,
  for_etp: false,
  double: false,
  email: '',
}

/** In the order in which the dialog shows them. */
const boxes = ['remake', 'inone', 'format_a5', 'double', 'duplex', 'for_etp'] as const

export type Box = (typeof boxes)[number]

export function offeredBoxes({ ftype, ffile, fone }: PrintOptions): Box[] {
  if (ftype === 'doc') return ['inone']
  const offered: Record<Box, boolean> = {
    remake: ffile === 'prot',
    inone: true,
    format_a5: ffile === 'act',
    double: ffile === 'act' && fone === 1,
    duplex: true,
    for_etp: ffile === 'prot' && fone === 0,
  }
  return boxes.filter((box) => offered[box])
}

/** The boxes whose value another box dictates. */
export function lockedBoxes({ format_a5, double }: PrintOptions): Box[] {
  if (format_a5) return ['double']
  return double ? ['format_a5', 'duplex'] : []
}

/** The options without contradictions between them. */
export function interlocked(chosen: PrintOptions): PrintOptions {
  const options: PrintOptions = { ...chosen, fone: chosen.ftype === 'pdf' && Number(chosen.fone) ? 1 : 0 }
  const offered = offeredBoxes(options)
  for (const box of boxes) options[box] &&= offered.includes(box)
  options.double &&= !options.format_a5
  options.duplex ||= options.double
  return options
}
