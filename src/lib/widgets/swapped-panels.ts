import { whenDrawn } from '../marked.ts'

/** Panels that swap places: a panel that is dropped on another one sends it to its own former place. */
whenDrawn('.sortable', async (container) => {
  const { default: Sortable } = await import('sortablejs')
  const panels = () => [...document.querySelectorAll('.sortable > div')]
  let before: Element[] = []
  Sortable.create(container, {
    group: 'sortable',
    handle: '.panel-header',
    draggable: 'div',
    animation: 150,
    onStart: () => (before = panels()),
    onEnd({ item }) {
      const [from, to] = [before.indexOf(item), panels().indexOf(item)]
      if (from === to) return
      const pushed = before[to]!
      const neighbour = panels()[from]!
      if (from < to) neighbour.before(pushed)
      else neighbour.after(pushed)
    },
  })
})
