/*
 * Runs the dialog in which a user chooses a source protocol and ticks what to take from it. The
 * source comes either from a second dialog with a journal or from the last choice kept in the
 * browser. Both ways end in `choose`, which puts the id into a hidden field and redraws the line
 * that names the source. Submitting reads that field and the ticks, hands them to `copy`, and
 * closes the dialog only if that returns true.
 */
import { html, nothing, render } from 'lit-html'
import { blockUI } from '#lib/dialog/overlay.ts'
import { confirmed, tell } from '#lib/dialog/question.ts'
import type { Dialog } from '#lib/form/dialog/dialog.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import { anyOf } from '#lib/grid/screen.ts'
import { iconButton } from '#lib/page/panel.ts'
import { preference } from '#lib/preference.ts'
import { phrase } from '#lib/text/phrase.ts'
import { Status } from '../../codes.ts'
import type { OlderKeys } from '../document/document.ts'
import { journalToPick } from '../journal/journal.ts'
import type { JournalRow } from '../journal/row.ts'
import type { OpenProtocol } from '../open-protocol.ts'
import { boxesOf, type CopyingKind } from './boxes.ts'
import { copy } from './copy.ts'

interface Chosen {
  id: number | string
  title: string
}

const choosing = { icon: 'question', yes: 'Выбрать', no: 'Отменить', outside: false } as const

/** Lets the user pick a protocol of the same kind, drive and family of standards. */
async function selectProt({ record, visit }: OpenProtocol, picked: (source: Chosen) => void): Promise<void> {
  // Uses `dialog`, which is assigned further down, so it may run only after `openFor` has
  // resolved.
  async function pick({ id, address_txt = '', idnum = '' }: JournalRow): Promise<void> {
    // Written as a negation so that NaN is turned away too: a missing id gives NaN, and `NaN > 0`
    // is false.
    if (!(Number(id) > 0)) return
    const question = {
      ...choosing,
      title: `Выбрать протокол ${id} для копирования?`,
      text: html`${address_txt}<br />Зав.№ ${idnum}`,
    }
    // Without a yes the list stays open and another row can be picked.
    if (!(await dialog.visit.keep(confirmed(question)))) return
    dialog.close()
    // The default above replaces only a missing `idnum`; null passes it and is shown as a dash.
    picked({ id, title: phrase`${address_txt} (Зав.№ ${idnum ?? '-'})` })
  }

  const journal = journalToPick({
    data: { ptp: String(record.ptp) },
    hide: ['id', 'tp', 'maindrive'],
    unfold: ['Характеристики лифта'],
    sort: { tdate: 'desc' },
    // The filter narrows the list but guards nothing: a pasted source never goes through it, so
    // `copy` compares `ptp` and `gost` again. The drive is compared here alone.
    askedFilter: () => ({
      status: anyOf(Status.approved, Status.sent, Status.published, Status.inWork, Status.onApproval),
      tp: anyOf(record.ptp),
      maindrive: anyOf(Number(record.maindrive)),
      gost: anyOf(record.gost),
    }),
    menu: () => [],
    open: pick,
  })

  const dialog = await openFor(
    {
      area: 'laboratory/list',
      id: 'FormDataCloneSearch',
      title: 'Поиск протокола для копирования',
      container: 'MDWindow',
      size: 'xl',
      fields: [journal.part()],
      submit: false,
      cancel: 'Отменить',
    },
    0,
  )
  // The dialog must not outlive the visit that its source is meant for.
  visit.onEnd(dialog.close)
}

const look = 'btn btn-secondary'
const finding = { hint: 'Найти протокол', icon: 'fas fa-magnifying-glass', look }
const pasting = { hint: 'Вставить последний выбранный', icon: 'fas fa-paste', look }

