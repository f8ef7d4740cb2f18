import 'ag-grid-community/styles/ag-grid.min.css'
import 'ag-grid-community/styles/ag-theme-balham.min.css'
import { AllCommunityModule, createGrid, type IGetRowsParams, ModuleRegistry } from 'ag-grid-community'
import { html } from 'lit-html'
import type { Page } from '../../src/lib/page/page.ts'
import { post, type Reply, type Row } from '../../src/lib/server/request.ts'

ModuleRegistry.registerModules([AllCommunityModule])

const fields = 'pstat city street house idnum tp plandat sip gp speed stops price files added comment'.split(
  ' ',
)

/** The grid component by itself, over the same list as the page `grid`: what our own lists are measured against. */
export default {
  title: 'Без обвязки',
  view: () => html`<div id="Bare" class="ag-theme-balham" style="height: 700px"></div>`,
  enter: () =>
    createGrid<Row>(document.getElementById('Bare')!, {
      theme: 'legacy',
      rowModelType: 'infinite',
      cacheBlockSize: 500,
      rowHeight: 28,
      defaultColDef: { width: 120, filter: true, floatingFilter: true },
      columnDefs: fields.map((field) => ({ field })),
      datasource: {
        async getRows({ startRow, endRow, successCallback }: IGetRowsParams) {
          const sortModel = [{ colId: 'id', sort: 'desc' }]
          const reply = await post<Reply>('samples/lifts/list', { startRow, endRow, sortModel })
          successCallback(reply.rows ?? [], Number(reply.recordsFiltered))
        },
      },
    }),
} satisfies Page
