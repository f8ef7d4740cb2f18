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
  /** A deployment's own page sets it while it has unsaved edits. */
  ConfBack?: boolean
  /** Completes a short account name to a server's host name. */
  baseDomain?: string
  outside?: Partial<Record<OutsideName, string>>
}

/** Outside addresses and identifiers of the deployment; `public/config.js` says what each is for. */
export const outsideNames = [
  'signaturePlugin',
  'signaturePluginPage',
  'vipnetPage',
  'cryptoProPage',
  'timeStampServer',
  'secondTimeStampServer',
  'tiles2gis',
  'tilesGoogle',
  'tilesOpenStreetMap',
  'loader2gis',
  'pushKey',
  'pushLibrary',
  'syncExtension',
  'registryProgram',
  'registryRelay',
  'extensionStore',
  'accreditationRegistry',
  'metrologyRegistry',
  'labInfo',
  'labInfoKey',
  'supportAgent',
  'supportAgentDigest',
  'supportChannel',
  'remoteDesktop',
  'documentViewer',
  'stunServer',
  'telegramRobot',
  'chatServer',
  'testingServers',
  'backOfficeServers',
  'helpCentreServers',
  'exchangeOperator',
  'publicAccessCode',
  'publicProofLead',
  'publicProofTrail',
  'publicInfo',
  'publicProofBeforeTime',
  'publicProofDivisor',
  'publicProofAfterTime',
  'downloadPage',
  'desktopInstaller',
  'counterpartyCheck',
  'suggestions',
] as const

export type OutsideName = (typeof outsideNames)[number]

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
export const outside = (name: OutsideName) => GConf.outside?.[name] ?? ''

/** Whether the configured server is among those that a setting lists, separated by spaces. */
export const isServerIn = (setting: OutsideName): boolean =>
  outside(setting)
    .split(' ')
    .some((server) => server !== '' && server === GConf.server)
