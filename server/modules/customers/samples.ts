/*
 * Generates the sample counterparties and their employees. `parties` draws what both share: trade,
 * district, building, head and legal data. Both lists are derived from it, so their ids and heads
 * agree. The counterparties also read the finished employees, because `ceo` must hold the id of
 * the head's record.
 */
import { personalRegistration, registration, taxOffice } from '#server/samples/companies.ts'
import { districtCount, house, postalAddress } from '#server/samples/houses.ts'
import { declension, fullName, type Person, person, phone, shortName } from '#server/samples/people.ts'
import { Random } from '#server/samples/random.ts'
import { groupedBy, numbered, once, times } from '#server/samples/records.ts'

/**
 * `asCompany` looks a form up here with no fallback, so every form named in `trades` needs an
 * entry.
 */
const legalForms: Record<string, { full: string; head: string }> = {
  ООО: { full: 'Общество с ограниченной ответственностью', head: 'Генеральный директор' },
  АО: { full: 'Акционерное общество', head: 'Генеральный директор' },
  ТСЖ: { full: 'Товарищество собственников жилья', head: 'Председатель правления' },
  ЖСК: { full: 'Жилищно-строительный кооператив', head: 'Председатель правления' },
  ГБУ: { full: 'Государственное бюджетное учреждение', head: 'Директор' },
}

/**
 * Splits at a comma followed by a space, so a name of several words, such as «Наш двор», stays
 * whole.
 */
const words = (text: string) => text.split(', ')

const qualifiers = words(
  'Север, Юг, Восток, Запад, Центр, Столица, Регион, Плюс, Сити, Престиж, Стандарт, Гарант',
)

const houseNames = words(
  'Управдом, Уютный дом, Комфорт, Новый квартал, Домоуправление, Содружество, Территория, Меридиан, Высота, ' +
    'Добрососедство, Наш двор, Созвездие, Берёзовая роща, Маяк, Парус, Радуга, Горизонт, Согласие, Очаг, Альянс',
)

/** In the order of the ids. A name joins one of `names` with a qualifier, so there are twelve of each at most. */
const trades = {
  customer: {
    count: 240,
    roles: { tp_zk: 1, tp_ow: 1, tp_sc: 0, tp_sp: 0 },
    forms: ['ООО', 'ООО', 'ООО', 'АО', 'ТСЖ', 'ТСЖ', 'ЖСК', 'ГБУ'],
    names: houseNames,
    staff: ['Главный инженер', 'Инженер по эксплуатации', 'Бухгалтер'],
  },
  owner: {
    count: 30,
    roles: { tp_zk: 0, tp_ow: 1, tp_sc: 0, tp_sp: 0 },
    forms: ['ООО', 'АО'],
    names: words('Бизнес-парк, Торговый двор, Недвижимость, Капитал'),
    staff: ['Управляющий зданием'],
  },
  service: {
    count: 24,
    roles: { tp_zk: 0, tp_ow: 0, tp_sc: 1, tp_sp: 0 },
    forms: ['ООО', 'ООО', 'АО'],
    names: words('Лифтремонт, Вертикаль, Подъём, Лифтмонтаж'),
    staff: ['Прораб', 'Прораб', 'Прораб', 'Прораб', 'Главный инженер'],
  },
  supplier: {
    count: 24,
    roles: { tp_zk: 0, tp_ow: 0, tp_sc: 0, tp_sp: 1 },
    forms: ['ООО', 'АО'],
    names: words('Прибор, Метролог, Лифткомплект, Электроснаб'),
    staff: ['Менеджер по продажам'],
  },
}

type Trade = keyof typeof trades

const branches = ['Северный участок', 'Южный участок', 'Областной участок']

function asCompany(random: Random, trade: Trade, index: number, office: string) {
  const { forms, names } = trades[trade]
  // The first firm of a trade is an ООО without a draw; the others pick from `forms`, where a
  // repeated form is more likely.
  const form = index === 0 ? 'ООО' : random.pick(forms)
  // The qualifier moves on by one with each name and by one more with each full round of names, so
  // no pair repeats within twelve rounds. With 20 names, index 21 is name 1 in round 1 and gets
  // qualifier 2: «Уютный дом Восток». The 240 customers use up all their pairs.
  const qualifier =
    qualifiers[(Math.floor(index / names.length) + (index % names.length)) % qualifiers.length]
  const name = `«${names[index % names.length]} ${qualifier}»`
  const { full, head } = legalForms[form]!
  return {
    cname: `${form} ${name}`,
    fullcname: `${full} ${name}`,
    funct: head,
    ...registration(random, office),
  }
}

/**
 * An entrepreneur is his own head, so the firm's names are built from the same person who becomes
 * the employee and the `ceo`.
 */
const asEntrepreneur = (random: Random, head: Person, office: string) => ({
  cname: `ИП ${shortName(head)}`,
  fullcname: `Индивидуальный предприниматель ${fullName(head)}`,
  funct: 'Индивидуальный предприниматель',
  ...personalRegistration(random, office),
})

