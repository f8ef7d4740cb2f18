import type { ColDef, ColGroupDef } from 'ag-grid-community'

export const missingColumn = 'No row has the field of the column'

/** Runs in the page. Writes to the console which columns of a grid have no value in any row. */
export function watchColumns(prefix: string) {
  const checked = new WeakSet<object>()
  const fieldsOf = (columns: (ColDef | ColGroupDef)[]): string[] =>
    columns.flatMap((column) => ('children' in column ? fieldsOf(column.children) : column.field || []))

  new MutationObserver(() => {
    for (const [name, grid] of Object.entries(window.JT ?? {})) {
      if (checked.has(grid) || !document.getElementById(name)?.querySelector('.ag-cell')) continue
      const rows: object[] = []
      grid.tab.api.forEachNode(({ data }) => 'childCount' in data || rows.push(data))
      if (rows.length === 0) continue
      checked.add(grid)
      for (const field of fieldsOf(grid.tab.columnDefs ?? []))
        if (!rows.some((row) => field in row || `${field}_txt` in row))
          console.error(
            `${prefix} "${field}" in ${name}: mend it, or name it in the entity's fields or joins`,
          )
    }
  }).observe(document, { childList: true, subtree: true })
}

export const submittedForm = 'Submitted form: '

/**
 * Runs in the page. Writes to the console the names of a submitted form, also those of empty selects and tick boxes,
 * which are not sent.
 */
export function watchForms(prefix: string) {
  const tell = ({ target: form }: Event) => {
    if (!(form instanceof HTMLFormElement)) return
    const controls = form.querySelectorAll<HTMLInputElement>(
      ':is(select, input:not([type=file]))[name]:enabled',
    )
    const names = [...controls].map(({ name }) => name).filter(Boolean)
    console.debug(prefix + JSON.stringify({ path: form.getAttribute('action') ?? '', names }))
  }
  addEventListener('submit', tell, { capture: true })
}

export const strayWord = 'A value that is missing shows as a word: '
export const typedWord = 'Somebody has typed: '

/** Runs in the page. Writes to the console texts such as "№ null", and separately those that were typed. */
export function watchWords([shown, typed]: readonly [string, string]) {
  const words = /undefined|null|false|NaN/
  const stray = /(?<![\p{L}\p{N}_])(undefined|null|false|NaN)(?![\p{L}\p{N}_])/u

  function look(node: Node) {
    if (!words.test(node.textContent ?? '')) return
    if (!(node instanceof Text)) return node.childNodes.forEach(look)
    const holder = node.parentElement
    if (stray.test(node.data) && holder && !holder.closest('script, style, textarea, [contenteditable]'))
      console.error(
        `${shown}${node.data.trim()} (<${holder.localName} class="${holder.className}">, ${location.hash})`,
      )
  }

  addEventListener(
    'input',
    ({ target }) => {
      if (!(target instanceof HTMLElement)) return
      const text = 'value' in target ? String(target.value) : target.textContent
      if (stray.test(text)) console.debug(typed + text.trim())
    },
    { capture: true },
  )
  new MutationObserver((changes) => {
    for (const { type, target, addedNodes } of changes)
      if (type === 'characterData') look(target)
      else addedNodes.forEach(look)
  }).observe(document, { childList: true, characterData: true, subtree: true })
}
