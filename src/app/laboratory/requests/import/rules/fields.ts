import { type LiftKey, liftFields } from '../../../lifts/fields.ts'

/** The fields that the import fills, in the order of the page, with their labels there. */
export const importLabels = {
  address: 'Адрес установки',
  front: liftFields.front.label,
  idnum: 'Рег./Зав. №',
  mtn: liftFields.mtn.label,
  plandat: liftFields.plandat.label,
  scid: liftFields.scid.label,
  prorab: 'Представитель (прораб)',
  factory: 'Завод изготовитель',
  ltp: liftFields.ltp.label,
  gp: 'Грузоподъёмность',
  speed: 'Скорость',
  stops: 'Число остановок',
  ystart: 'Год ввода в эксплуатацию',
  owner: liftFields.owner.label,
  uowner: liftFields.uowner.label,
  sip: liftFields.sip.label,
  price: liftFields.price.label,
  comment: liftFields.comment.label,
  dop1: 'Доп.поле 1',
  dop2: 'Доп.поле 2',
  dop3: 'Доп.поле 3',
  dopn: liftFields.dopn.label,
} satisfies Partial<Record<LiftKey, string>>

export type ImportKey = keyof typeof importLabels

export const importKeys = Object.keys(importLabels) as ImportKey[]

/** Fields that can take one value from a list for all rows, in place of a column. */
export const listKeys: ImportKey[] = ['mtn', 'scid', 'prorab', 'owner', 'uowner', 'sip']
