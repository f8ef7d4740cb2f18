import { data } from '#lib/data/settings.ts'
import { loadSidebarSortable } from '../sidebar/saved-order.ts'
import { type Appearance, withSaved } from './appearance.ts'
import { applyLook } from './apply.ts'
import { toogle } from './night.ts'

interface Arrangement {
  Theme?: Appearance
  MainMenu?: Parameters<typeof loadSidebarSortable>[0]
}

const own = (): Arrangement => data.sets.user?.['kv9.0'] ?? {}

function darkAsWished(): void {
  const wish = data.sets.user?.DarkTheme
  if (wish && wish !== '0' && !document.body.classList.contains('dark')) toogle()
}

const menuAsSaved = () => loadSidebarSortable(own().MainMenu ?? {})

/** The deployment's look overrides the user's when it has more than one key. */
function lookAsSaved(): void {
  const { personals } = data.sets
  const isDressed = Object.keys(personals ?? {}).length > 1
  const saved = isDressed ? (personals as Appearance) : own().Theme
  if (saved) applyLook((look) => withSaved(look, saved))
}

/** If one step fails, the others still run. */
function attempt(...steps: (() => void)[]): void {
  for (const step of steps)
    try {
      step()
    } catch (failure) {
      console.error(failure)
    }
}

/** Applies the cached look early, so that the menu doesn't move under the pointer later. */
export const applyKnownLook = () => attempt(darkAsWished, menuAsSaved)

/** Applies the user's look from the session's settings. */
export const applyOwnLook = () => attempt(darkAsWished, menuAsSaved, lookAsSaved)
