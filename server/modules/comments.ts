/*
 * Keeps comments and likes for things known only by a text name, so any kind of post can use them.
 * Comments are listed in pages, newest first, and each row gets its author, time and likes from
 * aboutPost. Likes for a thing sit in one record that lists its users, and the like handler
 * switches the present user on or off in it.
 */
import {
  date,
  defineModule,
  entity,
  type Firm,
  list,
  now,
  numberOf,
  reference,
  russianDate,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { sampleDay } from '#server/samples/days.ts'

export const wallTexts = [
  'Коллеги, в пятницу после обеда забираю приборы на поверку.',
  'На Профсоюзной поменяли код домофона, новый есть у диспетчера.',
  'Спасибо аварийной бригаде за ночной выезд!',
  'Кто оставил мегаомметр в переговорной?',
  'Бланки актов лежат на второй полке у бухгалтерии.',
  'С понедельника парковка во дворе закрыта на ремонт.',
  'Поздравляем Илью с аттестацией!',
]

/** What people said about a thing, which is named like `news-7`. */
const comments = entity({
  path: 'system/comments',
  actions: { add: true },
  fields: { about: text(), author: reference('system/users'), time: date(), text: text() },
  // The author and time come from the session and the clock, not from the sent fields.
  initially: ({ fields, uid }) => ({ about: textOf(fields.id), author: uid, time: now() }),
  samples: () =>
    wallTexts.map((text, index) => ({
      about: 'wall',
      author: index + 1,
      time: `${sampleDay(index - 7)} 11:20:00`,
      text,
    })),
})

/** Who likes a thing. */
const likes = entity({ path: 'system/likes', actions: {}, fields: { what: text(), who: list() } })

/** What a post shows besides its text; `what` names it for likes. */
export function aboutPost(firm: Firm, uid: number, what: string, authorId: number, time: string) {
  // An author who is not found still gives a post, with empty names and picture.
  const { fname = '', name = '', ava = '' } = firm.table('system/users').find(authorId) ?? { id: authorId }
  const who = [...firm.table(likes)].find((like) => like.what === what)?.who ?? []
  // The time is cut by position: in a value ending ' 11:20:00' the characters from 11 up to 16 are
  // '11:20'.
  return {
    author: { id: authorId, fname, name, ava },
    time: `${russianDate(time.slice(0, 10))} в ${time.slice(11, 16)}`,
    like: who.length,
    iLike: who.includes(String(uid)),
  }
}

export default defineModule({
  entities: [comments, likes],
  everybodyMay: 'all',
  handlers: {
    'system/comments/list': takes(['page', 'limit', 'mod'], ({ fields, firm, uid }) => {
      // filter returns a new array, so reversing it leaves the table's order alone.
      const newestFirst = [...firm.table(comments)].filter(({ about }) => about === fields.mod).reverse()
      // Pages count from 0, so page 1 with a limit of 10 skips the ten newest.
      const rest = newestFirst.slice(numberOf(fields.page) * numberOf(fields.limit))
      const rows = rest.slice(0, numberOf(fields.limit)).map(({ id, about, text, author, time }) => ({
        id,
        text,
        ...aboutPost(firm, uid, `${about}-${id}`, author, time),
      }))
      // count is what remains after this page, not the total: of 25 comments, page 1 with limit 10
      // leaves 5.
      return { rows, count: rest.length - rows.length }
    }),
    'system/like': takes(['id'], ({ fields, firm, uid }) => {
      const what = textOf(fields.id)
      const table = firm.table(likes)
      // The record of a thing is made at its first like and stays when the last one is withdrawn.
      const liked = [...table].find((like) => like.what === what) ?? table.add({ what })
      // User ids are kept as text in who, so the number has to be converted before comparing.
      const user = String(uid)
      const isLiked = liked.who.includes(user)
      const who = isLiked ? liked.who.filter((fan) => fan !== user) : [...liked.who, user]
      table.change(liked.id, { who })
      return { action: isLiked ? 'remove' : 'add', count: who.length }
    }),
  },
})
