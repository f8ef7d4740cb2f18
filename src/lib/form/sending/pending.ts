/** Work that a form waits for before it is sent, such as files on their way. */
const pending = new WeakMap<HTMLFormElement, Set<Promise<boolean>>>()

/** The form is not sent before the work has ended, and not at all when it fails meanwhile. */
export function holdForm(form: HTMLFormElement, work: Promise<boolean>): void {
  const held = pending.get(form) ?? new Set()
  pending.set(form, held.add(work))
  work.finally(() => held.delete(work))
}

export const isHeld = (form: HTMLFormElement) => Boolean(pending.get(form)?.size)

/** True when nothing that was awaited has failed. */
export async function settled(form: HTMLFormElement): Promise<boolean> {
  const outcomes = await Promise.all(pending.get(form) ?? [])
  return outcomes.every(Boolean)
}
