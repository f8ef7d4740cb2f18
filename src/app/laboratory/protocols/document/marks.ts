/** How a requirement was assessed. */
export const Mark = { none: 0, conforms: 1, fails: 2, notApplicable: 3 } as const

/** Requirement id → its mark. Null is not assessed, like 0. */
export type Marks = Record<string, number | null>

export const markOf = (marks: Marks, id: number | string): number => Number(marks[id] ?? Mark.none)
