import type { GridApi } from 'ag-grid-community'
import type { Grid } from './grid.ts'

const grids = new WeakMap<GridApi, Grid>()

export const noteGrid = (grid: Grid): unknown => grids.set(grid.api, grid)

/** The grid that one of ag-grid's parts belongs to. */
export const gridOf = ({ api }: { api: GridApi }): Grid => grids.get(api)!
