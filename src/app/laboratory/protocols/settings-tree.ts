import type { Flag } from '#lib/data/settings.ts'
import type { LiftType } from './document/assessment/presets.ts'

declare module '#lib/data/settings.ts' {
  interface Settings {
    lists?: { Tipy_liftov?: { items?: LiftType[] | Record<string, LiftType> } }
  }
  interface UserSettings {
    /** Turns the automatic saving of protocols off. */
    autosaveProt?: Flag
  }
}
