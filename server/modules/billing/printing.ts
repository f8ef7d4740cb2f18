/*
 * Turns stored acts or invoices into blocks of headings, facts and a table of lines, ready to be
 * rendered as a file. For each id it gathers the document, its contract, the customer and the
 * issuing organisation, then formats the lines and their total.
 */
import { type Block, type Firm, Refusal, russianDate, type Values } from '#server/authoring.ts'
import { linesOf, totalOf } from './lines.ts'

/**
 * Russian formatting groups digits with no-break spaces; they become ordinary ones, so 12500 reads
 * '12 500,00'.
 */
const inRoubles = (sum: number) =>
  sum.toLocaleString('ru', { minimumFractionDigits: 2 }).replaceAll(/[\u00a0\u202f]/g, ' ')

/**
 * Empty parts are left out, so a missing phone or code leaves no stray comma.
 */
const joined = (...parts: unknown[]) => parts.filter(Boolean).join(', ')

const codes = ({ inn, kpp, ogrn }: Values) =>
  joined(inn && `ИНН ${inn}`, kpp && `КПП ${kpp}`, ogrn && `ОГРН ${ogrn}`)

const usualOrganisation = 1

/** The text of documents, one after another. */
export const printed = (firm: Firm, path: string, ids: number[]): Block[] =>
  ids.flatMap((id): Block[] => {
    const document = firm.table(path).find(id)
    // One unknown id stops the printing of the whole list.
    if (!document) throw new Refusal(404, { title: 'Ошибка', mess: 'Документ не найден' })
    const { cid, aid, p_start, p_end, lines: stored, comment } = document
    const contract: Values = firm.table('customers/contracts').find(Number(aid)) ?? {}
    const customer: Values = firm.table('customers').find(Number(cid)) ?? {}
    // A contract without mc, or a document without a contract, falls back to the usual
    // organisation.
    const own: Values = firm.table('system/sys/orgs').find(Number(contract.mc) || usualOrganisation) ?? {}
    const lines = linesOf({ lines: stored })
    const rows = lines.map(({ item, count, q, price, sum }, place) => [
      String(place + 1),
      item,
      `${count} ${q}`,
      inRoubles(price),
      inRoubles(sum),
    ])
    // A fact with an empty value is filtered out below, so its label is not printed alone.
    const facts: [string, string][] = [
      ['Исполнитель', joined(own.name, codes(own), own.phone)],
      ['Заказчик', joined(customer.cname, codes(customer), customer.address)],
      ['Договор', aid ? firm.captionOf('customers/contracts', Number(aid)) : ''],
      ['Период', p_start && p_end ? `${russianDate(String(p_start))} – ${russianDate(String(p_end))}` : ''],
      ['Примечание', String(comment ?? '')],
    ]
    return [
      { heading: firm.captionOf(path, id), level: 1 },
      ...facts.filter(([, value]) => value),
      {
        columns: [
          { heading: '№', share: 0.4 },
          { heading: 'Наименование', share: 5 },
          { heading: 'Количество' },
          { heading: 'Цена, руб.' },
          { heading: 'Сумма, руб.' },
        ],
        rows,
      },
      { heading: `Итого: ${inRoubles(totalOf(lines))} руб.` },
    ]
  })
