/*
 * Stores comments and likes for things known only by a text name, so other modules need no tables
 * of their own for them. Comments use the entity's add action, while a like is a toggle with its
 * own handler.
 */
import { date, defineModule, entity, list, now, reference, takes, text, textOf } from '../authoring.ts'

/** What people said about a thing, which is named like `news-7`. */
const comments = entity({
  path: 'system/comments',
  actions: { add: true },
  fields: { about: text(), author: reference('system/users'), time: date(), text: text() },
  // The request names the thing in `id`, which is stored as `about`.
  initially: ({ fields, uid }) => ({ about: textOf(fields.id), author: uid, time: now() }),
})

/** Who likes a thing. */
const likes = entity({ path: 'system/likes', actions: {}, fields: { what: text(), who: list() } })

export default defineModule({
  entities: [comments, likes],
  everybodyMay: 'all',
  handlers: {
    'system/like': takes(['id'], ({ fields, firm, uid }) => {
      const what = textOf(fields.id)
      const table = firm.table(likes)
      // One record per thing, created by its first like.
      const liked = [...table].find((like) => like.what === what) ?? table.add({ what })
      const user = String(uid)
      // `who` holds ids as strings, so the number must be converted before the search. With `['3',
      // '7']`, user 7 leaves `['3']`, action `remove` and count 1.
      const isLiked = liked.who.includes(user)
      const who = isLiked ? liked.who.filter((fan) => fan !== user) : [...liked.who, user]
      table.change(liked.id, { who })
      return { action: isLiked ? 'remove' : 'add', count: who.length }
    }),
  },
})
