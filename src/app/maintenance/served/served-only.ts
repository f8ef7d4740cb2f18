import { showAllButton } from '#lib/grid/list/show-all.ts'
import { preference } from '#lib/preference.ts'

/** A list shows what is served, unless the stored flag asks for everything. */
export function servedOnly(flag: string) {
  const showsAll = preference(flag, 'browser', 0)
  const toggle = () => showAllButton(showsAll, { name: 'Показывать даже не обслуживаемые', place: 'last' })
  return { data: () => (showsAll.get() ? {} : { onlyActual: 1 }), buttons: () => [toggle()] }
}