function party(random: Random, trade: Trade, index: number) {
  const district = random.whole(0, districtCount - 1)
  const seat = house(random, district)
  // The tax office follows the region of the building, which keeps the registration in line with
  // the address.
  const office = taxOffice(random, seat.region_with_type === 'г Москва' ? '77' : '50')
  const head = person(random)
  // Holds for indexes 14, 29, 44 and so on within a trade: 16 of the 240 customers, 2 of the 30
  // owners and 1 of the 24 suppliers. Service firms are companies without exception.
  const isEntrepreneur = trade !== 'service' && index % 15 === 14
  return {
    trade,
    district,
    seat,
    head,
    legal: isEntrepreneur ? asEntrepreneur(random, head, office) : asCompany(random, trade, index, office),
  }
}

const parties = once(() => {
  const random = new Random(1)
  const each = (trade: Trade) => times(trades[trade].count, (index) => party(random, trade, index))
  // The ids follow this order, so changing the count of one trade moves the ids of all trades
  // after it, and with them everything chosen by `id %`.
  return numbered([...each('customer'), ...each('owner'), ...each('service'), ...each('supplier')])
})

const partiesByTrade = once(() => groupedBy(parties(), ({ trade }) => trade))

/** The counterparties of a trade, with their home districts. */
export const partiesAs = (trade: Trade) => partiesByTrade()(trade)

/**
 * The `.example` ending is reserved, so sample mail can't reach a real mailbox.
 */
const domainOf = (cid: number) => `firm${cid}.example`

export const sampleEmployees = once(() => {
  const random = new Random(2)
  // The generator is shared by all employees: a draw added here changes the phones, branches and
  // names of those who follow.
  const employee = (cid: number, funct: string, who: Person, mailbox: string) => ({
    cid,
    funct,
    fname: who.fname,
    rname: who.name,
    oname: who.oname,
    gender: who.gender,
    pardon: declension(who),
    phone: phone(random),
    email: `${mailbox}@${domainOf(cid)}`,
    branch: funct === 'Прораб' ? random.pick(branches) : '',
    status: 0,
  })
  // The head is put first and keeps status 0, which lets `employeesOf(id)[0]` find him. The first
  // of the staff works there too; only later ones may be dismissed.
  return numbered(
    parties().flatMap(({ id, trade, head, legal }) => [
      employee(id, legal.funct, head, 'director'),
      ...trades[trade].staff.map((funct, index) => ({
        ...employee(id, funct, person(random, funct === 'Прораб' ? 0 : 40), `office${index + 1}`),
        status: index > 0 && random.chance(12) ? 1 : 0,
      })),
    ]),
  )
})

const employeesByFirm = once(() => groupedBy(sampleEmployees(), ({ cid }) => cid))

/** Those who still work there, the head first. */
export const employeesOf = (cid: number) => employeesByFirm()(cid).filter(({ status }) => status === 0)

/** `kv_ac` of a counterparty that sees nothing through Korvim; with 2 it sees protocols, with 3 all documents. */
export const noAccess = '1'

const comments = ['Документы только почтой', 'Звонить после 14:00', 'Пропуск заказывать за день']

export const sampleCounterparties = once(() => {
  const random = new Random(3)
  return parties().map(({ id, trade, district, seat, head, legal }) => {
    // True for ids 1, 4, 7 and so on; the others get empty exchange fields.
    const hasExchange = id % 3 === 1
    // The name parts come from the same `head` as the employee behind `ceo`, so the link and the
    // text agree. Every twelfth id has no phone, and an empty KPP becomes nine zeros inside
    // `edo_id`.
    const counterparty = {
      id,
      ...legal,
      ...trades[trade].roles,
      address: postalAddress(seat),
      faddress: postalAddress(random.chance(25) ? house(random, district) : seat),
      ceo: employeesOf(id)[0]!.id,
      fname: head.fname,
      rname: head.name,
      oname: head.oname,
      gender: head.gender,
      phone: id % 12 === 0 ? '' : `7495${random.whole(1_000_000, 9_999_999)}`,
      email: `info@${domainOf(id)}`,
      comment: random.chance(12) ? random.pick(comments) : '',
      track: random.chance(10) ? 1 : 0,
      sync_tp: random.chance(8) ? 1 : 0,
      okato: seat.okato,
      oktmo: seat.oktmo,
      edo_id: hasExchange ? `2XX-${legal.inn}-${legal.kpp || '000000000'}` : '',
      edo_operator: hasExchange ? 'ООО «Документ-Онлайн»' : '',
    }
    // Added last because it depends on the `sync_tp` drawn above: a connected counterparty gets 2
    // with an even id and 3 with an odd one.
    return { ...counterparty, kv_ac: counterparty.sync_tp ? String(2 + (id % 2)) : noAccess }
  })
})
