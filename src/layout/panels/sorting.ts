import type Sortable from 'sortablejs'
import { whenDrawn } from '#lib/marked.ts'
import { currentVisit } from '#lib/routes.ts'

const columns = new WeakMap<Element, Sortable>()

/** Lets the columns' content recompute its size. */
export const tellResized = () => document.body.dispatchEvent(new Event('resize', { bubbles: true }))

export const setSortable = (column: Element | null, on: boolean) =>
  column && columns.get(column)?.option('disabled', !on)

/** Panels can be moved by their headers within a column and between all columns of the page. */
whenDrawn('.portlets', async (column) => {
  const visit = currentVisit()
  // Loaded when the pointer first moves, to keep the library out of the first screen.
  await new Promise((moved) => {
    for (const type of ['pointermove', 'pointerdown'])
      document.addEventListener(type, moved, { once: true, signal: visit.signal })
  })
  const { default: Sortable } = await visit.keep(import('sortablejs'))
  const sortable = Sortable.create(column, {
    group: 'portlets',
    handle: '.panel-header',
    draggable: '.panel',
    // A finger that only passes over a header scrolls the page.
    delay: 250,
    delayOnTouchOnly: true,
    filter: 'button, a, input, select',
    preventOnFilter: false,
    animation: 150,
    forceFallback: true,
    fallbackOnBody: true,
    fallbackTolerance: 3,
    ghostClass: 'panel-placeholder',
    fallbackClass: 'panel-dragged',
    onAdd: tellResized,
  })
  columns.set(column, sortable)
  column.classList.add('is-sortable')
  visit.onEnd(() => sortable.destroy())
})
