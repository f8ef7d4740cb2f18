export {}

declare module '#lib/data/settings.ts' {
  interface SystemSettings {
    /** The firm's own city. */
    SystemCity?: string
  }
}
