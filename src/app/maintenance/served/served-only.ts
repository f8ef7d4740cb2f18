import type { ListButton } from '../../../lib/grid/screen.ts'
import { preference } from '../../../lib/preference.ts'

/** A list shows what is served, unless the stored flag asks for everything. */
export function servedOnly(flag: string) {
  const showsAll = preference(flag, 'browser', 0)
  const toggle = (): ListButton => ({
    name: 'Показывать даже не обслуживаемые',
    icon: 'fas fa-clock-rotate-left',
    place: 'last',
    look: showsAll.get() ? 'success' : 'white',
    pressed: Boolean(showsAll.get()),
    action(list) {
      if (showsAll.get()) showsAll.remove()
      else showsAll.set(1)
      list.drawTools()
      list.reload()
    },
  })
  return { data: () => (showsAll.get() ? {} : { onlyActual: 1 }), buttons: () => [toggle()] }
}
