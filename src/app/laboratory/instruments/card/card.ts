/*
 * Lays out the card of one measuring instrument. The record page loads the record, the header is
 * worked out from it, and each tab combines forms, embedded lists and panels built for the same
 * `card`. Those pieces reach each other through `card`: a saved field or a changed file list is
 * written back with `card.change`, while embedded parts can listen for reloads.
 */
import { columns, panel } from '#lib/page/panel.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { inventoryNumber } from '../../settings/flags.ts'
import { statuses } from '../common.ts'
import { holders } from '../issues/holders.ts'
import { type Instrument, measuring } from '../record.ts'
import { maintenanceLog } from '../upkeep/log.ts'
import { maintenancePlan } from '../upkeep/plan.ts'
import { repairsOnCard } from '../upkeep/repairs.ts'
import { verificationsOnCard } from '../verifications/verifications.ts'
import { characteristics } from './characteristics.ts'
import { conditionFields, mainFields, statementFields, testKindFields } from './fields.ts'
import { files } from './files.ts'
import { qrTab } from './qr.ts'

export default recordPage<Instrument>({
  path: `${measuring}/info`,
  name: 'Средства измерения',
  icon: 'fas fa-microscope',
  crumbs: [
    { a: '#/system', n: 'Система' },
    { a: '#/laboratory/settings', n: 'Лаборатория' },
    { a: `#/${measuring}`, n: 'СИ' },
  ],
  // The header reads `invn`, `title`, `model` and `status`. The main form passes just these four
  // back to the card after a save, so a header that uses another field needs that field added to
  // `inHeader` too.
  title: ({ invn }) => inventoryNumber(invn),
  // A missing title or model becomes empty text, so the word "null" never shows.
  description: ({ title, model }) => `${title ?? ''} ${model ?? ''}`,
  status: ({ status }) => statuses.get(status),
  // `holders` and `repairsOnCard` are embedded as they are, while the other pieces are made here
  // from the card or its record.
  tabs: (instrument, card) => [
    {
      id: 'list-main',
      title: 'Общая информация',
      content: columns(
        [panel('Средство измерения', mainFields(card)), files(instrument, card)],
        [card.embed(holders), panel('Информация о поверке', card.embed(verificationsOnCard(card)))],
      ),
    },
    {
      id: 'list-characteristics',
      title: 'Характеристики',
      content: [
        panel('Наименование видов испытаний:', testKindFields(card)),
        panel('Метрологические характеристики:', card.embed(characteristics(instrument, card))),
        panel('Данные для формы 2 (Оснащенность СИ)', statementFields(card)),
      ],
    },
    {
      id: 'list-maintenance',
      param: 'maintenance',
      title: 'Ремонт и ТО',
      content: columns(
        [card.embed(maintenancePlan(instrument, card)), card.embed(maintenanceLog(card))],
        panel('Ремонт СИ', card.embed(repairsOnCard)),
      ),
    },
    { id: 'list-conditions', title: 'Требования', content: panel('', conditionFields(card)) },
    qrTab(instrument, card),
  ],
})
