/*
 * Checks the request that a public page sends in three situations: with a server, with only the
 * public endpoint, and with neither.
 */
import { expect, test } from '@playwright/test'
import { publicRequest } from './request.ts'

const settings: Record<string, string> = {
  publicAccessCode: 'abcdef',
  publicProofLead: 'one',
  publicProofTrail: 'end',
  publicInfo: 'https://info.example/',
  publicProofBeforeTime: 'twosix',
  publicProofDivisor: '1000',
  publicProofAfterTime: 'abcd',
}

test('the proof is joined from the pieces, with the clock where there is no server', () => {
  // 41600 divided by the divisor 1000 is 41.6, which rounds to the 42 in the second proof. The
  // first proof contains no time.
  const deployment = { setting: (name: string) => settings[name] ?? '', now: 41_600 }
  expect(publicRequest('pr', '007', { ...deployment, hasServer: true })).toEqual({
    path: 'laboratory/getinfo/pr',
    fields: { id: '007', AccessCode: 'abcdef', a: btoa('oneend') },
  })
  expect(publicRequest('si', '007', { ...deployment, hasServer: false })).toEqual({
    path: 'https://info.example/m/a',
    fields: { id: '007', code: '007', AccessCode: 'abcdef', a: btoa('twosix42abcdend') },
  })
  // The missing endpoint ends the function before the divisor is read.
  expect(publicRequest('si', '007', { hasServer: false, setting: () => '', now: 0 })).toBeUndefined()
})
