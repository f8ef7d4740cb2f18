import { outside } from '#lib/config.ts'

/** A page of a federal registry; nothing where the deployment names no address for it. */
export const registryPage = (
  registry: 'accreditationRegistry' | 'metrologyRegistry',
  path: string,
  id: unknown = '',
) => (outside(registry) ? `${outside(registry)}${path}${encodeURIComponent(String(id))}` : undefined)
