/*
 * Stores the grid views of users and adds two handlers for reading them. The list gives just
 * enough to choose a view, and info then gives the stored state of the chosen one.
 */
import { defineModule, entity, number, numberOf, takes, text, textOf } from '#server/authoring.ts'

/** The views of a grid that a user has saved: its filters, columns and groups. */
const savedViews = entity({
  path: 'system/myTables',
  actions: { add: true, edit: 'patch', delete: true },
  fields: {
    uid: number(),
    TableName: text(),
    title: text(),
    ico: text(),
    FilterModel: text(),
    ColumnState: text(),
    GroupState: text(),
    Pivot: number(),
  },
  // The owner comes from the call when a view is created; the list finds views by this uid.
  initially: ({ uid }) => ({ uid }),
})

export default defineModule({
  entities: [savedViews],
  everybodyMay: 'all',
  handlers: {
    'system/myTables/list': takes(['tab'], ({ fields, firm, uid }) => {
      const views = [...firm.table(savedViews)].filter(
        (view) => view.uid === uid && view.TableName === textOf(fields.tab),
      )
      // The filter, column and group texts are left out here and read by id through info.
      return { count: views.length, res: views.map(({ id, ico, title }) => ({ id, ico, title })) }
    }),
    'system/myTables/info': takes(['id'], ({ fields, firm }) => {
      const view = firm.table(savedViews).find(numberOf(fields.id))
      return (
        view && {
          filter: view.FilterModel,
          column: view.ColumnState,
          group: view.GroupState,
          pivot: view.Pivot,
        }
      )
    }),
  },
})
