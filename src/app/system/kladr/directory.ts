/*
 * Lists the address directory in a grid and connects it to the dialogs that add and edit entries.
 * Each dialog is opened with the same `onSaved`, which reloads the grid, and rows link to the card
 * of their entry. The finer levels of the address are present as hidden columns beside the full
 * text.
 */
import * as column from '#lib/grid/columns.ts'
import { gridScreen, type List } from '#lib/grid/screen.ts'
import { type Address, directoryPage, directoryPath } from './address.ts'
import { add, bigAdd, uni } from './dialogs.ts'

/**
 * Refers to `directory` before it is declared, which works because the body runs only after a
 * save, when the constant has been set.
 */
const onSaved = () => directory.reload()

const hidden = (field: string, heading: string) => column.text(field, heading, { hidden: true })

/**
 * The written type spares the compiler a circle: `onSaved` is inferred from `directory`, whose
 * initialiser uses `onSaved`.
 */
const directory: List<Address> = gridScreen<Address>({
  id: 'TTabKLADR',
  path: `${directoryPath}/list`,
  sort: { id: 'desc' },
  columns: [
    column.id({ width: 35 }),
    column.text('postal_code', 'Индекс', { width: 80 }),
    column.flag('uni_address_h', 'По ФИАС', {
      width: 90,
      off: { label: 'Стандартный', icon: 'fas fa-check', color: 'text-success' },
      on: { label: 'Уникальный', icon: 'fas fa-xmark', color: 'text-danger' },
    }),
    hidden('country', 'Страна'),
    hidden('country_iso_code', 'Код страны'),
    column.text('full', 'Полный адрес', { width: 350, grows: true }),
    hidden('federal_district', 'Округ'),
    hidden('region_with_type', 'Регион'),
    hidden('area_with_type', 'Район'),
    hidden('city_with_type', 'Город'),
    hidden('city_district_with_type', 'Район города'),
    hidden('settlement_with_type', 'Поселение'),
    hidden('house', 'Дом'),
    hidden('block', 'Блок'),
    column.text('okato', 'ОКАТО'),
    column.text('oktmo', 'ОКТМО'),
  ],
  link: `${directoryPage}/`,
  add: {
    hint: 'Добавить адрес',
    icon: 'fas fa-location-dot',
    access: `${directoryPath}/add`,
    open: () => add(0, { onSaved }),
  },
  buttons: [
    {
      name: 'Добавить не зарегистрированный в ФИАС адрес',
      icon: 'fas fa-house-crack',
      access: `${directoryPath}/add`,
      action: () => bigAdd(0, { onSaved }),
    },
  ],
  // May be called without an address, and then offers no items.
  menu: (address) =>
    address
      ? [
          {
            name: 'Откорректировать',
            icon: 'fas fa-pen',
            access: `${directoryPath}/edit`,
            // The id makes this an edit of the existing entry, and the preset shows its present
            // address in the input.
            action: () => add(address.id, { presets: { fulladdress: address.full }, onSaved }),
          },
          {
            name: 'Уникальный адрес',
            icon: 'fas fa-pen',
            access: `${directoryPath}/edit`,
            // Passes the whole row, because `uni` needs `uni_address` besides the id and does
            // nothing if the row lacks it.
            action: () => uni(address, { onSaved }),
          },
        ]
      : [],
})

export default directory
