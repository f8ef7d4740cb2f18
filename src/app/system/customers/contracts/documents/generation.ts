/*
 * Makes a document from a contract and one of the templates. The server is first asked for the
 * templates, the contract and its counterparty; their data fill a form, and saving that form
 * generates a file, which is then downloaded by the name in the reply. Choosing another template
 * in the form replaces the advance and the term with those it proposes. Where electronic exchange
 * is switched on, the form can also ask for the document to be sent as a draft.
 */
import { html, nothing } from 'lit-html'
import { data, isOn } from '#lib/data/settings.ts'
import { blockUI } from '#lib/dialog/overlay.ts'
import { tell } from '#lib/dialog/question.ts'
import type { DialogForm } from '#lib/form/dialog/definition.ts'
import { openFor } from '#lib/form/dialog/dialog-form.ts'
import * as field from '#lib/form/fields.ts'
import type { Card } from '#lib/record/record-page.ts'
import { download, withQuery } from '#lib/server/files/download.ts'
import { post } from '#lib/server/request.ts'
import { setFields } from '../../suggestions/fields.ts'
import { liftCount } from '../conditions.ts'
import { type Contract, pricedKinds, priceSum } from '../contract.ts'
import { advanceOf } from '../rules.ts'
import { type Template, templatesPath } from './template.ts'

interface GenerationData {
  samples?: Template[] | Record<string, Template>
  contract: Contract
  client: { cname?: string; fullcname?: string; phone?: string; edo_id?: string }
  /** False when the counterparty has no bank details. */
  bank?: unknown
}

/** Asks how to make the document of the card's contract, and downloads it. */
export async function generateDocument({ id, cnum }: Contract, card: Card<Contract>): Promise<unknown> {
  // The overlay covers the card until the reply settles. `finally` lifts it after a failure too,
  // in which case the rejection goes on to the caller and no form opens.
  const unblock = blockUI(document.getElementById('ContrInfo'))
  const asking = post<GenerationData>(`${templatesPath}/info`, { id })
  const known = await card.visit.latest('generation', asking).finally(unblock)
  // `Object.values` takes both shapes of `samples`, an array or a record by key, and a missing one
  // becomes an empty list. Stopping on that list matters further on, as `presetsOf` counts on at
  // least one template.
  const templates = Object.values(known.samples || [])
  if (!templates.length) return tell('error', 'Ошибка!', 'Не настроены шаблоны')
  return openFor(generationForm(known, templates), 0, {
    presets: presetsOf(known, templates),
    onSaved(reply) {
      // Only a reply that confirms the sending brings the message and the reload of the card. The
      // download follows in either case.
      if (reply.sendEdo === true) {
        tell('success', 'Отправлено', 'Договор отправлен в черновик ЭДО Сбис')
        card.reload()
      }
      download(withQuery(`${templatesPath}/download`, { file: String(reply.file) }), { name: cnum })
    },
  })
}

/** What a template proposes when the user chooses it. */
const proposedBy = ({ prepay, extime }: Template) => ({
  avans: String(prepay ?? ''),
  time: String(extime ?? ''),
})

function presetsOf({ contract, client }: GenerationData, templates: Template[]) {
  // The last template whose kind has a price in the contract wins, otherwise the first of the
  // list. With prices for kinds 1 and 3 and templates of kinds 1, 3 and 2 in that order, the
  // second is chosen.
  const template = templates.findLast(({ tp }) => pricedKinds(contract).includes(String(tp))) ?? templates[0]!
  // At opening the advance comes from the contract and only the term from the template. A price
  // sum of 0 leaves the price field empty.
  return {
    id: contract.id,
    tp: template.id,
    avans: advanceOf(contract),
    time: proposedBy(template).time,
    cname: client.cname,
    fullcname: client.fullcname,
    quan: contract.quan,
    price: priceSum(contract) || '',
  }
}

const warning = (icon: string, text: string) =>
  html`<p class="record-warning"><i class="fas ${icon} text-warning" aria-hidden="true"></i><span>${text}</span></p>`

const generationForm = ({ contract, client, bank }: GenerationData, templates: Template[]): DialogForm => ({
  area: 'system/customers',
  id: 'FormGenDocContract',
  title: 'Договор по шаблону',
  icon: 'far fa-file-word',
  size: 'lg',
  add: `${templatesPath}/generate`,
  isLongWork: true,
  fileIn: ['file'],
  submit: 'Сформировать',
  // The bank warning needs an explicit `false`, so a reply without `bank` raises none. The phone
  // is that of the counterparty in the reply, not the one on the card's contract.
  view: () =>
    html`${bank === false ? warning('fa-triangle-exclamation', 'Не указаны банковские реквизиты заказчика') : nothing}
    ${client.phone ? nothing : warning('fa-circle-exclamation', 'Не указан контактный номер телефона')}`,
  fields: [
    field.hidden('id'),
    field.select(
      'tp',
      'Шаблон',
      templates.map(({ id, iname }) => ({ value: String(id), label: iname })),
      { width: 6 },
    ),
    field.lookup('RequestId', 'Заявка', {
      width: 6,
      path: 'laboratory/requests/helper',
      input: 'requestList',
      placeholder: 'Не указывать',
      d: { aid: contract.id, null: 'Не указывать' },
    }),
    field.text('cname', 'Заказчик', { width: 4 }),
    field.text('fullcname', 'Полное название', { width: 8 }),
    liftCount,
    field.number('price', 'Цена', {
      width: 3,
      min: 0,
      after: 'руб.',
      hint: pricedKinds(contract).length > 1 ? 'Сумма всех цен договора' : undefined,
    }),
    field.number('avans', 'Аванс', { width: 3, min: 0, max: 100, after: '%' }),
    field.number('time', 'Срок', { width: 3, min: 0, after: 'дн.' }),
    signer(contract, client),
    ...(isOn(data.sets.customers?.sbis) ? [exchangeBlock(client)] : []),
  ],
  ready: (dialog) =>
    dialog.on('tp', ({ value }) => {
      // The select gives its value as text while template ids are numbers, hence the conversion. A
      // value that matches no template leaves the advance and the term as they are.
      const template = templates.find(({ id }) => String(id) === value)
      if (template) setFields(dialog, proposedBy(template))
    }),
})

/**
 * The parts after the name are optional: lit-html draws undefined and an empty text as nothing, so
 * no stray comma remains.
 */
const signer = ({ signed_txt, signed_info }: Contract, { cname }: GenerationData['client']) =>
  html`Подписант: <b>${signed_txt || 'не указан'}</b>${cname && `, ${cname}`}${signed_info && `, на основании: ${signed_info}`}`

/**
 * Without an exchange id the counterparty gets a note in place of the tick, so the form offers no
 * way to ask for sending.
 */
const exchangeBlock = ({ edo_id }: GenerationData['client']) =>
  field.section('sendByEDO', {
    parts: [
      edo_id
        ? field.tick('sendEdo', 'Отправить в черновик ЭДО')
        : html`<i>ЭДО с контрагентом не настроен</i>`,
    ],
  })
