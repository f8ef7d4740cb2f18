/** The items of the visual check of the electrical equipment, in the order of their numbers, from 1. */
export const visualItems = [
  'Аппараты защиты',
  'Электропроводка',
  'Электрооборудование',
  'Освещение',
  'Заземление (зануление)',
  'Маркировка элементов электрооборудования лифта',
]
