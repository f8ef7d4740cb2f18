import { outside } from '../config.ts'

/** The outside service that lets a support specialist follow this page's console. */
const agent = () => document.querySelector('script[data-consolejs-channel]')

export const isWatched = () => agent() !== null

/** Loads the service's agent from its configured address, if its content is the expected one. */
export function loadAgent(channel: string): Promise<boolean> {
  const address = outside('supportAgent')
  const integrity = outside('supportAgentDigest')
  if (!address || !integrity) return Promise.resolve(false)
  const script = document.createElement('script')
  script.dataset.consolejsChannel = channel
  Object.assign(script, { integrity, crossOrigin: 'anonymous', src: address })
  return new Promise((resolve) => {
    script.onload = () => resolve(true)
    script.onerror = () => {
      script.remove()
      resolve(false)
    }
    document.head.append(script)
  })
}
