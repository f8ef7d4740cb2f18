/*
 * Builds a page around a plain AG Grid with the infinite row model. The view draws an empty
 * element and `enter` creates the grid in it, so the view has to be in the document by then. After
 * that the grid calls `getRows` for blocks of 500 rows as it needs them.
 */
import 'ag-grid-community/styles/ag-grid.min.css'
import 'ag-grid-community/styles/ag-theme-balham.min.css'
import {
  AllCommunityModule,
  createGrid,
  type GridOptions,
  type IGetRowsParams,
  ModuleRegistry,
} from 'ag-grid-community'
import { html } from 'lit-html'
import type { Page } from '#lib/page/page.ts'
import type { Fields } from '#lib/server/fields.ts'
import { post, type Reply, type Row } from '#lib/server/request.ts'

// Modules have to be registered before a grid is created, so this runs on load.
ModuleRegistry.registerModules([AllCommunityModule])

const fields = 'pstat city street house idnum tp plandat sip gp speed stops price files added comment'.split(
  ' ',
)

/** The grid component alone, to compare our own lists with. */
export const bareGrid = (
  path: string,
  columnDefs: GridOptions<Row>['columnDefs'],
  sortModel: Fields[],
): Page => ({
  title: 'Без обвязки',
  view: () => html`<div id="Bare" class="ag-theme-balham" style="height: 700px"></div>`,
  enter: () =>
    createGrid<Row>(document.getElementById('Bare')!, {
      theme: 'legacy',
      rowModelType: 'infinite',
      cacheBlockSize: 500,
      rowHeight: 28,
      defaultColDef: { width: 120, filter: true, floatingFilter: true },
      columnDefs,
      datasource: {
        async getRows({ startRow, endRow, successCallback }: IGetRowsParams) {
          // `endRow` is exclusive, so the first block asks for 0 to 500. The sort is the one given
          // to `bareGrid`, not the grid's own.
          const reply = await post<Reply>(path, { startRow, endRow, sortModel })
          successCallback(reply.rows ?? [], Number(reply.recordsFiltered))
        },
      },
    }),
})

/** The same list as on the page `grid`. */
export default bareGrid(
  'samples/lifts/list',
  fields.map((field) => ({ field })),
  [{ colId: 'id', sort: 'desc' }],
)