/** The dialog that fills a draft from another protocol. */
export async function clone(protocol: OpenProtocol, kind: CopyingKind, olderKeys: OlderKeys): Promise<void> {
  // The key holds `ptp`, so a choice is offered again only in protocols with the same one. It does
  // not hold `gost`, so a pasted source can still be refused by `copy`.
  const last = preference<Chosen | undefined>(`CloneProt_${protocol.record.ptp}`, 'browser', undefined)
  const { characteristics, tables } = boxesOf(kind)
  const names = [...characteristics, ...tables].map(({ name }) => name)
  // An element of its own lets `show` redraw this line without rendering the rest of the dialog,
  // so the ticks are left alone.
  const sourceLine = document.createElement('div')
  let isCopying = false

  // Without a source the line says in red that none is chosen. The stored choice is read on every
  // call, which makes the paste button appear after the first pick.
  function show(source?: Chosen): void {
    const search = () =>
      selectProt(protocol, (picked) => {
        // Stored before `choose`, because the redraw reads the preference to decide on the paste
        // button.
        last.set(picked)
        choose(picked)
      })
    render(
      html`<div class="d-flex align-items-center gap-2">
        <div class="me-auto">Протокол: <b class=${source ? '' : 'text-danger'}>${source?.title ?? 'не выбран'}</b></div>
        ${iconButton({ ...finding, action: search })}
        ${last.get() ? iconButton({ ...pasting, action: past }) : nothing}
      </div>`,
      sourceLine,
    )
  }

  function choose(source: Chosen): void {
    // The hidden field is what gets submitted; the visible line is only its label, so the two have
    // to change together.
    dialog.set('id', source.id)
    show(source)
  }

  async function past(): Promise<void> {
    // Read again at the click, since a later pick may have replaced the value present when the
    // button was drawn.
    const source = last.get()
    if (!source) return
    const question = {
      ...choosing,
      title: `Копировать данные из протокола ${source.id} в текущий?`,
      text: source.title,
    }
    if (await dialog.visit.keep(confirmed(question))) choose(source)
  }

  async function submitted(form: Dialog): Promise<unknown> {
    // An untouched hidden field is empty text, which Number turns into 0, so submitting without a
    // source ends in the message below.
    const sourceId = Number(form.text('id'))
    if (!sourceId) return tell('error', 'Ошибка!', 'Выберите протокол, из которого нужно скопировать данные')
    if (isCopying) return
    // Nothing is awaited between the check and this line, so a second submit during a copy returns
    // at once.
    isCopying = true
    // The page too: Escape closes the dialog, and the copy would overwrite what is typed after that.
    const unblocks = [form.element, document.querySelector('.protocol')].map(blockUI)
    // The finally block frees the dialog and the page even when the copy throws. After a refusal
    // the dialog stays open with its ticks, ready for another try.
    try {
      const ticked = names.filter((name) => form.isTicked(name))
      if (await copy(protocol, sourceId, ticked, olderKeys)) form.close()
    } finally {
      isCopying = false
      for (const unblock of unblocks) unblock()
    }
  }

  function unSelectAll(): void {
    for (const name of names) dialog.set(name, false)
  }

  const ticks = (boxes: typeof tables) =>
    boxes.map(({ name, label, ticked }) => field.tick(name, label, { ticked, width: 3 }))

  // Fills the line before the dialog exists. `choose` would fail here, because it needs `dialog`.
  show()
  const dialog = await openFor(
    {
      area: `laboratory/mods/${protocol.record.mname}`,
      id: 'FormDataClone',
      title: 'Копирование данных с другого протокола',
      size: 'lg',
      fields: [
        field.hidden('id'),
        html`${sourceLine}`,
        field.section('copiedFields', { title: 'Характеристики:', parts: ticks(characteristics) }),
        field.section('copiedTables', { title: 'Таблицы:', parts: ticks(tables) }),
        html`<p class="form-text m-0">Результаты измерений не копируются: их вносят по показаниям приборов.</p>`,
      ],
      // Only a periodic inspection gets the button that clears all ticks; another kind gets an
      // empty slot.
      buttons: () =>
        html`${kind === 'periodic' ? html`<button type="button" class="btn btn-secondary me-auto" @click=${unSelectAll}>Снять выделение</button>` : nothing}`,
      submit: 'Скопировать',
      submitted,
    },
    0,
  )
  protocol.visit.onEnd(dialog.close)
}
