/*
 * Writes the closing parts of a printed protocol: the violations and defects, the conclusion and
 * the signature lines. The kind of inspection decides both how the entries are sorted and which
 * form the conclusion takes. Violations and defects are first gathered by actEntries from several
 * places in the act, then laid out as tables. The conclusion reads the act directly and does not
 * depend on that sorting.
 */
import {
  type Block,
  type Fact,
  type Firm,
  isRecord,
  russianDate,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { Assessment } from '../../codes.ts'
import { Signature, signersOf } from '../journal/signers.ts'
import { partialDecisions, partialResults, periodicResults, verdicts } from './captions.ts'
import { entriesOf, fieldsOf, written } from './values.ts'

/** A protocol's notes, inadmissible violations and defects. All that a partial inspection finds are defects. */
export function actEntries(document: Value | undefined, { tp }: Values) {
  const { act, zmt } = fieldsOf(document)
  // Two shapes meet here: act.crit and act.def are lists of their own, while entries in items
  // carry a crit number that sorts them.
  const { crit, def, items } = fieldsOf(act)
  const isPartial = Number(tp) === Assessment.partial
  // An item with crit 2 goes to the defects; any other value, or none, makes it a violation. This
  // holds for partial inspections too, where only the act.crit list changes sides.
  const isMinor = (item: Values) => Number(item.crit) === 2
  return {
    notes: entriesOf(zmt),
    violations: [...(isPartial ? [] : entriesOf(crit)), ...entriesOf(items).filter((item) => !isMinor(item))],
    defects: [...entriesOf(isPartial ? crit : def), ...entriesOf(items).filter(isMinor)],
  }
}

function listed(heading: string, found: Values[]): Block[] {
  if (!found.length) return [[heading, 'Нет']]
  // The term may be stored under either of two names; fixdays wins unless it is null or undefined.
  const rows = found.map(({ text, gost, fixdays, days }) => [
    written(text),
    written(gost),
    written(fixdays ?? days),
  ])
  const columns = [
    { heading: 'Нарушение', share: 4 },
    { heading: 'Норматив', share: 2 },
    { heading: 'Дней на устранение' },
  ]
  return [heading, { columns, rows }]
}

export function findings(document: Value | undefined, record: Values): Block[] {
  const { notes, violations, defects } = actEntries(document, record)
  return [
    { heading: 'Нарушения и дефекты' },
    ...listed('Недопустимые нарушения', violations),
    ...listed('Выявленные дефекты', defects),
    ...(notes.length ? [{ heading: 'Заметки' }, ...notes.map(({ text }) => written(text))] : []),
  ]
}

const facts = (captions: Record<string, string>, act: Values): Fact[] =>
  Object.entries(captions).flatMap(([key, caption]): Fact[] => {
    const value = written(act[key])
    // A value that is still a year and month after russianDate is turned round here: "2031-04"
    // becomes "04.2031". Full dates do not match the anchored pattern. Empty values give no line.
    return value ? [[caption, russianDate(value).replace(/^(\d{4})-(\d\d)$/, '$2.$1')]] : []
  })

const statements = {
  res_ub: 'Результаты проверки УБ',
  res_isp: 'Результаты испытаний',
  res_visual: 'Результаты визуального контроля',
}

const extension = {
  res_extend: 'Продлить до',
  res_events: 'Необходимые мероприятия',
  res_dop: 'Дополнительные рекомендации',
}

/** The conclusion of the act. `res` only has real results in periodic and partial inspections. */
export function conclusion(document: Value | undefined, { tp, gost }: Values): Block[] {
  const act = fieldsOf(fieldsOf(document).act)
  // A full inspection stores a text where the others have a record.
  const recommended = written(isRecord(act.recomend) ? act.recomend.txt : act.recomend)
  const recommendations: Fact[] = [['Рекомендации', recommended || 'Нет']]
  switch (Number(tp)) {
    case Assessment.periodic:
      // The set of texts depends on the lift's gost. An unknown one gives a table with headings
      // and no rows.
      return [...results(periodicResults[Number(gost)] ?? [], act), ...recommendations]
    case Assessment.partial: {
      const decisions = Object.entries(partialDecisions).filter(([key]) => fieldsOf(act.recomend)[key])
      const deadline = facts({ deftime: 'Устранить до' }, act)
      // The ticked decisions are keys of the same record that holds the recommendation text. They
      // follow the order of partialDecisions, not that of the ticks.
      return [
        ...results(partialResults, act),
        ...decisions.map(([, text]) => text),
        ...(entriesOf(act.crit).length ? deadline : []),
        ...recommendations,
      ]
    }
    case Assessment.full:
      return recommendations
  }
  // Kinds not handled by the switch arrive here and get the numbered conclusion with a score and
  // an extension.
  return [
    ...facts({ NumAct: 'Заключение №', DateAct: 'от' }, act),
    ...facts(statements, act),
    ['Вывод', verdict(written(act.res_assessment))],
    ...facts(extension, act),
  ]
}

function verdict(assessment: string): string {
  // Empty means no assessment was made, which differs from a score of "0": that one prints the
  // failing verdict. 85 is partly conforming, and 100 conforms.
  if (!assessment) return 'Не сделан'
  if (Number(assessment) > 99) return verdicts.conforms
  return Number(assessment) > 0 ? verdicts.partly : verdicts.fails
}

function results(texts: string[], act: Values): Block[] {
  const res = fieldsOf(act.res)
  const rows = texts.flatMap((text, place) => {
    const result = res[place + 1]
    // An empty caption skips its row yet keeps its place, so later results are still read from the
    // right number. A null result leaves the row out, while a missing one is printed as not
    // stated.
    if (!text || result === null) return []
    return [[text, result === undefined ? 'Не указано' : result ? 'Да' : 'Нет']]
  })
  return [{ columns: [{ heading: 'Результат оценки', share: 7 }, { heading: 'Выполняется' }], rows }]
}

const roles: Record<string, string> = {
  Checked_1: 'Испытатель',
  Checked_2: 'Испытатель 2',
  Approved: 'Утвердил',
}

export const signers = (firm: Firm, lift: Values, protocol: Values): Block[] =>
  signersOf(lift, protocol).map(({ fn, uid, state }) => {
    const name = firm.captionOf('system/users', uid)
    // An unsigned line leaves room for a signature by hand; an unknown role prints an empty
    // caption.
    return [roles[fn] ?? '', state === Signature.signed ? `${name}, подписано ЭЦП` : `${name} ______________`]
  })
