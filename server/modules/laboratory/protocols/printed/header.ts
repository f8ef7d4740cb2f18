/*
 * Builds the opening facts of a printed protocol and the table of instruments used. Most facts
 * pass through one helper, which takes a list of field names, drops those without a value and adds
 * caption and unit. The lists of names therefore set both the content and the order of the lines.
 * Facts that combine several fields, such as the address or a firm with its representative, are
 * put together by hand.
 */
import { replacedElements } from '#app/laboratory/codes.ts'
import { mainvals } from '#app/laboratory/protocols/document/main-parameters.ts'
import { structEnd, structInfo } from '#app/laboratory/protocols/record.ts'
import {
  type Block,
  type Fact,
  type Firm,
  russianDate,
  today,
  type Value,
  type Values,
} from '#server/authoring.ts'
import { Assessment, assessments } from '../../codes.ts'
import { instruments } from '../../instruments/instruments.ts'
import { verificationOn } from '../mods/placed-instruments.ts'
import { mainParameters } from './captions.ts'
import { fieldsOf, written } from './values.ts'

const captions: Record<string, string> = structInfo
const units: Record<string, string> = structEnd
const kinds: Record<number, string> = assessments

/**
 * For these a 0 is a real reading and is printed; elsewhere it counts as not filled in.
 */
const surroundings = ['temp', 'hum', 'pressure']

/** The fields that have a value, with their captions. Only a measured one may be 0. */
const given = (record: Values, names: string[]): Fact[] =>
  names.flatMap((name): Fact[] => {
    // A coded field may have its text beside it under the same name with _txt, and that text is
    // preferred to the code.
    const value = written(record[`${name}_txt`] ?? record[name])
    if (!value || (value === '0' && !surroundings.includes(name))) return []
    const unit = units[name]
    // Only values with a unit get a decimal comma, so 1.6 prints as "1,6" before its unit. The
    // rest pass through russianDate, as dates are among them. A name without a caption is shown as
    // it is.
    return [[captions[name] ?? name, unit ? `${value.replace('.', ',')} ${unit}` : russianDate(value)]]
  })

const ofLift = ['idnum', 'ltp', 'ystart', 'gp', 'speed', 'stops']
const ofItsDesign = ['factory', 'ex_date', 'maindrive', 'door', 'grounding', 'freq', 'mr', 'has_lp']

/**
 * Codes are made text so that they can be compared with text codes whether stored as numbers or
 * not; a value that is no array counts as nothing replaced.
 */
export const replacedIn = ({ wparams }: Values) => (Array.isArray(wparams) ? wparams.map(String) : [])

const people = (firm: Value | undefined, representative: Value | undefined) =>
  [written(firm), written(representative)].filter(Boolean).join(', представитель ')

export function liftFacts(record: Values): Fact[] {
  const tp = Number(record.tp)
  // Codes without a known label are dropped, and if none is left the line says that nothing is
  // stated.
  const labels = replacedIn(record).flatMap((code) => replacedElements.get(code)?.label ?? [])
  const replaced: Fact = [structInfo.wparams, labels.join(', ') || 'Не указано']
  const address = [record.city, record.address_txt, record.front && `подъезд ${record.front}`]
  return [
    [structInfo.ptp, kinds[tp] ?? ''],
    ...(tp === Assessment.partial ? [replaced] : []),
    ...given(record, ['gost', 'tdate']),
    [structInfo.address, address.filter(Boolean).join(', ')],
    [structInfo.owner, people(record.owner_txt, record.uowner_txt)],
    [structInfo.scid, people(record.scid_txt, record.prorab_txt)],
    ...given(record, ofLift),
  ]
}

export const designFacts = (record: Values) => given(record, ofItsDesign)

export const surroundingFacts = (record: Values) => given(record, surroundings)

/** What a full inspection or an examination notes besides the lift's own data. */
export const parameterFacts = (block: Value | undefined): Fact[] =>
  Object.entries(mainParameters).flatMap(([key, caption]): Fact[] => {
    const value = written(fieldsOf(block)[key])
    // Where a parameter has a list of choices, the stored code is replaced by its wording; a code
    // missing from that list, or a parameter without one, is printed as the value itself.
    const choices: Record<string, string> | undefined = { ...mainvals }[key]
    return value && value !== '0' ? [[caption, choices?.[value] ?? russianDate(value)]] : []
  })

export function usedInstruments(firm: Firm, block: Value | undefined, day: string): Block[] {
  // The block maps instrument ids to a tick, so an id that was ticked and then cleared must be
  // filtered out.
  const used = Object.entries(fieldsOf(block)).filter(([, isUsed]) => isUsed)
  const rows = used.flatMap(([id]) => {
    const instrument = firm.table(instruments).find(Number(id))
    if (!instrument) return []
    const { title, model, invn } = instrument
    // The verification is looked up for the day of the inspection, so a later printout does not
    // show a newer one in its place. Today stands in only when the protocol has no date.
    const { dver, dend } = verificationOn(firm, instrument.id, day || today())
    return [[title, model, invn, russianDate(dver), russianDate(dend)]]
  })
  if (!rows.length) return ['Средства измерения не выбраны.']
  const headings = ['Средство измерения', 'Модель', 'Инв. №', 'Поверено', 'Действует до']
  // The title's column is three times as wide as the others.
  return [{ columns: headings.map((heading, place) => ({ heading, share: place ? 1 : 3 })), rows }]
}
