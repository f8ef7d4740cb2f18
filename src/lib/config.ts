/** The deployment's configuration: the record of `config.js` at the web root, read before everything else. */
export interface Configuration {
  /** Base address of the server, ending in "/". */
  server?: string
  debug?: boolean
  platform?: string
  title?: string
  demo?: boolean
  /** The client's version, which names its folder. */
  ver?: string
  /** A settings tree to start with. */
  sets?: Record<string, unknown>
  /** True while the page holds edits that are not saved. */
  ConfBack?: boolean
  /** Completes a short account name to a server's host name. */
  baseDomain?: string
  /** Outside addresses and identifiers, by name. */
  outside?: Record<string, string>
}

declare global {
  interface Window {
    GConf?: Configuration
    cordova?: { platformId: string }
  }
}

export const GConf: Configuration = globalThis.window?.GConf ?? {}

GConf.platform = globalThis.window?.cordova?.platformId ?? GConf.platform ?? 'web'
GConf.ver ??= typeof __VERSION__ === 'undefined' ? '' : __VERSION__

/** The address of a named picture or sound of the client. */
export const assetAddress = (path: string) => `/${GConf.ver}/assets/${path}`

/** An outside address or identifier of the deployment; empty when it has none. */
export const outside = (name: string) => GConf.outside?.[name] ?? ''

/** Whether the configured server is among those that a setting lists, separated by spaces. */
export const isServerIn = (setting: string): boolean =>
  outside(setting)
    .split(' ')
    .some((server) => server !== '' && server === GConf.server)
