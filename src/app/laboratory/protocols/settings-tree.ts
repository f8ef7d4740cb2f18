import type { Flag } from '../../../lib/data/settings.ts'

declare module '../../../lib/data/settings.ts' {
  interface UserSettings {
    /** Turns the automatic saving of protocols off. */
    autosaveProt?: Flag
  }
}
