/*
 * Lets the user choose the participant id under which a counterparty gets its documents, or switch
 * the exchange off for it. The ids are requested from the server first, then shown as numbered
 * radio buttons in a dialog built for this one reply. Number 0 stands for switched off and the
 * participants count from 1, a numbering that the chosen entry, the radio values and the hidden
 * fields have to share.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { codeIcon } from '#lib/data/codes.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Card } from '#lib/record/record-page.ts'
import { longWork, post } from '#lib/server/request.ts'
import { history } from '../counterparties/changes.ts'
import type { Counterparty } from '../counterparties/counterparty.ts'
import { yesOrNo } from '../flags.ts'
import { exchangePath } from './operations.ts'

/** One of the ids under which a counterparty takes documents, in the operator's own words. */
interface Participant {
  ИдентификаторУчастника: string
  Оператор?: { Название?: string }
  СостояниеПодключения?: { Код?: unknown }
  Комментарий?: string
  Основной?: string
  Роуминг?: string
}

/**
 * The keys are strings, and a Map doesn't convert: the code has to arrive as '0', not as the
 * number 0, to be found.
 */
const states = new Map<unknown, [badge: string, tip: string]>([
  ['0', ['Подключен', 'Контрагент подключен к ЭДО или роумингу']],
  ['1', ['Отключен', 'Контрагент отключился от документооборота']],
  ['2', ['Не подключен', 'Контрагент не имеет подключения к ЭДО']],
  ['3', ['Отключен', 'Контрагент отключен от документооборота из-за ликвидации организации']],
])

function stateBadge(code: unknown): TemplateResult {
  // A code that isn't in the table leaves both undefined, which gives the red badge with the
  // fallback text and no tooltip.
  const [badge, tip] = states.get(code) ?? []
  return html`<span class="badge text-bg-${badge ? 'primary' : 'danger'}" title=${tip ?? nothing}>${badge ?? 'Не извествен'}</span>`
}

/**
 * Only the exact word counts as yes, and a missing value shows as no. The table has entries for
 * both 0 and 1, so the lookup can't come back empty.
 */
const mark = (value?: string) => codeIcon(yesOrNo.get(value === 'Да' ? 1 : 0)!)

/**
 * The radios share one name, so exactly one number is sent as `edo_num`.
 */
const choice = (number: number, chosen: number, label: TemplateResult) =>
  html`<label class="form-check d-block m-0 text-break">
    <input class="form-check-input ${number === chosen ? 'focus' : ''}" type="radio" name="edo_num" value=${number} ?checked=${number === chosen} />${label}
  </label>`

/**
 * The number ties the hidden fields to the radio: `edo_num` 2 belongs with `edo_id_2` and
 * `edo_name_2`. The fields of every participant are sent, not just those of the chosen one.
 */
const entry = (one: Participant, number: number, chosen: number) =>
  html`<hr class="mt-0" />
    <input type="hidden" name="edo_id_${number}" value=${one.ИдентификаторУчастника} />
    <input type="hidden" name="edo_name_${number}" value=${one.Оператор?.Название ?? ''} />
    ${choice(
      number,
      chosen,
      html`<b>${one.Оператор?.Название}</b> ${stateBadge(one.СостояниеПодключения?.Код)}
        <small class="d-block text-secondary">id: ${one.ИдентификаторУчастника}</small>
        Основной: ${mark(one.Основной)} Роуминг: ${mark(one.Роуминг)}
        ${one.Комментарий ? html`<br /><b>Комментарий:</b> <i>${one.Комментарий}</i>` : nothing}`,
    )}`

/** Asks under which participant id the card's counterparty gets its documents. */
export async function changeEdo(id: number, card: Card<Counterparty>): Promise<void> {
  // The card is blocked while the list is on its way, and is freed whether the request succeeds or
  // fails.
  const unblock = blockUI(document.getElementById('tpcust'))
  const asking = post<{ Идентификатор?: Participant[]; edo?: string }>(
    exchangePath,
    {
      action: 'listEDO',
      id,
    },
    longWork,
  )
  const reply = await card.visit.latest('participants', asking).finally(unblock)
  // Without a list the dialog still opens, with the switched-off choice alone.
  const participants = reply.Идентификатор || []
  // `findIndex` counts from 0 and gives -1 for no match: the third participant becomes 3, and an
  // `edo` that is absent or not in the list becomes 0, which ticks the switched-off choice.
  const chosen = participants.findIndex((one) => one.ИдентификаторУчастника === reply.edo) + 1
  // Opened with 0, as for a new record, so the counterparty travels in the hidden `id`. After the
  // save the card is reloaded only if the reply has a positive id.
  await openFor(
    {
      area: 'system/customers',
      id: 'SBIS_ChangeEdo',
      title: 'Участник ЭДО',
      icon: 'fas fa-file-signature',
      add: `${exchangePath}/changeEdo`,
      submit: 'Сохранить',
      fields: [
        field.hidden('id', id),
        choice(0, chosen, html`<b class="text-danger">Отключен</b>`),
        ...participants.map((one, index) => entry(one, index + 1, chosen)),
      ],
      saved: { rows: () => history, after: (saved) => Number(saved.id) > 0 && card.reload() },
    },
    0,
  )
}
