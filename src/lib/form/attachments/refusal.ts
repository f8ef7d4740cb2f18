import { isAccepted } from '../../server/files/upload.ts'

export interface FileLimits {
  /** The types that are taken, such as `image/*,application/pdf,.zip`; all by default. */
  accepted?: string
  /** The largest size. */
  megabytes?: number
}

const typeNames: [type: RegExp, name: string][] = [
  [/^image\//, 'изображения'],
  [/pdf$/, 'PDF'],
  [/word|^\.docx?$/, 'Word'],
  [/excel|spreadsheet|^\.xlsx?$/, 'Excel'],
  [/powerpoint|presentation/, 'PowerPoint'],
  [/zip/, 'ZIP'],
  [/rar/, 'RAR'],
]

const nameOf = (type: string) =>
  typeNames.find(([pattern]) => pattern.test(type))?.[1] ??
  (type.startsWith('.') ? type.slice(1).toUpperCase() : '')

/** Why a file is not sent, in words for the user; nothing when it may be. */
export function refusalOf(
  file: Pick<File, 'name' | 'type' | 'size'>,
  { accepted, megabytes }: FileLimits,
): string | undefined {
  if (accepted && !isAccepted(file, accepted)) {
    const names = new Set(
      accepted
        .split(',')
        .map((type) => nameOf(type.trim()))
        .filter(Boolean),
    )
    return `Файл «${file.name}» не подходит по типу.${names.size ? ` Можно загрузить: ${[...names].join(', ')}` : ''}`
  }
  if (megabytes && file.size > megabytes * 2 ** 20) return `Файл «${file.name}» больше ${megabytes} МБ`
}
