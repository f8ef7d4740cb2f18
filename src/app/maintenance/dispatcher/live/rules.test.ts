/*
 * Checks the rules behind the desk's alarm: the wording of a stuck time, the rows left after a
 * message, and the sounds it calls for.
 */
import { expect, test } from '@playwright/test'
import { alarmRows, type Counters, noCounters, type Sound, soundsOf, stuckTime } from './rules.ts'

/**
 * Ids may be numbers or strings, since the rules compare them as text.
 */
const stuck = (id: number | string, time = 5) => ({ id, num: 1, time, address: '' })

test('the stuck time reads in hours and minutes', () => {
  expect([0, 59, 60, 61, 75].map(stuckTime)).toEqual(['', '59 мин.', '1 ч. ', '1 ч. 1 мин.', '1 ч. 15 мин.'])
})

test('alarm rows keep their places, take the new time, and leave when they are not listed', () => {
  // Row 2 isn't in the message and leaves; 1 and 3 keep their order although the message reverses
  // it.
  const rows = alarmRows([stuck(1), stuck(2), stuck(3)], [stuck(4), stuck('3', 6), stuck(1, 7)])
  expect(rows).toEqual([stuck(1, 7), stuck('3', 6), stuck(4)])
})

test('the siren is for long waits and new alarm rows', () => {
  // Row 1 is already shown in each case, so '1' is silent while 2 and 3 call the siren. The limits
  // themselves, 7 and 20, still only notify.
  const cases: [Partial<Counters>, Sound[]][] = [
    [{ actual: 5, fromApiTime: 99 }, []],
    [{ fromApi: 3, fromApiTime: 7 }, ['notification']],
    [{ fromApi: 3, fromApiTime: 8 }, ['warning']],
    [{ fromStaff: 1, fromStaffTime: 20 }, ['notification']],
    [{ fromApi: 1, fromStaff: 1, fromStaffTime: 21 }, ['notification', 'warning']],
    [{ danger: [stuck('1', 75)] }, []],
    [{ danger: [stuck(1), stuck(2), stuck(3)] }, ['warning']],
  ]
  for (const [message, sounds] of cases)
    expect(soundsOf({ ...noCounters, ...message }, [stuck(1)])).toEqual(sounds)
})
