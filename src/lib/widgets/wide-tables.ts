/*
 * Marks the parent of a table that is wider than it with a class, and measures again when either
 * changes size.
 */
import { whenDrawn } from '../marked.ts'

function measure(table: Element): void {
  const parent = table.parentElement
  parent?.classList.toggle('force-table-responsive', table.scrollWidth > parent.clientWidth)
}

const sizes = new ResizeObserver((entries) => {
  // A target is a table itself or a parent of tables.
  for (const { target } of entries)
    for (const table of target.matches('.table') ? [target] : target.querySelectorAll(':scope > .table'))
      measure(table)
})

/** Lets a table that is too wide scroll sideways. */
whenDrawn('.table', (table) => {
  sizes.observe(table)
  if (table.parentElement) sizes.observe(table.parentElement)
})
