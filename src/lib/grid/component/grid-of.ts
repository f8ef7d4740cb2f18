import type { GridApi } from 'ag-grid-community'
import type { Grid } from './grid.ts'

const grids = new WeakMap<GridApi, Grid>()

export const noteGrid = (grid: Grid): unknown => grids.set(grid.api, grid)

/** The grid to which a part of ag-grid belongs. */
export const gridOf = ({ api }: { api: GridApi }): Grid => grids.get(api)!
