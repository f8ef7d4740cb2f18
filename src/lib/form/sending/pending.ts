/** Work that a form waits for before it is sent, such as uploads. */
const pending = new WeakMap<Element, Set<Promise<unknown>>>()

/** The form isn't sent until the work has ended, successfully or not. */
export function holdForm(form: Element, work: Promise<unknown>): void {
  const held = pending.get(form) ?? new Set()
  pending.set(form, held.add(work))
  work.finally(() => held.delete(work))
}

const patience = 5000

/** A form waits a few seconds for a look-up, and is then sent without its result. */
export async function holdForLookUp(form: Element, lookUp: Promise<unknown>): Promise<void> {
  const givenUp = new Promise((resolve) => setTimeout(resolve, patience))
  holdForm(form, Promise.race([Promise.allSettled([lookUp]), givenUp]))
  await lookUp
}

export const isHeld = (form: Element) => Boolean(pending.get(form)?.size)

export const untilFree = (form: Element) => Promise.allSettled(pending.get(form) ?? [])
