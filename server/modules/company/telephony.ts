/*
 * Manages the firm's telephone lines and the list of blocked numbers. A line names the departments
 * and users it belongs to, whose captions are looked up whenever the line is shown, and the
 * buttons that `callButtons` finds for a call. The black list has a single address that either
 * lists the entries or blocks a number, depending on the `action` field.
 */
import {
  date,
  defineModule,
  demandRight,
  type Endpoint,
  entity,
  type Firm,
  list,
  listEndpoint,
  now,
  number,
  Refusal,
  references,
  secret,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'
import { demandName, titlesById } from './names.ts'

const numbers = entity({
  path: 'system/ats',
  actions: {
    list: 'byId',
    // The raw id lists are taken out and replaced with maps from id to caption. `btn` becomes one
    // string joined by commas, such as 'newMRequest,newMComplaints', or '' when unset.
    info: ({ groupList, userList, ...line }, { firm }) => ({
      ...line,
      groups: titlesById(firm, 'system/departments', groupList),
      users: titlesById(firm, 'system/users', userList),
      btn: String(line.btn ?? ''),
    }),
    add: true,
    edit: 'form',
  },
  fields: {
    name: text(),
    phone: text(),
    provider: text(),
    key: text(),
    secret: secret(),
    trunk: text(),
    groupList: references('system/departments'),
    userList: references('system/users'),
    btn: list(), // buttons of the call notice
    comment: text(),
  },
  // Gives the same captions as plain text for display, so two users become 'A, B' and an empty
  // list becomes ''.
  joins: ({ groupList, userList }, firm) => ({
    groups: Object.values(titlesById(firm, 'system/departments', groupList)).join(', '),
    users: Object.values(titlesById(firm, 'system/users', userList)).join(', '),
  }),
  check: (line) => demandName(line),
  samples: [
    {
      name: 'Офис',
      phone: '74951234567',
      provider: 'zadarma',
      key: 'a41f07',
      secret: 'secret',
      userList: [1],
    },
    {
      name: 'Диспетчерская',
      phone: '74957654321',
      provider: 'asterisk',
      trunk: 'dispatch',
      groupList: [3],
      btn: ['newMRequest', 'newMComplaints'],
    },
  ],
})

/** The buttons that the settings give to calls over a line, named by its trunk or its own name. */
export const callButtons = (firm: Firm, line: string) =>
  [...firm.table(numbers)].find(({ trunk, name }) => line && [trunk, name].includes(line))?.btn ?? []

/** Telephone numbers that are not put through. */
const blackList = entity({
  path: 'system/ats/blacklist',
  actions: {},
  fields: { status: number(), phone: text(), when_add: date() },
  // Being a function, it works out the day when the samples are asked for, not when the module
  // loads.
  samples: () => [{ status: 1, phone: '79990001122', when_add: `${sampleDay(-12)} 14:05:00` }],
})

const listed = listEndpoint(blackList)

const block = takes(['action', 'phone'], (call) => {
  // Blocking shares its address with listing, so the right to add is demanded here, before
  // anything is read or changed.
  demandRight(call, 'add')
  // Only digits are kept, so '+7 (999) 000-11-22' is stored as '79990001122'. Input with no digits
  // at all ends up empty and is refused below.
  const phone = textOf(call.fields.phone).replaceAll(/\D/g, '')
  if (!phone) throw new Refusal(400, { title: 'Ошибка', mess: 'Укажите номер', field: 'phone' })
  const table = call.firm.table(blackList)
  // An existing entry is reused, so blocking a number twice does not add a second row.
  const { id } = [...table].find((entry) => entry.phone === phone) ?? table.add({ phone })
  // Runs for old and new entries alike: a number already listed gets status 1 again and a fresh
  // time.
  table.change(id, { status: 1, when_add: now() })
  return { ok: true, rows: [table.shown(id)] }
})

/**
 * Both methods must choose by the same test; otherwise a request would have its unknown fields
 * judged by one endpoint and be handled by the other.
 */
const listOrBlock: Endpoint = {
  handle: (call) => (call.fields.action ? block : listed).handle(call),
  unknown: (request) => (request.fields.action ? block : listed).unknown(request),
}

/**
 * Keyed by the `provider` values of the lines. The texts contain markup because they are returned
 * as `html`; a type not listed here yields undefined.
 */
const hints: Record<string, string> = {
  zadarma: 'Ключ и секрет выдаются в личном кабинете, в разделе <b>API</b>.',
  asterisk: 'Укажите имя <b>транка</b>, через который приходят звонки на этот номер.',
}

export default defineModule({
  entities: [numbers, blackList],
  handlers: {
    'system/ats/hint': takes(['type'], ({ fields }) => ({ html: hints[textOf(fields.type)] })),
    'system/ats/blacklist': listOrBlock,
  },
})
