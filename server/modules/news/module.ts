/*
 * Keeps the firm's news and serves it as a paged feed. Saving goes through the entity, whose check
 * lets the author or an administrator change an item, while reading goes through a list handler of
 * its own that filters by reader, sorts by publication time and cuts out a page. `mayEdit` is
 * shared by both paths, so whoever may change an item also sees it before it is published.
 */
import {
  type Call,
  date,
  defineModule,
  entity,
  flag,
  isAdministrator,
  noRight,
  now,
  number,
  numberOf,
  type RecordOf,
  type Row,
  reference,
  references,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { aboutPost } from '../comments.ts'
import { demandName, titlesById } from '../company/names.ts'
import { sampleNews } from './samples.ts'

const fields = {
  title: text(),
  text: text(),
  tags: text(), // joined by commas
  author: reference('system/users'),
  added: date(),
  whenpub: number(), // 1: at `pubdate`
  pubdate: date(),
  notifications_email: flag(),
  notifications_telegram: flag(),
  notifications_time: number(), // 1: at `notifications_date`
  notifications_date: date(),
  accesstype: number(), // 1 chosen departments, 2 chosen users
  accessDeps: references('system/departments'),
  accessUsers: references('system/users'),
}

type Item = RecordOf<typeof fields>
type Caller = Pick<Call, 'firm' | 'uid'>

/**
 * Folds the stored flags into the form's shape: mail and Telegram both set give `et`, neither
 * gives an empty string. The notification date is sent only when a time was chosen, and a leftover
 * `pubdate` is hidden when `whenpub` is 0.
 */
function forEditor(item: Row, { firm }: Call) {
  const { id, title, text, tags, accesstype, ufiles } = item
  return {
    ...{ id, title, text, tags, accesstype, ufiles },
    pubdate: item.whenpub ? item.pubdate : '',
    n_type: `${item.notifications_email ? 'e' : ''}${item.notifications_telegram ? 't' : ''}`,
    ...(item.notifications_time ? { n_date: item.notifications_date, n_date_t: 1 } : {}),
    accessDeps: titlesById(firm, 'system/departments', item.accessDeps),
    accessUsers: titlesById(firm, 'system/users', item.accessUsers),
  }
}

const mayEdit = ({ author }: Item, { firm, uid }: Caller) => author === uid || isAdministrator(firm, uid)

const news = entity({
  path: 'system/news',
  actions: { info: forEditor, add: true, edit: 'form', download: true },
  paths: { download: 'files' },
  fields,
  attachments: true,
  // The author set here is what `mayEdit` later compares with the caller.
  initially: ({ uid }) => ({ author: uid, added: now() }),
  check(item, call) {
    if (!mayEdit(item, call)) throw noRight('Новость может изменить только её автор')
    demandName({ name: item.title }, 'title')
  },
  samples: sampleNews,
})

/**
 * Falls back to the day of adding when publication is not timed or its date is empty.
 */
const publishedAt = ({ whenpub, pubdate, added }: Item) => (whenpub && pubdate) || added

/**
 * Splitting an empty string gives one empty tag, which the filter drops; `a,,b` gives `a` and `b`.
 */
const tagsOf = ({ tags }: Item) => tags.split(',').filter(Boolean)

/**
 * The order matters: editors pass first, then the time is tested, then the audience. An access
 * type other than 1 or 2 shows the item to everybody.
 */
function isShown(item: Item, caller: Caller): boolean {
  if (mayEdit(item, caller)) return true
  if (publishedAt(item) > now()) return false
  // A caller without a user record gives NaN here, which equals no department's id.
  const department = Number(caller.firm.table('system/users').find(caller.uid)?.department)
  if (item.accesstype === 1) return item.accessDeps.includes(department)
  return item.accesstype !== 2 || item.accessUsers.includes(caller.uid)
}

export default defineModule({
  entities: [news],
  everybodyMay: 'all',
  handlers: {
    'system/news/list': takes(['page', 'limit', 'tag'], (call) => {
      const { fields: asked, firm, uid } = call
      const table = firm.table(news)
      const found = [...table]
        .filter((item) => isShown(item, call) && (!asked.tag || tagsOf(item).includes(textOf(asked.tag))))
        .sort((one, other) => publishedAt(other).localeCompare(publishedAt(one)))
      // A limit of 0 becomes 5 and a page below 1 counts as 1. Page 3 with limit 5 starts at index
      // 10.
      const limit = numberOf(asked.limit) || 5
      const from = (Math.max(numberOf(asked.page), 1) - 1) * limit
      const rows = found.slice(from, from + limit).map((item) => ({
        id: item.id,
        title: item.title,
        text: item.text,
        tags: tagsOf(item),
        files: table.shown(item.id)?.ufiles,
        ...aboutPost(firm, uid, `news-${item.id}`, item.author, publishedAt(item)),
      }))
      // Counted before the page is cut, so it covers what this reader may see under the asked tag.
      return { rows, count: found.length }
    }),
  },
})
