/*
 * Lets the user tick instruments from the registry and shows the result of the import in the same
 * table. The dialog loads the list, then hands the ticked records to source.start together with a
 * view, and the importer reports through that view whenever it has news. Results are kept in a map
 * beside the list, and each report redraws the rows from both. The import itself, and any guard
 * against starting it twice, is left to the source.
 */
import { html, nothing, render } from 'lit-html'
import { tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import type { ListReader, RegistryId, RegistryInstrument } from './records.ts'
import { openTableDialog } from './registry-dialog.ts'

/** What an import may show in its dialog. */
export interface ImportView {
  imported(id: RegistryId): void
  failed(id: RegistryId, reason?: string): void
  /** Shows how far the import is, in place of the table and the buttons; without content they come back. */
  progress(content?: unknown): void
}

interface ImportSource {
  instruments: ListReader<RegistryInstrument>
  /** The table is filled; results of an import that an earlier dialog started may still come. */
  shown?(view: ImportView): void
  /** Shows that the list or the choice is empty; by default in a message. */
  refuse?(dialog: Dialog, text: string): void
  /** Imports the ticked instruments, given in the table's order. */
  start(instruments: RegistryInstrument[], view: ImportView): unknown
}

const sign = (look: string, title: string) =>
  html`<i class=${look} role="img" title=${title} aria-label=${title}></i>`

/** True for an imported instrument, or why it could not be imported. */
type Result = true | string

/**
 * A failed instrument shows a cross with the reason in place of its number but keeps its box, so
 * it can be tried again. An imported one has a sign instead of the box and can't be ticked any
 * more.
 */
function row(instrument: RegistryInstrument, place: number, result?: Result) {
  const { id, inventory_number, factory_number, equipment_name } = instrument
  return html`<tr>
    <td>${typeof result === 'string' ? sign('fas fa-xmark text-danger', result) : place + 1}</td>
    <td>${
      result === true
        ? sign('far fa-square-check text-success', 'Успешно импортировано')
        : html`<input type="checkbox" class="form-check-input priborList" id="pr_${id}" name="pr_${id}" value=${id} />`
    }</td>
    <td>${inventory_number}</td>
    <td>${factory_number}</td>
    <td><label for="pr_${id}">${equipment_name}</label></td>
  </tr>`
}

/**
 * The ticks live only in the page, so they are read from it each time; imported rows have no box
 * and are not found.
 */
const boxesOf = ({ element }: Dialog) => [...element.querySelectorAll<HTMLInputElement>('.priborList')]

const selectAll = (dialog: Dialog, look: string) => html`<button
  type="button"
  class="btn btn-secondary registry-choosing ${look}"
  hidden
  @click=${() => {
    for (const box of boxesOf(dialog)) box.checked = true
  }}
>Выделить все</button>`

function showProgress({ element }: Dialog, content?: unknown): void {
  // Only undefined brings the table and buttons back. The buttons are rendered hidden, so it takes
  // a first call without content to reveal them.
  for (const part of element.querySelectorAll('.registry-choosing, .registry-table'))
    part.toggleAttribute('hidden', content !== undefined)
  render(content ?? nothing, element.querySelector<HTMLElement>('#impsiprogbar')!)
}

/**
 * A click's detail counts clicks in quick succession: the second of a double click has 2 and is
 * ignored, while a button pressed from the keyboard gives 0 and passes.
 */
const isSecondClick = ({ detail }: MouseEvent) => detail > 1

export function importInstruments(source: ImportSource): Promise<void> {
  // Does nothing until the list has loaded. The button calls it through this variable, so it picks
  // up the real function assigned below.
  let startImport = () => {}
  return openTableDialog(
    {
      id: 'FormSIfgisImpList',
      title: 'Средства измерений во ФГИС',
      above: (dialog) =>
        html`${selectAll(dialog, 'btn-sm mb-2')}<div id="impsiprogbar" class="text-center" role="status"></div>`,
      headings: ['№', html`<span class="visually-hidden">Выбор</span>`, 'Инв.№', 'Зав.№', 'Название'],
      buttons: (dialog) => html`${selectAll(dialog, 'me-auto')}
        <button
          type="button"
          class="btn btn-primary order-last registry-choosing"
          hidden
          @click=${(event: MouseEvent) => isSecondClick(event) || startImport()}
        >Импорт</button>`,
    },
    async (dialog, showRows) => {
      const { visit } = dialog
      const refuse = (text: string) =>
        source.refuse ? source.refuse(dialog, text) : void tell('error', 'Ошибка!', text)
      const list = await visit.keep(source.instruments(visit))
      if (!list?.length) {
        dialog.close()
        return refuse('Средства измерения во ФГИС не найдены')
      }

      // Keyed by the id as text, so that 5 and "5" mean the same instrument.
      const results = new Map<string, Result>()
      const draw = () => showRows(list.map((one, place) => row(one, place, results.get(String(one.id)))))
      function mark(id: RegistryId, result: Result) {
        // A repeated import fails because the first one has succeeded.
        if (results.get(String(id)) !== true) results.set(String(id), result)
        draw()
      }
      const view: ImportView = {
        imported: (id) => mark(id, true),
        // An empty reason also gets the general text, because otherwise the cross would have no
        // hint.
        failed: (id, reason) => mark(id, reason || 'Не удалось импортировать СИ!'),
        progress: (content) => showProgress(dialog, content),
      }
      draw()
      view.progress()
      source.shown?.(view)

      // Enter on a tick box starts the import too; the repeats of a held key are ignored, so it
      // starts once.
      visit.on<'keydown'>(dialog.element, 'keydown', ({ key, repeat, target }) => {
        if (key === 'Enter' && !repeat && target instanceof HTMLInputElement) startImport()
      })
      startImport = () => {
        // Boxes hold their ids as text, hence the String below: with 4 and 9 ticked the set is "4"
        // and "9". Filtering the list by it keeps the table's order and passes whole records
        // instead of bare ids.
        const ticked = new Set(boxesOf(dialog).flatMap((box) => (box.checked ? box.value : [])))
        if (!ticked.size) return refuse('Вы не выбрали ни одного СИ')
        source.start(
          list.filter(({ id }) => ticked.has(String(id))),
          view,
        )
      }
    },
  )
}
