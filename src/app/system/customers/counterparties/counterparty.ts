import * as field from '#lib/form/fields.ts'

export type Counterparty = {
  id: number
  /** Short name, and the one with the legal form written out. */
  cname: string
  fullcname?: string
  inn?: string
  kpp?: string
  ogrn?: string
  /** Legal and actual address. */
  address?: string
  faddress?: string
  /** The head's employee record and position. */
  ceo?: number
  funct?: string
  phone?: string
  email?: string
  comment?: string
  /** Is monitored. */
  track?: number
  /** The values that differ in the state register, by field. */
  test?: Record<string, unknown> | null
  /** 1 when the counterparty is connected to Korvim. */
  sync_tp?: number
  /** Participant id and operator of the electronic document exchange. */
  edo_id?: string
  edo_operator?: string
}

/** The flags that say what a counterparty is to us. */
export const roles = Object.entries({
  tp_zk: 'Заказчик',
  tp_sc: 'Спец.Организация',
  tp_ow: 'Владелец',
  tp_sp: 'Поставщик',
})

export const roleTicks = (width: number) => roles.map(([name, label]) => field.tick(name, label, { width }))

/** The statistical codes of a firm. */
export const codeLabels = {
  okato: 'ОКАТО',
  oktmo: 'ОКТМО',
  okpo: 'ОКПО',
  okogu: 'ОКОГУ',
  okfs: 'ОКФС',
  okved: 'ОКВЭД',
}
