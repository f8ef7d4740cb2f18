/*
 * Registers the handlers of the protocols under their common path and states who may call them.
 * Most handlers come from the neighbouring files; the ones written here answer a lift's info, its
 * select lists and a position report. The handlers are grouped by access first, so the permission
 * lists are derived from the same objects that register them.
 */
import {
  defineModule,
  type Feed,
  matching,
  numberOf,
  recordOf,
  selectList,
  takes,
  textOf,
} from '#server/authoring.ts'
import { Status } from '../codes.ts'
import { lifts } from '../requests/lifts.ts'
import { protectionDevices } from './devices.ts'
import { edit } from './editing.ts'
import { withJournalEdits } from './journal/edits.ts'
import { add, cancel, isnull } from './lifecycle.ts'
import { outinf } from './panels/maintenance.ts'
import { notesAdd } from './panels/notes.ts'
import { addFile, addscan, removefile, scandown } from './panels/scans.ts'
import { liftOf, path, protocolOf, protocols } from './protocols.ts'
import { recordOf as protocolRecord } from './record.ts'

/** The ticked boxes of the copy dialog are sent with the source's id, but have no effect here. */
const copyBoxes = [
  ...'ltp maindrive door gp speed stops ystart factory modid mr grounding freq ex_date scid prorab owner uowner'.split(
    ' ',
  ),
  ...'sedentary fire startDate control shaft heightf mr'.split(' ').map((name) => `d.main.${name}`),
  ...'tab2 techdoc devcheck requirements metal safety elv visualelka caeit grounding overcurrent sedentary fire act'
    .split(' ')
    .map((key) => `d.${key}`),
]

const info = takes(['id', ...copyBoxes], (call) => {
  const { id, pstat, plandat } = liftOf(call)
  // Until a protocol is created the reply holds only the planned date, with null for an empty one;
  // after that it is the protocol's record.
  return { res: pstat === Status.notCreated ? { plandat: plandat || null } : protocolRecord(call.firm, id) }
})

/** The lifts' own select lists; a representative is one of the firm that the protocol names. */
const helper = takes(['q', 'page', 'lim', 'd'], ({ fields, firm }) => {
  const asked = recordOf(fields.d)
  const input = textOf(asked.input)
  const lift = firm.table(lifts).find(numberOf(asked.id))
  const named = input === 'factory' ? 'system/factory' : lifts.feeds?.[input]
  // A feed may be given as a bare path, which is wrapped here so that matching gets one shape. An
  // input without a feed leaves this undefined and yields an empty list.
  const feed: Feed | undefined = typeof named === 'string' ? { of: named } : named
  // Representatives are looked up by the firm they belong to: scid for prorab, the owner for other
  // inputs, and an empty text when the lift is not found.
  const parm1 = String((input === 'prorab' ? lift?.scid : lift?.owner) ?? '')
  const found = feed ? matching(feed, { parm1, ...asked }, textOf(fields.q), firm) : []
  return selectList(found, fields)
})

const coordinates = ['latitude', 'longitude', 'accuracy', 'altitude', 'altitudeAccuracy', 'heading', 'speed']

const setGPS = takes([...coordinates, 'pid', 'uid'], (call) => {
  // The id arrives as pid here, so it is renamed to what protocolOf reads. The coordinates are
  // accepted but not stored; only the count of positions grows.
  const { id, protocol } = protocolOf({ ...call, fields: { id: call.fields.pid } })
  call.firm.table(protocols).change(id, { positions: protocol.positions + 1 })
  return { ok: true }
})

const under = <T>(actions: Record<string, T>) =>
  Object.fromEntries(Object.entries(actions).map(([name, action]) => [`${path}/${name}`, action]))

const everyday = under({
  info,
  add,
  edit: withJournalEdits(edit),
  delete: cancel,
  setGPS,
  outinf,
  addscan,
  removefile,
  scandown,
  'notes/add': notesAdd,
  'files/add': addFile,
})

const lists = under({ helper, ProtectionDevices: protectionDevices })

/**
 * A handler added to everyday or lists gets its access along with its path. isnull is spread in
 * separately and so appears in neither access list.
 */
export default defineModule({
  entities: [protocols],
  handlers: { ...everyday, ...lists, ...under({ isnull }) },
  everybodyMay: Object.keys(lists),
  rights: { [`${path}/edit`]: { rx: { approve: 'Утверждение', stBack: 'Возврат статуса' } } },
  engineerMay: Object.fromEntries(Object.keys(everyday).map((granted) => [granted, []])),
})
