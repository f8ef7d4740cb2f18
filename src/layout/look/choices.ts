/*
 * Holds the choices that the appearance panel offers, in the order in which it shows them. The
 * labels are free text, but the names are working values: they become body classes, cookies and
 * saved settings, so renaming one orphans what users have already stored.
 */
import type { Scheme } from './appearance.ts'
import type { LayoutOption } from './layout.ts'

export const options: [option: LayoutOption, label: string][] = [
  ['sidebar', 'Меню стоит на месте'],
  ['sidebar-collapsed', 'Узкое меню'],
  ['sidebar-hover', 'Меню прячется у края'],
  ['submenu-hover', 'Подменю открываются при наведении'],
  ['topbar', 'Верхняя панель стоит на месте'],
  ['boxed', 'Страница по центру'],
]

/**
 * The preview depends on the pattern of these names: `sd` or `sl` for the side bar, then `td` or
 * `tl` for the top bar.
 */
export const themes = [
  { name: 'sdtl', label: 'Тёмное меню, светлая панель' },
  { name: 'sdtd', label: 'Тёмные меню и панель' },
  { name: 'sltl', label: 'Светлые меню и панель' },
  { name: 'sltd', label: 'Светлое меню, тёмная панель' },
]

interface SchemeChoice {
  label: string
  /** The previews' colours: the corner, and the tints of the dark and the light parts. */
  main: string
  dark: string
  light: string
  /** The swatch itself. */
  color: string
}

/**
 * The `Record` type makes the compiler demand an entry for every `Scheme`, so a new scheme has to
 * be added here too.
 */
export const schemes: Record<Scheme, SchemeChoice> = {
  default: { label: 'Графит', main: '#202226', dark: '#393E44', light: '#fff', color: '#2B2E33' },
  primary: { label: 'Бирюза', main: '#319DB5', dark: '#164954', light: '#DDE6E9', color: '#319DB5' },
  red: { label: 'Терракота', main: '#C9625F', dark: '#4E3232', light: '#F8F3F1', color: '#C9625F' },
  green: { label: 'Изумруд', main: '#18A689', dark: '#24392E', light: '#F1F8F3', color: '#18A689' },
  orange: { label: 'Охра', main: '#C58627', dark: '#50361F', light: '#F8F4F1', color: '#C58627' },
  purple: { label: 'Лаванда', main: '#6E62B5', dark: '#393F51', light: '#F3F2F7', color: '#6E62B5' },
  blue: { label: 'Небо', main: '#4A89DC', dark: '#1E3948', light: '#F2F4F7', color: '#4A89DC' },
}

/**
 * The first entry also stands for a look that has no ground.
 */
export const grounds = [
  { name: 'plain', label: 'Серый', color: '#E9E9E9' },
  { name: 'white', label: 'Белый', color: '#FFFFFF' },
  { name: 'warm', label: 'Тёплый', color: '#F7F4EF' },
  { name: 'cool', label: 'Холодный', color: '#EBF1F7' },
  { name: 'mint', label: 'Мятный', color: '#EDF5F1' },
  { name: 'stone', label: 'Каменный', color: '#E9ECEE' },
]
