/*
 * Checks how suggestion records turn into form fields, with one entrepreneur and one company as
 * shared samples. The cases set the mapping that fills every field against the one that leaves
 * some out, and also cover genders and the choice of a bank's account.
 */
import { expect, test } from '@playwright/test'
import { bankFields, changeFields, nameFields, newCounterpartyFields, type Party } from './mappings.ts'

/**
 * `kpp` and `address` are present but null and there is no `management`, so the head has to come
 * from the name and the legal form.
 */
const entrepreneur: Party = {
  type: 'INDIVIDUAL',
  inn: '500100732259',
  kpp: null,
  name: { full_with_opf: 'ИП Орлов Олег Петрович', full: 'Орлов Олег Петрович' },
  opf: { full: 'Индивидуальный предприниматель' },
  address: null,
}

/**
 * Has no `name` and no `inn`, and its null `post` must not produce a `funct` in a change.
 */
const company: Party = {
  type: 'LEGAL',
  kpp: '770101001',
  okato: '45286555000',
  management: { name: 'Зайцева Анна Ивановна', post: null },
  address: { value: 'г Москва, ул Лесная, д 1 к 2' },
}

test('an entrepreneur is their own head and has no KPP; a missing address empties the field', () => {
  expect(newCounterpartyFields(entrepreneur)).toMatchObject({
    kpp: '',
    address: '',
    ceo: 'Орлов Олег Петрович',
    funct: 'Индивидуальный предприниматель',
  })
  // A new record keeps the address as the service writes it; a change passes it through
  // `DaDataAdd`.
  expect(newCounterpartyFields(company)).toMatchObject({ kpp: '770101001', address: company.address?.value })
})

test('a change takes what the suggestion has, empty or not, and leaves the rest', () => {
  expect(changeFields(entrepreneur)).toEqual({
    fullcname: 'ИП Орлов Олег Петрович',
    inn: '500100732259',
    kpp: '',
  })
  expect(changeFields(company)).toEqual({
    fullcname: '',
    kpp: '770101001',
    okato: '45286555000',
    ceo: 'Зайцева Анна Ивановна',
    address: 'г. Москва, ул. Лесная, д. 1, корп. 2',
  })
})

test('an unknown gender is 0', () => {
  expect(['MALE', 'FEMALE', 'UNKNOWN', null].map((gender) => nameFields({ gender }).gender)).toEqual([
    '1',
    '2',
    '0',
    '0',
  ])
})

test('a bank without a correspondent account gives its first treasury account', () => {
  const treasury = {
    bic: '004525988',
    name: { short: null, payment: 'УФК' },
    treasury_accounts: ['401', '402'],
  }
  expect(bankFields(treasury)).toEqual({ bik: '004525988', bank: 'УФК', ks: '401' })
  expect(bankFields({ ...treasury, correspondent_account: '301', payment_city: 'г Тверь' })).toMatchObject({
    ks: '301',
    city: 'г. Тверь',
  })
})
