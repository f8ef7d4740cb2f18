/**
 * What the frame has, as a set of marks: `.name` is a class of the body, `@name=value` a cookie, `#name` a ticked
 * box of the appearance panel; `narrow` stands while the side bar slides over the page instead of beside it.
 */
export type Look = ReadonlySet<string>
export type Step = (look: Look) => Look

export const same: Step = (look) => look

export const steps =
  (...all: Step[]): Step =>
  (look) =>
    all.reduce((current, step) => step(current), look)

export const add =
  (...marks: string[]): Step =>
  (look) =>
    new Set([...look, ...marks])

export const drop =
  (...marks: string[]): Step =>
  (look) =>
    new Set([...look].filter((mark) => !marks.includes(mark)))

export const dropAll =
  (...beginnings: string[]): Step =>
  (look) =>
    new Set([...look].filter((mark) => !beginnings.some((beginning) => mark.startsWith(beginning))))

/** Replaces all marks of the same prefix by this one. */
export const replace = (beginning: string, end: string) => steps(dropAll(beginning), add(beginning + end))

export const when =
  (mark: string, step: Step, otherwise = same): Step =>
  (look) =>
    look.has(mark) ? step(look) : otherwise(look)

export const cookieOf = (look: Look, name: string) =>
  [...look].find((mark) => mark.startsWith(`@${name}=`))?.slice(name.length + 2)
