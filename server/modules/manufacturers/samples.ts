/*
 * Builds the sample manufacturers from a short table of plants. A row supplies the name, spellings
 * and address; the legal names are put together around the name, and the registration numbers are
 * derived from the tax office.
 */
import { registration } from '#server/samples/companies.ts'
import { Random } from '#server/samples/random.ts'

/**
 * A row without a tax office, such as the Belarusian plant, ends up with empty `inn` and `ogrn`.
 */
const plants: [name: string, variants: string, address: string, taxOffice?: string][] = [
  ['Щербинский лифтостроительный завод', 'ЩЛЗ, Щербинка', 'Россия, 108851, г. Москва, г. Щербинка', '7751'],
  ['Карачаровский механический завод', 'КМЗ, Карачарово', 'Россия, 109052, г. Москва', '7721'],
  ['Могилёвлифтмаш', 'МЛЗ, МЛМ, Могилев', 'Беларусь, 212030, г. Могилёв'],
  ['Серпуховский лифтостроительный завод', 'СЛЗ, Серпухов', 'Россия, 142200, г. Серпухов', '5043'],
  ['Сибирский лифтостроительный завод', 'Сиблифт', 'Россия, 644000, г. Омск', '5507'],
  ['Уральский завод подъёмных машин', 'УЗПМ', 'Россия, 620000, г. Екатеринбург', '6658'],
  ['Невский лифтовый завод', 'НЛЗ', 'Россия, 190000, г. Санкт-Петербург', '7811'],
  ['Волжские подъёмные системы', 'ВПС', 'Россия, 443000, г. Самара', '6316'],
]

export const sampleManufacturers = plants.map(([name, altname, address, office], index) => {
  // The position feeds both the id and `Random`, so a plant inserted in the middle changes both
  // for those after it.
  const { inn = '', ogrn = '' } = office ? registration(new Random(index + 1), office) : {}
  return {
    id: index + 1,
    intname: name,
    sname: `АО «${name}»`,
    fname: `Акционерное общество «${name}»`,
    altname,
    address,
    faddress: address,
    inn,
    ogrn,
  }
})
