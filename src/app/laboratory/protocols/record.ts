import type { StoredFile } from '#lib/form/attachments/files.ts'
import type { TestDocument } from './document/document.ts'

export const protocols = 'laboratory/requests/protocols'

/** A number or an id, which the server may also send as text. */
export type Numeric = number | string | null

type Text = string | null

/** The fields that the page edits. Each `_txt` is the display text of its field. */
export interface ProtocolHeader {
  /** The same as that of the request's lift. */
  id: number
  /** The kind of assessment. */
  ptp: number
  /** The date of the tests. */
  tdate: Text
  /** The family of standards. */
  gost: number
  /** The date of approval. */
  pdate: Text
  /** The codes of the elements that were replaced before a partial inspection. */
  wparams: string[]
  /** The parameter set of the regulation card. */
  rksid: Numeric
  /** The name of the kind that lays out the tables. */
  mname: Text
  status: number
  /** The lift's id at the firm's maintenance desk. */
  outId: Numeric
  /** The tester. */
  sip: Numeric
  sip_txt: Text
  /** The second tester, who takes the electrical readings. */
  sip2: Numeric
  sip2_txt: Text
  trainee: Numeric
  trainee_txt: Text
  /** The expert of an examination. */
  expr: Numeric
  expr_txt: Text
  /** The approver's name. */
  appr_txt: Text
  hum: Numeric
  pressure: Numeric
  temp: Numeric
  /** The lift's type, from the list `Tipy_liftov`. */
  ltp: Numeric
  ltp_txt: Text
  /** 0 electric, 1 hydraulic. */
  maindrive: Numeric
  /** The earthing system: 0 not given, 1 TNC, 2 TNS, 3 TNC-S. */
  grounding: Numeric
  /** The frequency converter: 0 not given, 1 none, 2 present. */
  freq: Numeric
  /** 0 automatic, 1 manual. */
  door: Numeric
  door_txt: Text
  /** The counterweight's safety gear: 1 absent, 2 present. */
  has_lp: Numeric
  has_lp_txt: Text
  maindrive_txt: Text
  grounding_txt: Text
  freq_txt: Text
  /** The protocol's number. */
  prnum: Text
  /** The firm that maintains the lift. */
  scid: Numeric
  scid_txt: Text
  /** Its representative. */
  prorab: Numeric
  prorab_txt: Text
  owner: Numeric
  owner_txt: Text
  /** The owner's representative. */
  uowner: Numeric
  uowner_txt: Text
  address: Numeric
  address_txt: Text
  /** The registration or serial number. */
  idnum: Text
  /** The load capacity. */
  gp: Numeric
  speed: Numeric
  stops: Numeric
  /** The year of installation; of manufacture in a full inspection or an examination. */
  ystart: Numeric
  factory: Numeric
  factory_txt: Text
  /** The machine room. */
  mr: Numeric
  mr_txt: Text
  pdata: TestDocument | null
  /** The end of the service life. */
  ex_date: Text
}

export interface ProtocolRecord extends ProtocolHeader {
  /** The signatures of the tester, the second tester and the approver. */
  signs1?: Numeric
  signs2?: Numeric
  signps?: Numeric
  /** The approver. */
  psucc?: Numeric
  psucc_txt?: Text
  /** Above 0 while the protocol is signed electronically. */
  cert_status?: Numeric
  /** Why a signature failed its check, by the signer's id. */
  cert_info?: Record<string, string> | null
  scan_prot?: Text
  scan_act?: Text
  /** The id in the federal registry. */
  fgisid?: Numeric
  /** The regulation card's normative documents, by slot. */
  ndl?: Record<string, Numeric> | null
  /** The fewest instruments that the regulation card allows. */
  rk_si?: Numeric
  /** How often a position was sent. */
  gps?: { count?: Numeric } | null
  /** A further line of the address. */
  uni_address?: Text
  prorab_phone?: Text
  prorab_email?: Text
  /** 1 when the person no longer represents the firm. */
  prorab_status?: Numeric
  uowner_phone?: Text
  uowner_email?: Text
  uowner_status?: Numeric
  factory_address?: Text
  sip_ava?: Text
  sip2_ava?: Text
  trainee_ava?: Text
  /** The lift's model. */
  modid?: Numeric
  modid_txt?: Text
  /** Date → who wrote it and when → text. */
  notes?: Record<string, Record<string, string>> | null
  files?: StoredFile[] | null
}

