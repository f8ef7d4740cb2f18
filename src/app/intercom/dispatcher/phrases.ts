/*
 * Offers buttons that build a complaint out of ready phrases. The part draws an empty container,
 * and start fills it with rows of buttons bound to the form.
 */
import { html } from 'lit-html'
import { drawIn } from '#app/desks/look.ts'
import type { Part } from '#lib/form/fields/part.ts'
import type { Form } from '#lib/form/form.ts'
import { icon } from '#lib/text/icon.ts'

const beginnings = ['Не работает', 'Не притягивает', 'Заблокирован', 'Нужен']

/** Label → phrase, line by line. */
const endings: Record<string, string>[] = [
  {
    домофон: 'домофон',
    доводчик: 'доводчик',
    магнит: 'магнит',
    трубка: 'трубка',
    'вх. дверь': 'входная дверь',
  },
  { 'маг.ключ': 'магнитный ключ', код: 'новый код' },
]

/**
 * The trailing space lets the pieces join: 'Не работает' and then 'магнит' give 'Не работает
 * магнит '. A beginning replaces the whole text, an ending is added to it.
 */
function QuIns(form: Form, phrase: string, appends: boolean): void {
  form.pick('complaint', `${appends ? form.text('complaint') : ''}${phrase} `)
  form.focus('complaint')
}

/** Buttons that put the usual sentences together. Tab skips them, because whoever types doesn't need them. */
export const quickPhrases: Part = {
  // The buttons need the form, which only start receives.
  draw: () => html`<div class="col-12 quick-phrases d-grid gap-1 mt-2"></div>`,
  start(form) {
    const button = (label: string, phrase: string, appends: boolean) =>
      html`<button type="button" class="btn btn-sm btn-secondary" tabindex="-1" @click=${() => QuIns(form, phrase, appends)}>
        ${icon(appends ? 'fas fa-plus' : 'fas fa-angles-up')} ${label}
      </button>`
    // The first row holds the beginnings, which overwrite; each further row is one entry of
    // endings, which append.
    const rows = [
      beginnings.map((phrase) => button(phrase, phrase, false)),
      ...endings.map((line) => Object.entries(line).map(([label, phrase]) => button(label, phrase, true))),
    ]
    drawIn(
      form,
      'quick-phrases',
      rows.map((row) => html`<div class="d-flex flex-wrap gap-1">${row}</div>`),
    )
  },
}
