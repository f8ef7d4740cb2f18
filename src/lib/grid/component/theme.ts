import 'ag-grid-community/styles/ag-grid.min.css'
import 'ag-grid-community/styles/ag-theme-balham.min.css'
import '../../../assets/styles/lists/grid.css'

const usual = 'ag-theme-balham'
const key = 'icrm_tableTheme'

/** Other looks of ag-grid, whose styles are only loaded for users who have chosen one. */
const others: Record<string, () => Promise<unknown>> = {
  quartz: () => import('ag-grid-community/styles/ag-theme-quartz.min.css'),
  alpine: () => import('ag-grid-community/styles/ag-theme-alpine.min.css'),
  material: () => import('ag-grid-community/styles/ag-theme-material.min.css'),
}

/** The class name of the user's theme; sets the default in a window without a choice. */
export function themeClass(): string {
  const chosen = sessionStorage.getItem(key)
  if (!chosen) sessionStorage.setItem(key, usual)
  others[/^ag-theme-(\w+)/.exec(chosen ?? '')?.[1] ?? '']?.()
  return chosen ?? usual
}
