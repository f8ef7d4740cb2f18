/*
 * Makes the page of one letter for either direction. The direction supplies the address, the
 * labels and the names of the two fields that differ, so the same code reads incoming and outgoing
 * records. The row with the firm's organisation appears when the settings hold a set of
 * organisations, in which `ztp` is the key.
 */
import { data } from '#lib/data/settings.ts'
import type { StoredFile } from '#lib/form/attachments/files.ts'
import { panel } from '#lib/page/panel.ts'
import * as fact from '#lib/record/facts.ts'
import { recordFiles } from '#lib/record/files.ts'
import { recordPage } from '#lib/record/record-page.ts'
import { fromDB } from '#lib/text/dates.ts'
import { phrase } from '#lib/text/phrase.ts'
import { type Direction, responsibleFor } from './directions.ts'

/**
 * Of each optional pair, a direction reads one field: `indat` and `cfrom` for incoming letters,
 * `senddat` and `sendto` for outgoing ones.
 */
type Letter = {
  id: number | string
  num: string
  /** The day of receipt, or of sending. */
  indat?: string
  senddat?: string
  /** From whom, or to whom. */
  cfrom?: string
  sendto?: string
  cinfo: string
  /** The firm's own organisation. */
  ztp: number
  comments: string
  ufiles?: StoredFile[]
}

/** A letter as it was registered; it is read here, not changed. */
export const letterPage = ({ path, name, about, day, party, own }: Direction) =>
  recordPage<Letter>({
    id: 'CorInfo',
    path: `${path}/info`,
    missing: { onFailure: true },
    name: 'Письмо',
    icon: 'fas fa-envelope-open-text',
    crumbs: [{ a: '#/registers/correspondence', n: 'Корреспонденция' }],
    // `day.field` picks the date, `indat` for the inbox and `senddat` for the outbox.
    title: (letter) => phrase`Письмо ${letter.num} от ${fromDB(letter[day.field])}`,
    crumb: () => name,
    description: () => about,
    facts: [
      fact.text('num', 'Рег №'),
      fact.date(day.field, day.label),
      fact.text(party.field, party.label),
      fact.custom('ztp_info', own, ({ ztp }) => data.sets.orgs?.[ztp], { shown: () => !!data.sets.orgs }),
      fact.custom('whoresponsible', 'Ответственный', responsibleFor),
      fact.text('cinfo', 'Краткое содержание'),
      fact.text('comments', 'Комментарий'),
    ],
    // Downloads go to an address under the direction's own path, and the files are read-only like
    // the rest of the page.
    aside: (_, card) => panel('', recordFiles(card, { download: `${path}/download`, isReadOnly: true })),
  })
