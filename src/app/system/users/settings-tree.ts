export {}

declare module '#lib/data/settings.ts' {
  interface SystemSettings {
    /** The firm's corporate mail. */
    ya_content?: { domain?: string }
  }
}
