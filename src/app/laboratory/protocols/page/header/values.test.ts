/*
 * Checks which field is reported as the first empty one of a new protocol, and which may be empty
 * without being reported.
 */
import { expect, test } from '@playwright/test'
import { merged, type ProtocolRecord, struct } from '../../record.ts'
import { firstEmptyField } from './values.ts'

/**
 * Fills the keys of `struct` with 0, which counts as a value, so a case's own nulls decide the
 * result.
 */
const complete = merged(struct, Object.fromEntries(Object.keys(struct).map((key) => [key, 0])))

test('the draft check names the first field that is needed and empty', () => {
  const cases: [Partial<ProtocolRecord>, string | undefined][] = [
    [{ prnum: null, pdate: null, sip2: null, trainee_txt: null, expr: null, address_txt: null }, undefined],
    [{ modid: null, modid_txt: null }, undefined],
    [{ gp: null, temp: null }, 'temp'],
    [{ door_txt: null }, 'door'],
    [{ idnum: '', door_txt: '' }, undefined],
  ]
  for (const [fields, name] of cases) expect(firstEmptyField({ ...complete, ...fields })).toBe(name)
})
