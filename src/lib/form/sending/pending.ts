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

const questions = new WeakMap<HTMLFormElement, () => Promise<boolean>>()

/** Asks the user each time before the form is sent. Unless he agrees, it stays open with what was typed. */
export function askBefore(form: HTMLFormElement, question: () => Promise<boolean>): void {
  questions.set(form, question)
}

export const mayBeSent = async (form: HTMLFormElement) => (await questions.get(form)?.()) ?? true
