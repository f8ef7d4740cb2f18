import type { Flag } from '#lib/data/settings.ts'

/** The tables that may start with default marks. */
export type AutoFill = 'auto_controltab' | 'auto_visualelka' | 'auto_metal'

/** The laboratory's branch of the settings tree: `data.sets.laboratory`. */
interface LaboratorySettings {
  /** Prefix of the instruments' inventory numbers. */
  InvN_SI?: string
  lab_demo?: Flag | Partial<Record<AutoFill, Flag>> | null
  /** Id of the mail server; -1 forbids sending. */
  smtp_conf?: number | string
  /** The protocol page records where the tests took place. */
  prot_ctrl_gps?: Flag
  /** Protocols are signed electronically. */
  prot_etp?: Flag
  /** A defect may have no days to be fixed in. */
  prot_null_dayoff?: Flag
  /** A finding need not name a requirement. */
  prot_without_tab2?: Flag
  /** A periodic protocol may leave this header field empty. */
  [waiver: `prot_nt_${string}`]: Flag | undefined
  /** Whether data may be copied from another protocol, by kind: partial, full, examination, periodic. */
  canCopyChst?: Flag
  canCopyFull?: Flag
  canCopyObsr?: Flag
  canCopyPerr?: Flag
}

declare module '#lib/data/settings.ts' {
  interface Settings {
    laboratory?: LaboratorySettings
  }
}
