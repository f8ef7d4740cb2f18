import type { OutsideName } from '#lib/config.ts'

export type Subject = 'pr' | 'si'

interface Deployment {
  hasServer: boolean
  setting(name: OutsideName): string
  /** Milliseconds since 1970. */
  now: number
}

const endpointPaths = { pr: 'p/a', si: 'm/a' }

/** What a public page asks: its own server, or without one the deployment's public endpoint. Nothing without either. */
export function publicRequest(subject: Subject, id: string, { hasServer, setting, now }: Deployment) {
  const fields = (proof: string) => ({
    id,
    AccessCode: setting('publicAccessCode'),
    a: btoa(proof + setting('publicProofTrail')),
  })
  if (hasServer) return { path: `laboratory/getinfo/${subject}`, fields: fields(setting('publicProofLead')) }
  if (!setting('publicInfo')) return undefined
  const time = Math.round(now / Number(setting('publicProofDivisor')))
  return {
    path: setting('publicInfo') + endpointPaths[subject],
    fields: {
      ...fields(setting('publicProofBeforeTime') + time + setting('publicProofAfterTime')),
      code: id,
    },
  }
}
