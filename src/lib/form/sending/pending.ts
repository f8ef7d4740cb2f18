/** Work that a form waits for before it is sent, such as files on their way. */
const pending = new WeakMap<Element, Set<Promise<void>>>()

/** The form is not sent before the work has ended, well or not. */
export function holdForm(form: Element, work: Promise<void>): void {
  const held = pending.get(form) ?? new Set()
  pending.set(form, held.add(work))
  work.finally(() => held.delete(work))
}

export const isHeld = (form: Element) => Boolean(pending.get(form)?.size)

export const untilFree = (form: Element) => Promise.allSettled(pending.get(form) ?? [])
