/*
 * Makes sample lifts with a maker, a model of that maker and technical figures.
 */
import type { Random } from './random.ts'

/**
 * A maker needs at least one model here, or its lifts would get none. A new entry is drawn without
 * further changes.
 */
const models: Record<string, string[]> = {
  'Щербинский лифтостроительный завод': ['ПП-0411Щ', 'ПП-1010Щ', 'ЛП-0621БШ'],
  'Карачаровский механический завод': ['ПП-0401К', 'ПБА-0463', 'ЛП-1010К'],
  Могилёвлифтмаш: ['ПП-0611', 'ЛП-0610БМЭ', 'ЛП-1016БМЭ'],
  'Серпуховский лифтостроительный завод': ['ПП-0406С', 'ЛП-0401СШ'],
  'Сибирский лифтостроительный завод': ['СЛЗ-0400', 'СЛЗ-1000'],
}

const liftMakers = Object.keys(models)

export interface Lift {
  maker: string
  model: string
  /** Factory number. */
  number: string
  /** Kilograms. */
  capacity: number
  stops: number
  /** Metres a second. */
  speed: number
  made: number
}

export function lift(random: Random): Lift {
  // Drawn first, because the list of models depends on it.
  const maker = random.pick(liftMakers)
  return {
    maker,
    model: random.pick(models[maker] ?? []),
    number: String(random.whole(10_000, 999_999)),
    capacity: random.pick([320, 400, 630, 1000]),
    stops: random.whole(4, 25),
    speed: random.pick([0.71, 1, 1.6]),
    made: random.whole(1985, 2024),
  }
}
