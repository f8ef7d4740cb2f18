/*
 * Holds the codes of normative documents and their requirements with the labels, icons and colors
 * that show them. Most tables are constants; `visibility` and `conditionCodes` build one from what
 * they are given. The numbers are values of records, so changing one alters the meaning of
 * existing data, while the order argument affects just the order of the codes.
 */
import { type Code, codeTable } from '#lib/data/codes.ts'
import { Assessment, Standard } from '../../codes.ts'

export const allFamilies = -1

/** `gost` of a normative document. */
export const families = codeTable(
  {
    [allFamilies]: { label: 'Все ГОСТы' },
    [Standard.gost53780]: { label: '53780' },
    [Standard.gost33984]: { label: '33984.1' },
  },
  [allFamilies, Standard.gost53780, Standard.gost33984],
)

/** The digits of a document's `srv`. They are not the kinds of assessment. */
const WorkType = { periodic: 0, partial: 1, examination: 2, full: 3 } as const

/**
 * Translates a kind of assessment into its `srv` digit; a kind without an entry gives undefined.
 */
export const workTypeOf: Record<number, number> = {
  [Assessment.periodic]: WorkType.periodic,
  [Assessment.partial]: WorkType.partial,
  [Assessment.examination]: WorkType.examination,
  [Assessment.full]: WorkType.full,
}

export const workTypes = codeTable({
  [WorkType.periodic]: { label: 'Периодика' },
  [WorkType.partial]: { label: 'Частичка' },
  [WorkType.examination]: { label: 'Обследование' },
  [WorkType.full]: { label: 'Полное' },
})

/**
 * Replaces each known digit once and leaves other characters alone: '3,1' becomes '3,Частичка '
 * and then 'Полное ,Частичка '. The labels must stay free of digits, or a later step would replace
 * inside an earlier label. `??` keeps the number 0 as '0', so that null, undefined and '' alone
 * read as 'Все'.
 */
export const workTypesText = (srv: unknown): string =>
  workTypes.codes.reduce(
    (text, digit) => text.replace(digit, `${workTypes.get(digit)!.label} `),
    String(srv ?? '') || 'Все',
  )

/**
 * The value counts as a flag for hiding: 0 is shown, 1 is hidden.
 */
export const visibility = (shown: string, hidden: string, order?: number[]) =>
  codeTable(
    {
      0: { label: shown, icon: 'fas fa-eye', color: 'text-success' },
      1: { label: hidden, icon: 'fas fa-eye-slash', color: 'text-secondary' },
    },
    order,
  )

const ticked = { icon: 'far fa-square-check', color: 'text-success' }

/**
 * The order puts 0, the mark still to be given, after the three real answers.
 */
export const defaultMarks = codeTable(
  {
    0: { label: 'Нужно указать', icon: 'far fa-square', color: 'text-secondary' },
    1: { label: 'Выполняется', ...ticked },
    2: { label: 'Не выполняется', icon: 'fas fa-exclamation', color: 'text-danger' },
    3: { label: 'Не применимо', icon: 'fas fa-circle-stop', color: 'text-warning' },
  },
  [1, 2, 3, 0],
)

export interface Condition {
  name: string
  heading: string
  /** The lifts that the values 1 and 2 leave out. */
  excludes: Pick<Code, 'label' | 'icon'>[]
}

/**
 * The position within `excludes` decides the value: the first entry is 1, the second 2. Swapping
 * two entries would reverse what existing records mean.
 */
export const conditions: Condition[] = [
  { name: 'n_elsh', heading: 'Электро', excludes: [{ label: 'Электрический привод', icon: 'fas fa-bolt' }] },
  { name: 'n_gid', heading: 'Гидро', excludes: [{ label: 'Гидравлический привод', icon: 'fas fa-droplet' }] },
  {
    name: 'n_25',
    heading: '25 лет',
    excludes: [
      { label: 'Больше 25 лет', icon: 'fas fa-greater-than' },
      { label: 'Меньше 25 лет', icon: 'fas fa-less-than' },
    ],
  },
  {
    name: 'n_rdoor',
    heading: 'АвтоДвери',
    excludes: [
      { label: 'Автоматические двери', icon: 'fas fa-elevator' },
      { label: 'Распашные двери', icon: 'fas fa-door-open' },
    ],
  },
  {
    name: 'n_lp',
    heading: 'Без ЛП',
    excludes: [
      { label: 'Без ловителей противовес', icon: 'fas fa-link-slash' },
      { label: 'С ловителями противовеса', icon: 'fas fa-link' },
    ],
  },
]

/**
 * Numbers the codes by position, with 'Применимо' in front as 0. For `n_25` this gives 0
 * 'Применимо', 1 'Больше 25 лет' and 2 'Меньше 25 лет', in the order 2, 1, 0; a condition with a
 * single exclusion has just 1 and 0.
 */
export function conditionCodes({ excludes }: Condition) {
  const codes = [
    { label: 'Применимо', ...ticked },
    ...excludes.map((lifts) => ({ ...lifts, color: 'text-danger' })),
  ]
  return codeTable(Object.fromEntries(codes.entries()), [...codes.keys()].reverse())
}

export const criticalities = codeTable({
  0: { label: 'Рекомендация', icon: 'fas fa-bullhorn', color: 'text-success' },
  5: { label: 'Не критично', icon: 'fas fa-exclamation', color: 'text-warning' },
  9: { label: 'Критично', icon: 'fas fa-xmark', color: 'text-danger' },
})
