import '#lib/data/settings.ts'

declare module '#lib/data/settings.ts' {
  interface SystemSettings {
    /** The message above the start page, as last known. */
    DASHBOARD_MESSAGE?: string
  }
}
