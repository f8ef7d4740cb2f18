/*
 * Keeps a personal look per user and one theme for the whole firm, both as notes. Settings are
 * merged into the user's note part by part, an own theme can be copied to the common note, and the
 * session hands both notes to the client.
 */
import {
  defineModule,
  isRecord,
  isTicked,
  listOf,
  merged,
  recordOf,
  type Sent,
  takes,
  textOf,
  type Value,
} from '#server/authoring.ts'

/** Each user's colours, layout and order of the menu. */
const noteOf = (uid: number) => `look of ${uid}`

const commonTheme = 'common theme'

export default defineModule({
  everybodyMay: ['system/users/crm_settings'],
  handlers: {
    'system/sys/personal': takes(['save', 'remove'], ({ fields, firm, uid }) => {
      // The theme is taken from the caller's saved look, not from the request; without `save` the
      // common note is written as undefined.
      const { Theme } = recordIn(recordIn(firm.note(noteOf(uid)))['kv9.0'])
      firm.writeNote(commonTheme, fields.save ? Theme : undefined)
      return { ok: true }
    }),
    /** `one` changes single members of a part; without it the part is replaced whole. */
    'system/users/crm_settings': takes(['type', 'one', 'params'], ({ fields, firm, uid }) => {
      const type = textOf(fields.type)
      const look = recordIn(firm.note(noteOf(uid)))
      const known = recordIn(look[type])
      // An empty array is stored as an empty object.
      const sent = Object.fromEntries(
        Object.entries(recordOf(fields.params)).map(([part, value]) => [part, isEmptied(value) ? {} : value]),
      )
      // Either way, parts that were not sent keep their known values.
      const changed = isTicked(fields.one) ? merged([known, sent]) : { ...known, ...sent }
      firm.writeNote(noteOf(uid), { ...look, [type]: changed })
      return { ok: true }
    }),
  },
  session: ({ firm, uid }) => ({
    sets: { user: recordIn(firm.note(noteOf(uid))), personals: recordIn(firm.note(commonTheme)) },
  }),
})

/**
 * Declared after its users, which works because they call it only when a request or session runs,
 * after the module has loaded.
 */
const recordIn = (value: Value | undefined) => (isRecord(value) ? value : {})

const isEmptied = (sent: Sent) => Array.isArray(sent) && listOf(sent).length === 0
