import type { Visit } from '#lib/visit.ts'

/** Operates the page as a user does, and stops when the session ends. A missing element throws, which ends the run. */
export class Hands {
  readonly #session: Visit

  constructor(session: Visit) {
    this.#session = session
  }

  pause(milliseconds: number): Promise<void> {
    return new Promise((resolve) => this.#session.after(milliseconds, resolve))
  }

  find<T extends HTMLElement>(selector: string, text = ''): T {
    const found = [...document.querySelectorAll<T>(selector)].find((one) => one.textContent.includes(text))
    if (!found) throw new Error(`Not on the screen: ${selector} ${text}`)
    return found
  }

  type(selector: string, text: string): void {
    const input = this.find<HTMLInputElement>(selector)
    input.focus()
    input.value = text
    input.dispatchEvent(new Event('input', { bubbles: true }))
  }

  suggestions(part = ''): HTMLElement[] {
    return [...document.querySelectorAll<HTMLElement>(`.choice-list .choice ${part}`)]
  }

  submit(form: string): void {
    this.find<HTMLFormElement>(`#${form}`).requestSubmit()
  }
}
