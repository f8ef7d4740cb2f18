/*
 * Checks the text of single tiles for indicators from empty to full. A tile is found by the id of
 * its value, or by its own id where it has none, like the weather. A 0 must show as a real count
 * or temperature, and a missing "today" must keep its placeholder before the month.
 */
import { expect, test } from '@playwright/test'
import { type StartIndicators, tilesOf } from './tiles.ts'

test('the tiles show what the indicators hold, and say so where they hold nothing', () => {
  const cases: [StartIndicators, string, string][] = [
    [{}, 'indicators_today', '- / -'],
    [{ today: 5, month: 112 }, 'indicators_today', '5 / 112'],
    [{ today: 5 }, 'indicators_today', '5'],
    [{ month: 112 }, 'indicators_today', '- / - / 112'],
    [{ today: 5, month: null, weather: null }, 'indicators_today', '5'],
    [{ weather: { temp: null } }, 'indicators_weather', '-'],
    [{ for_sign: 0 }, 'indicators_forSign', '0'],
    [{ for_sign: 3 }, 'indicators_forSign', '3'],
    [{ weather: { temp: 21, hum: 40, wmain: 'clear' } }, 'indicators_weather', '21°C, 40%'],
    [{ weather: { hum: 40 } }, 'indicators_weather', '-'],
    [{ weather: { temp: 0, hum: 90, wmain: 'пыль' } }, 'indicators_weather', '0°C, 90%'],
  ]
  for (const [indicators, id, value] of cases)
    expect(
      tilesOf(indicators).find(({ ids }) => (ids.value ?? ids.tile) === id)?.value,
      JSON.stringify(indicators),
    ).toBe(value)
})
