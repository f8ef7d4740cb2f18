import { outside } from '#lib/config.ts'

/** A page of a federal registry; undefined where the deployment's settings lack its address. */
export const registryPage = (
  registry: 'accreditationRegistry' | 'metrologyRegistry',
  path: string,
  id: unknown = '',
) => (outside(registry) ? `${outside(registry)}${path}${encodeURIComponent(String(id))}` : undefined)
