import { html, nothing, render } from 'lit-html'
import { type ProgressState, type ProgressView, progressLines } from './notice.ts'
import { blockUI, waitProgress } from './overlay.ts'
import { tell } from './question.ts'

/** Covers an element with the wait overlay while a job runs. Its second line shows the progress. */
export function overlayProgress(element: HTMLElement): ProgressView {
  const unblock = blockUI(element)
  const say = (text: string) => waitProgress(element, text)
  return {
    title: say,
    message: say,
    percent: (value) => say(`${Math.round(value)} %`),
    fail(message) {
      unblock()
      tell('error', 'Ошибка', message)
    },
    done: unblock,
    close: unblock,
  }
}

/** Shows a job's progress in a part of a dialog. */
export function progressIn(place: HTMLElement, title: string, sign?: string): ProgressView {
  const state: ProgressState = { title, message: '', share: 0, sign }
  const draw = (change: Partial<ProgressState>, look = '') =>
    render(html`<div class=${look}>${progressLines(Object.assign(state, change))}</div>`, place)
  draw({})
  return {
    title: (title) => draw({ title }),
    message: (message) => draw({ message }),
    percent: (value, label) => draw({ share: Math.round(value), label }),
    fail: (message) => draw({ message }, 'text-danger'),
    done: () => draw({ share: 100 }),
    close: () => render(nothing, place),
  }
}