/** What a field holds when the server doesn't send it. The draft check goes through the fields in this order. */
export const struct: Readonly<ProtocolHeader> = {
  id: 0,
  ptp: 0,
  tdate: null,
  gost: 0,
  pdate: null,
  wparams: [],
  rksid: null,
  mname: null,
  status: 0,
  outId: 0,
  sip: null,
  sip_txt: null,
  sip2: null,
  sip2_txt: null,
  trainee: null,
  trainee_txt: null,
  expr: null,
  expr_txt: null,
  appr_txt: null,
  hum: null,
  pressure: null,
  temp: null,
  ltp: null,
  ltp_txt: null,
  maindrive: null,
  grounding: null,
  freq: null,
  door: 0,
  door_txt: null,
  has_lp: 1,
  has_lp_txt: null,
  maindrive_txt: null,
  grounding_txt: null,
  freq_txt: null,
  prnum: null,
  scid: null,
  scid_txt: null,
  prorab: null,
  prorab_txt: null,
  owner: null,
  owner_txt: null,
  uowner: null,
  uowner_txt: null,
  address: null,
  address_txt: null,
  idnum: null,
  gp: null,
  speed: null,
  stops: null,
  ystart: null,
  factory: null,
  factory_txt: null,
  mr: null,
  mr_txt: null,
  pdata: null,
  ex_date: null,
}

/** The record with the server's fields over it. The codes that everything is compared with become numbers. */
export function merged(record: ProtocolRecord, sent: Partial<ProtocolRecord>): ProtocolRecord {
  const { id, ptp, gost, status, wparams, ...rest } = { ...record, ...sent }
  return {
    ...rest,
    id: Number(id),
    ptp: Number(ptp),
    gost: Number(gost),
    status: Number(status),
    wparams: Array.isArray(wparams) ? wparams.map(String).filter(Boolean) : [],
  }
}

const textOf = (value: unknown) => String((Array.isArray(value) ? value.toSorted() : value) ?? '')

/** Whether any of these fields holds another value than before; a number may come as text. */
export const hasChanged = (
  now: ProtocolRecord,
  before: ProtocolRecord,
  ...names: (keyof ProtocolRecord)[]
): boolean => names.some((name) => textOf(now[name]) !== textOf(before[name]))

/** The captions of the fields. */
export const structInfo = {
  id: 'ID',
  ptp: 'Тип протокола',
  tdate: 'Дата испытаний',
  pdate: 'Дата составления',
  gost: 'ГОСТ',
  status: 'Статус',
  sip: 'Испытатель',
  hum: 'Влажность',
  pressure: 'Давление',
  temp: 'Температура',
  ltp: 'Тип лифта',
  maindrive: 'Главный привод',
  grounding: 'Система заземления',
  freq: 'Частотник',
  door: 'Привод дверей',
  prnum: '№ протокола',
  wparams: 'Что заменили',
  scid: 'Спец.организация',
  prorab: 'Представитель Спец.организации',
  owner: 'Владелец',
  uowner: 'Представитель Владельца',
  address: 'Адрес',
  idnum: 'Рег/Зав №',
  gp: 'Грузоподъемность',
  speed: 'Скорость',
  stops: 'Остановок',
  ystart: 'Год установки',
  mr: 'Машинное помещение',
  factory: 'Изготовитель',
  has_lp: 'Ловители противовеса',
  modid: 'Модель лифта',
  ex_date: 'Срок эксплуатации до',
} as const

/** The units of the fields. */
export const structEnd = { gp: 'кг', speed: 'м/c', hum: '%', pressure: 'кПа', temp: '°C' } as const
