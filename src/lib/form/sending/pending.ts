import { confirmed } from '../../dialog/question.ts'

/** Work that a form waits for before it is sent, such as files on their way. */
const pending = new WeakMap<HTMLFormElement, Set<Promise<void>>>()

/** The form is not sent before the work has ended. */
export function holdForm(form: HTMLFormElement, work: Promise<void>): void {
  const held = pending.get(form) ?? new Set()
  pending.set(form, held.add(work))
  work.finally(() => held.delete(work))
}

interface Filling {
  filled: Promise<void>
  /** Work that a later change has outdated may never end: who waits for it then waits for the later one. */
  giveWayTo(next: Promise<void>): void
}

const filling = new WeakMap<Element, Filling>()

/**
 * The form is not sent before it holds what follows from the user's latest change. When that can't be had, he is told,
 * and may send it without.
 */
export function holdUntilFilled(form: Element, work: Promise<void>): void {
  let giveWayTo: Filling['giveWayTo'] = () => {}
  const filled = new Promise<void>((resolve, reject) => {
    giveWayTo = resolve
    work.then(resolve, reject)
  }).finally(() => {
    if (filling.get(form)?.filled === filled) filling.delete(form)
  })
  filling.get(form)?.giveWayTo(filled)
  filling.set(form, { filled, giveWayTo })
}

const questions = new WeakMap<HTMLFormElement, () => Promise<boolean>>()

/** Asks the user each time before the form is sent. Unless he agrees, it stays open with what was typed. */
export function askBefore(form: HTMLFormElement, question: () => Promise<boolean>): void {
  questions.set(form, question)
}

export async function mayBeSent(form: HTMLFormElement): Promise<boolean> {
  await filling.get(form)?.filled
  return (await questions.get(form)?.()) ?? true
}

export const isHeld = (form: HTMLFormElement) => Boolean(pending.get(form)?.size)

/** Waits for the form's uploads. True when all arrived, or the user goes on without those that failed. */
export async function uploadsSettled(form: HTMLFormElement): Promise<boolean> {
  await Promise.all(pending.get(form) ?? [])
  const failed = [...form.querySelectorAll<HTMLElement>('[data-failed-file]')].map(
    ({ dataset }) => dataset.failedFile,
  )
  if (!failed.length || form.matches('.autosave')) return true
  return confirmed({
    title: 'Не все файлы загружены',
    text: `Не загружены: ${failed.join(', ')}`,
    yes: 'Сохранить без них',
    no: 'Вернуться',
  })
}
