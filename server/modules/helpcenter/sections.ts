/*
 * Builds the same set of tables and handlers for each of two help sections, from the section's
 * key. Categories form a tree through parent and position; treeOf walks it for the list, the hints
 * and the check against loops, while storeOrder writes a new arrangement back. Pages hang on a
 * category and get the user and the time stamped on them when saved.
 */
import {
  type Call,
  date,
  defineModule,
  type Entity,
  entity,
  type Firm,
  now,
  number,
  numberOf,
  Refusal,
  recordOf,
  reference,
  type Sent,
  selectList,
  takes,
  text,
  textOf,
} from '#server/authoring.ts'
import { sectionSamples } from './samples.ts'

const topTitle = 'Корневая категория'

const commonFields = {
  title: text(),
  description: text(),
  status: number(),
  seo_title: text(),
  seo_keys: text(),
  seo_desc: text(),
  comments: text(),
}

const refusal = (mess: string, id: string) => new Refusal(200, { title: 'Ошибка', mess, item: { id } })

/** The categories of a section in display order: each is followed by its children, `c` being its depth. */
function treeOf(
  firm: Firm,
  path: string,
  parent = 0,
  c = 0,
): { id: number; parent: number; title: string; c: number }[] {
  return firm
    .table(path)
    .pointingAt('parent', parent)
    .toSorted((one, other) => Number(one.position) - Number(other.position))
    .flatMap(({ id, title }) => [{ id, parent, title: String(title), c }, ...treeOf(firm, path, id, c + 1)])
}

const categoriesAt = (path: string, samples: Entity['samples']): Entity => ({
  path,
  fields: { ...commonFields, parent: reference(path), position: number() },
  actions: {
    // The root is parent 0 and has no record to take a caption from, so its title is put in here.
    info: (record) => ({ res: { ...record, parent_txt: record.parent ? record.parent_txt : topTitle } }),
    add: true,
    edit: 'form',
  },
  initially: ({ firm }) => ({ position: firm.table(path).places }),
  check({ id, title, parent }, { firm }) {
    if (!String(title).trim()) throw refusal('Укажите название категории', 'FormSiteHelpCenterEditCat-title')
    // Moving category 2 under 4 is refused when 4 is among its descendants, since such a loop
    // would drop out of the tree that starts at 0. The id is tested first because treeOf from 0
    // yields the whole tree, and a new category would then be refused any parent in it.
    if (id && (parent === id || treeOf(firm, path, id).some((child) => child.id === parent)))
      throw refusal('Категорию нельзя вложить в саму себя', 'FormSiteHelpCenterEditCat-parent')
  },
  samples,
})

/**
 * Positions restart at 0 among siblings, and the parent comes from the nesting: when 5 holds 7 and
 * is followed by 6, the pairs of parent and position are (0, 0) for 5, (5, 0) for 7 and (0, 1) for
 * 6.
 */
function storeOrder(firm: Firm, path: string, list: Sent | undefined, parent = 0): void {
  for (const [position, entry] of Object.values(list ?? {}).entries()) {
    const { id, children } = recordOf(entry)
    firm.table(path).change(numberOf(id), { parent, position })
    storeOrder(firm, path, children, numberOf(id))
  }
}

function hint(path: string, { fields, firm }: Call<Partial<Call['fields']>>) {
  const { input, id, withMain } = recordOf(fields.d)
  const tree = treeOf(firm, path)
  if (input === 'catTitle') {
    const found = tree.find((category) => category.id === numberOf(id))
    return found ? { res: { id: found.id, title: found.title } } : {}
  }
  const entries = [...(numberOf(withMain) ? [{ id: 0, title: topTitle, c: 0 }] : []), ...tree]
  const typed = textOf(fields.q).toLowerCase()
  // Matches ignore case, and an empty query matches everything. A child can be listed without its
  // parent but keeps its depth.
  return selectList(
    entries.filter(({ title }) => title.toLowerCase().includes(typed)),
    fields,
  )
}

function section(key: keyof typeof sectionSamples) {
  const categories = `helpcenter/${key}/cat`
  const pagesPath = `helpcenter/${key}/page`
  const pages = entity({
    path: pagesPath,
    fields: {
      ...commonFields,
      parent: reference(categories),
      html: text(),
      tags: text(),
      url: text(),
      user: reference('system/users'),
      edate: date(),
      seen: number(),
      thank: number(),
      nothelp: number(),
    },
    actions: { list: 'rows', info: 'res', add: true, edit: 'form' },
    check({ title, parent }, { firm }) {
      if (!title.trim()) throw refusal('Укажите заголовок', 'EditHCPage-title')
      // The root is not a record, so a page can't be put at the top level.
      if (!firm.table(categories).find(parent)) throw refusal('Укажите категорию', 'ParentCat')
    },
    saved: ({ id }, { firm, uid }) => void firm.table(pagesPath).change(id, { user: uid, edate: now() }),
    samples: sectionSamples[key].pages,
  })
  return {
    entities: [categoriesAt(categories, sectionSamples[key].categories), pages],
    handlers: {
      // Rows keep the order of the tree, and count takes in the pages directly in a category: in
      // the samples, category 2 has 0 although its children have one each.
      [`${categories}/list`]: ({ firm }: Call) => ({
        res: treeOf(firm, categories).map(({ id, parent, title }) => ({
          id,
          parent,
          title,
          count: firm.table(pages).pointingAt('parent', id).length,
        })),
      }),
      [`${categories}/order`]: takes(['p'], ({ fields, firm }) => {
        storeOrder(firm, categories, fields.p)
        return { ok: true }
      }),
      [`helpcenter/${key}/hint`]: takes(['q', 'page', 'lim', 'd'], (call) => hint(categories, call)),
    },
  }
}

const [knowbase, faq] = [section('knowbase'), section('faq')]

export default defineModule({
  entities: [...knowbase.entities, ...faq.entities],
  handlers: { ...knowbase.handlers, ...faq.handlers },
})
