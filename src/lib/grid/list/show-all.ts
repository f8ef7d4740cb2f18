import type { Preference } from '../../preference.ts'
import type { Row } from '../../server/request.ts'
import type { ListButton } from './items.ts'

/** The switch of a list that hides old rows by default. The choice is remembered. */
export const showAllButton = <R extends Row>(
  showsAll: Preference<number>,
  button: Pick<ListButton, 'id' | 'name' | 'place'>,
): ListButton<R> => ({
  ...button,
  icon: 'fas fa-clock-rotate-left',
  look: showsAll.get() ? 'success' : 'white',
  pressed: Boolean(showsAll.get()),
  action(list) {
    if (showsAll.get()) showsAll.remove()
    else showsAll.set(1)
    list.drawTools()
    list.reload()
  },
})
