import type { TestDocument } from './document.ts'

/** The items of the visual check of the electrical equipment, in the order of their numbers, from 1. */
export const visualItems = [
  'Аппараты защиты',
  'Электропроводка',
  'Электрооборудование',
  'Освещение',
  'Заземление (зануление)',
  'Маркировка элементов электрооборудования лифта',
]

/** A table without a tick has not been filled in yet. */
export const isVisualCheckBegun = ({ visualelka }: TestDocument) =>
  Object.values(visualelka ?? {}).includes(true)
