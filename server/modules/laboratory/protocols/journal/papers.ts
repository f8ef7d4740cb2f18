import {
  type Call,
  type Firm,
  isRecord,
  russianDate,
  type Value,
  type Values,
} from '../../../../authoring.ts'
import { publicAddress } from '../../../getinfo/codes.ts'
import { assessments, Status } from '../../codes.ts'
import { documentOf } from '../documents.ts'
import { refusal } from '../protocols.ts'
import { journalRow } from './list.ts'

export type Paper = 'prot' | 'act'

const fieldsOf = (value: Value | undefined): Values => (isRecord(value) ? value : {})

/** The texts of a protocol's notes, inadmissible violations and defects. */
export function actEntries(firm: Firm, id: number) {
  const { act, zmt } = fieldsOf(documentOf(firm, id))
  const entries = (list: Value | undefined) =>
    Object.values(Array.isArray(list) ? list : fieldsOf(list)).map(fieldsOf)
  const texts = (list: Values[]) => list.map(({ text, gost }) => [text, gost].filter(Boolean).join(' '))
  const { crit, def, items } = fieldsOf(act)
  const isMinor = (item: Values) => Number(item.crit) === 2
  return {
    notes: texts(entries(zmt)),
    violations: texts([...entries(crit), ...entries(items).filter((item) => !isMinor(item))]),
    defects: texts([...entries(def), ...entries(items).filter(isMinor)]),
  }
}

const kindNames: Record<string, string> = assessments

/** The title and the pages of a protocol or of its act. */
export function paperOf({ firm, origin }: Pick<Call, 'firm' | 'origin'>, id: number, paper: Paper) {
  const row = journalRow(firm, id)
  if (!Number(row.status)) throw refusal(`Протокол ${id} еще не заполнен`)
  const isIssued = Number(row.status) >= Status.approved
  const title = `${paper === 'prot' ? 'Протокол' : 'Акт'} ${isIssued ? `№ ${row.prnum}` : `(проект ${id})`}`
  const { violations, defects } = actEntries(firm, id)
  const listed = (heading: string, texts: string[]) => [
    '',
    `${heading}: ${texts.length || 'нет'}`,
    ...texts.map((text, place) => `${place + 1}. ${text}`),
  ]
  const lines = [
    isIssued ? `${title} от ${russianDate(row.pdate ?? '')}` : title,
    `Проверить документ: ${publicAddress(origin, 'pr', id)}`,
    '',
    `Тип оценки: ${kindNames[row.tp ?? '']}. Дата испытаний: ${russianDate(row.tdate ?? '')}`,
    `Адрес: ${row.city}, ${row.address_txt}, подъезд ${row.front}`,
    `Лифт ${row.idnum}: ${row.gp} кг, ${row.speed} м/с, остановок: ${row.stops}`,
    `Владелец: ${row.owner_txt}`,
    `Специализированная организация: ${row.scid_txt}`,
    `Испытатель: ${row.sip_txt}`,
    ...listed('Недопустимые нарушения', violations),
    ...listed('Выявленные дефекты', defects),
  ]
  return { title: title.replaceAll('/', '-'), pages: paginated(lines) }
}

const linesOnPage = 44

function paginated(lines: string[]): string[][] {
  const wrapped = lines.flatMap((line) => line.match(/\S.{0,79}(?=\s|$)|\S+/g) ?? [''])
  return wrapped.flatMap((_, place) =>
    place % linesOnPage ? [] : [wrapped.slice(place, place + linesOnPage)],
  )
}
