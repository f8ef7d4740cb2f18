import { confirmed } from '../../dialog/question.ts'
import { returned } from '../../page/kept.ts'
import { isSessionEnd, RequestFailure } from '../../server/request.ts'
import type { Form } from '../form.ts'

/** Work that a form waits for before it is sent, such as files on their way. */
const pending = new WeakMap<HTMLFormElement, Set<Promise<void>>>()

/** The form is not sent before the work has ended. */
export function holdForm(form: HTMLFormElement, work: Promise<void>): void {
  const held = pending.get(form) ?? new Set()
  pending.set(form, held.add(work))
  work.finally(() => held.delete(work))
}

interface Filling {
  /** On its way. */
  coming?: Promise<void>
  /** Work that a later change has outdated may never end: who waits for it then waits for the later one. */
  giveWayTo(next: Promise<void>): void
  /** Looks up what has not come yet. */
  again?: () => void
}

/** By form, and by what is looked up. */
const fillings = new WeakMap<Element, Map<string, Filling>>()

/**
 * The form is not sent before it holds what follows from the user's latest change. When that can't be had, he is told,
 * and may send it without. What the end of the session has cut off is looked up again when he is back.
 */
export function holdUntilFilled(form: Form, what: string, lookUp: () => Promise<void>): void {
  const all = fillings.get(form.element) ?? new Map<string, Filling>()
  fillings.set(form.element, all)
  const before = all.get(what)
  if (!before) returned.on(() => all.get(what)?.again?.(), form.visit)

  const filling: Filling = { giveWayTo: () => {}, again: () => holdUntilFilled(form, what, lookUp) }
  all.set(what, filling)
  const end = (failure?: unknown) => {
    filling.coming = undefined
    if (!isSessionEnd(failure)) filling.again = undefined
  }
  const coming = new Promise<void>((resolve, reject) => {
    filling.giveWayTo = resolve
    lookUp().then(resolve, reject)
  }).then(end, (failure) => {
    end(failure)
    // The form that waits for it has not been sent: nothing of it can be stored already.
    if (failure instanceof RequestFailure) failure.isChange = false
    throw failure
  })
  filling.coming = coming
  before?.giveWayTo(coming)
}

const comingInto = (form: Element) =>
  [...(fillings.get(form)?.values() ?? [])].flatMap(({ coming }) => coming ?? [])

const questions = new WeakMap<HTMLFormElement, () => Promise<boolean>>()

/** Asks the user each time before the form is sent. Unless he agrees, it stays open with what was typed. */
export function askBefore(form: HTMLFormElement, question: () => Promise<boolean>): void {
  questions.set(form, question)
}

export async function mayBeSent(form: HTMLFormElement): Promise<boolean> {
  // One may lead to another.
  while (comingInto(form).length) await Promise.all(comingInto(form))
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
