import { render, type TemplateResult } from 'lit-html'
import { AsyncDirective, directive } from 'lit-html/async-directive.js'
import { pageInit } from '../marked.ts'
import type { Visit } from '../visit.ts'
import { failedState, loadingState } from './states.ts'

/** Content that runs by itself within a template: a grid screen, a list panel, fields saved one by one, a map. */
export interface Embeddable {
  /** While the id stays the same, rendering the template again leaves the content alone. */
  id: string
  view(visit: Visit): TemplateResult
  enter(visit: Visit, element: HTMLElement): unknown
}

class Embed extends AsyncDirective {
  #running?: { id: string; element: HTMLElement; visit: Visit }

  render(content: Embeddable, outer: Visit): HTMLElement {
    if (this.#running?.id === content.id) return this.#running.element
    this.#running?.visit.end()
    const visit = outer.inner()
    const element = document.createElement('div')
    element.className = 'embedded'
    render(content.view(visit), element)
    this.#running = { id: content.id, element, visit }
    // The element is in the page only after the template around it was rendered.
    queueMicrotask(() => startWhenShown(content, element, visit))
    return element
  }

  protected override disconnected(): void {
    this.#running?.visit.end()
  }
}

function startWhenShown(content: Embeddable, element: HTMLElement, visit: Visit): void {
  if (!visit.alive) return
  const hiddenPane = element.closest('.tab-pane:not(.active)')
  if (hiddenPane) {
    hiddenPane.addEventListener('tab-shown', () => startWhenShown(content, element, visit), { once: true })
    return
  }
  pageInit(element)
  content.enter(visit, element)
}

/**
 * Puts such content into a template. It starts when its tab is first shown, and ends when the template no longer
 * includes it.
 */
export const embed = directive(Embed)

/** Content whose code is loaded when it is first shown, such as a list that a `public.ts` offers. */
export function loadedLater(id: string, load: () => Promise<Embeddable>): Embeddable {
  async function enter(visit: Visit, element: HTMLElement): Promise<void> {
    const content = await visit.keep(load()).catch((failure) => {
      render(
        failedState('Не удалось загрузить данные', () => enter(visit, element)),
        element,
      )
      throw failure
    })
    render(content.view(visit), element)
    pageInit(element)
    content.enter(visit, element)
  }
  return { id, view: () => loadingState, enter }
}
