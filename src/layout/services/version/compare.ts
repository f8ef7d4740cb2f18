/** The server's version compared with the client's; `other` is incompatible. */
export type Difference = 'same' | 'other' | 'serverNewer' | 'clientNewer'

/** Folders of the web root that hold a client are named like this. */
export const isVersion = (text: unknown): text is string =>
  typeof text === 'string' && /^\d+\.\d+\.\d+$/.test(text)

const parts = (version: string) => version.split('.').map(Number)

/** Nothing for a version without a third part. */
export function differenceOf(server: string, client: string): Difference | undefined {
  const [major, minor, patch] = parts(server)
  const [ownMajor, ownMinor, ownPatch] = parts(client)
  if (patch === undefined || ownPatch === undefined) return undefined
  if (major !== ownMajor || minor !== ownMinor) return 'other'
  if (patch === ownPatch) return 'same'
  return patch > ownPatch ? 'serverNewer' : 'clientNewer'
}
