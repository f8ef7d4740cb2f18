/*
 * Lets the user choose how protocols are printed and passes the choice on to `generate`. One
 * `options` object is the state of the open dialog: each control reports its change, `interlocked`
 * removes contradictions, and the result is stored and drawn again. Printing and mailing both go
 * through `start`, which closes the dialog and checks for an obstacle before any document is made.
 */
import { html, nothing, render } from 'lit-html'
import { live } from 'lit-html/directives/live.js'
import { repeat } from 'lit-html/directives/repeat.js'
import { data } from '#lib/data/settings.ts'
import { tell } from '#lib/dialog/question.ts'
import { askFields } from '#lib/form/ask.ts'
import type { AnyDialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import { drawnTick } from '#lib/form/drawn-controls.ts'
import * as field from '#lib/form/fields/inputs.ts'
import { preference } from '#lib/preference.ts'
import { suggest } from '#lib/widgets/suggest/suggest.ts'
import { knownEmails, obstacle, type Printable } from './documents.ts'
import { generate } from './generation.ts'
import { type Box, defaults, interlocked, lockedBoxes, offeredBoxes, type PrintOptions } from './options.ts'
import './printing.css'

const stored = preference<Partial<PrintOptions>>('LabProtPrintParams', 'browser', {})

interface Printing {
  /** Those of them that can be printed; all by default. */
  printable?: Printable[]
  warning?: string
}

/** Asks how the protocols are to be printed, and starts it. */
export async function openPrinting(
  chosen: Printable[],
  { printable = chosen, warning }: Printing = {},
): Promise<void> {
  // A double click would leave a second dialog below the first.
  if (document.getElementById('DocPrint')) return
  // The defaults fill in whatever the stored set lacks. Mailing is reset last, so a dialog never
  // opens with an address from storage.
  let options = interlocked({ ...defaults, ...stored.get(), toEmail: false, email: '' })
  const place = document.createElement('div')

  // The interlocked result replaces the earlier choice for good. Choosing Word, for example, sets
  // `fone` to 0 and clears the boxes except `inone`, and going back to PDF doesn't restore them.
  // Likewise `double` ticks `duplex`, which stays ticked when `double` is cleared.
  function change(changed: Partial<PrintOptions>): void {
    options = interlocked({ ...options, ...changed })
    stored.set(options)
    render(choices(options, change), place)
  }

  // Counts the printable protocols, not the chosen ones in the heading: with 5 chosen and 3
  // printable, 3 go to `generate`, and with none printable the user gets a message instead. The
  // dialog is closed by then in either case.
  function start(dialog: AnyDialog, wanted: PrintOptions) {
    dialog.close()
    const problem = obstacle(printable.length, wanted)
    return problem ? tell('error', ...problem) : generate(printable, wanted)
  }

  async function toEmail(dialog: AnyDialog): Promise<void> {
    // Undefined means that the question was cancelled, and the print dialog stays open. An address
    // that is too short goes on to `start`, where `obstacle` refuses it. The address goes into a
    // copy of the options, so it is not stored.
    const email = await dialog.visit.keep(askEmail(knownEmails(printable)))
    if (email !== undefined) await start(dialog, { ...options, toEmail: true, email })
  }

  // Fills `place` before the dialog opens, because the view only inserts that element. Later
  // changes redraw the choices inside it without drawing the dialog again.
  change({})
  // A missing setting counts as -1 and hides the mail button; 0 is enough to show it.
  const mayMail = Number(data.sets.laboratory?.smtp_conf ?? -1) > -1
  const { element } = await openFor(
    {
      area: 'laboratory/protocols',
      id: 'DocPrint',
      title: 'Печать документов',
      icon: 'fas fa-print',
      view: () => html`<h3 class="print-count">Выбрано докуметов: ${chosen.length}</h3>
        ${warning ? html`<p class="alert alert-warning">${warning}</p>` : nothing} ${place}`,
      buttons: (dialog) =>
        html`<button type="button" id="PrintToEmail" class="btn btn-secondary me-auto" ?hidden=${!mayMail} @click=${() => toEmail(dialog)}>
          <i class="fas fa-envelope" aria-hidden="true"></i> На почту
        </button>`,
      submit: 'Печать',
      submitted: (dialog) => start(dialog, options),
    },
    0,
  )
  // The choices are stored at once, so there is nothing to ask about when the dialog is left.
  for (const type of ['input', 'change']) place.addEventListener(type, (event) => event.stopPropagation())
  // With the focus on the submit button, Enter prints with the stored choices at once.
  element.querySelector<HTMLElement>('[type=submit]')?.focus()
}

const boxTexts: Record<Box, { label: string; tip?: string; id?: string }> = {
  remake: { label: 'Новый', tip: 'Сформировать по новой', id: 'DocPrintCreateNewBox' },
  inone: { label: 'Ускоренный', tip: 'Новый усовершенствованный алгоритм печати документов' },
  format_a5: { label: 'А5', tip: 'Подготовить в формате А5' },
  double: {
    label: '2 на лист',
    tip: 'Размещает 2 разных документа на 1 листе для двусторонней печати по короткой стороне',
  },
  duplex: {
    label: 'Двусторонний',
    tip: 'Если в документе будет нечетное количество страниц - добавляется пустая страница,\nчтобы при двусторонней печати документы не накладывались друг на друга',
    id: 'DuplexPrint',
  },
  for_etp: { label: 'Для ЭЦП' },
}

function choices(options: PrintOptions, change: (changed: Partial<PrintOptions>) => void) {
  // The browser ticks a clicked radio button by itself, and `interlocked` may then settle on
  // another value. `live` compares with the actual state of the input and not with the last drawn
  // value, so the two can't drift apart. The comparison is strict, which works for `fone` because
  // `interlocked` makes it the number 0 or 1.
  const radio = <Name extends 'ffile' | 'ftype' | 'fone'>(
    name: Name,
    value: PrintOptions[Name],
    label: string,
  ) =>
    html`<label class="form-check">
      <input class="form-check-input" type="radio" name=${name} value=${value}
        .checked=${live(options[name] === value)} @change=${() => change({ [name]: value })} />${label}
    </label>`

  // A locked box is still shown, with the value that the other box dictates; it just can't be
  // changed.
  const box = (name: Box) =>
    drawnTick({
      ...boxTexts[name],
      name,
      isDisabled: lockedBoxes(options).includes(name),
      isTicked: options[name],
      tick: (isTicked) => change({ [name]: isTicked }),
    })

  const group = (legend: string, controls: unknown) =>
    html`<fieldset class="print-choices"><legend class="form-label">${legend}</legend>${controls}</fieldset>`

  return html`
    ${group('Документ', [radio('ffile', 'prot', 'Протокол'), radio('ffile', 'act2', 'Акт (2 на лист)'), radio('ffile', 'act', 'Акт')])}
    ${group('Формат', [radio('ftype', 'pdf', 'PDF'), radio('ftype', 'doc', 'Word')])}
    ${group('Файлы', [radio('fone', 0, 'Разными файлами'), options.ftype === 'pdf' ? radio('fone', 1, 'Одним файлом') : nothing])}
    ${group('Параметры', repeat(offeredBoxes(options), String, box))}`
}

async function askEmail(known: string[]): Promise<string | undefined> {
  const answer = await askFields({
    title: 'Укажите EMail, на который нужно отправить документы:',
    fields: [field.email('email', 'EMail')],
    yes: 'Отправить',
    no: 'Отменить',
    ready(form) {
      const input = form.field<HTMLInputElement>('email')!
      // Finds the typed text anywhere in an address, whatever the case. Before anything is typed
      // all known addresses match, and with a minimum of 0 the list offers them straight away.
      const matching = (text: string) =>
        known.filter((email) => email.toLowerCase().includes(text.toLowerCase()))
      suggest(input, {
        minimum: 0,
        pause: 0,
        find: (text) => ({ entries: matching(text).map((email) => ({ value: email, title: email })) }),
      })
      // Opens the list, which otherwise opens when the input gets the focus: it has that already.
      input.dispatchEvent(new Event('focus'))
    },
  })
  return answer && String(answer.email ?? '').trim()
}
