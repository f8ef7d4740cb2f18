/*
 * Gathers the services and hangs them on the shared `ZURizi` object, where other code finds them
 * by name. Importing the module is enough, since the assignments run as it loads. Scanning and
 * feedback are thin wrappers that import their modules when called.
 */
import { contracts } from '#lib/data/contracts.ts'
import { scannerOpen } from '#lib/device/counterparty-check.ts'
import { checkAppPermissionFunc } from '#lib/dialog/permission.ts'
import { nullf } from '#lib/registry.ts'
import { extension, toExten } from '#lib/server/push/sync-extension.ts'
import { etp } from '#lib/signing/etp.ts'
import { endLoading, loadingIn } from '#lib/widgets/loading.ts'
import { maps } from '#lib/widgets/map/map.ts'
import { ZURizi } from '#lib/zurizi.ts'
import { blackListNumber } from './black-list.ts'
import { pusher } from './push-messages.ts'
import { search } from './search.ts'
import { sounds } from './sounds.ts'
import { connect, start } from './support.ts'
import { about, checkVersion } from './version/check.ts'
import { updateClient } from './version/update.ts'

/**
 * Turns a function that takes an element into one that takes a selector; if nothing matches, it
 * does nothing.
 */
const withElement = (act: (element: HTMLElement) => unknown) => (selector: string) => {
  const element = document.querySelector<HTMLElement>(selector)
  if (element) act(element)
}

export const scan = async () => (await import('./qr.ts')).scan()
export const feedback = async () => (await import('./feedback.ts')).feedbackForm.open()

/** Adds the services to `ZURizi` when a session starts. */
Object.assign(ZURizi, {
  about,
  updateClient,
  audio: { src: sounds },
  contracts,
  etp,
  extension,
  globalSearch: { search },
  maps,
  pc: { toExten, afterInit: nullf, set: withElement(loadingIn), remove: withElement(endLoading) },
  pusher,
  qr: { scan },
  sber: { scanner: scannerOpen, scannerOpen },
  support: { start, connect, feedback },
})

// `Object.assign` copies one level deep. `funcs` and `funcs.phone` are therefore filled
// separately: given as nested objects above, they would replace the existing ones with all their
// other members.
Object.assign(ZURizi.funcs, { checkVersion, checkAppPermissionFunc })
Object.assign(ZURizi.funcs.phone, { blackList: { add: blackListNumber } })
