/**
 * Decides which boxes are offered when data is copied from another protocol, and which of them
 * start ticked. `boxesOf` filters the two lists by the kind of copying and keeps their order. A
 * box's name is the key of what it stands for, so it must match the record or document, while the
 * label is free to differ from kind to kind.
 */
export type CopyingKind = 'periodic' | 'full' | 'examination'

/** A name without a point is a field of the record, `d.main.…` a main parameter, any other `d.…` a table. */
type Box = [name: string, label: string, ...only: CopyingKind[]]

/**
 * A name may stand twice with different labels, like `ystart`, as long as the kinds of its entries
 * don't overlap; otherwise one kind would get two boxes of the same name.
 */
const characteristics: Box[] = [
  ['ltp', 'Тип лифта'],
  ['maindrive', 'Главный привод'],
  ['door', 'Привод дверей'],
  ['gp', 'Г/П'],
  ['speed', 'Скорость'],
  ['stops', 'Остановок'],
  ['ystart', 'Год установки', 'periodic'],
  ['ystart', 'Год изготовления', 'full', 'examination'],
  ['factory', 'Изготовитель'],
  ['modid', 'Модель', 'full'],
  ['mr', 'Машинное помещение', 'periodic', 'full'],
  ['grounding', 'Система заземления'],
  ['freq', 'Частотник'],
  ['ex_date', 'Срок эксплуатации', 'periodic'],
  ['d.main.sedentary', 'Перевозка инвалидов', 'full', 'examination'],
  ['d.main.fire', 'Перевозка пожарных', 'full', 'examination'],
  ['d.main.startDate', 'Дата ввода в эксплуатацию', 'examination'],
  ['d.main.control', 'Управление', 'examination'],
  ['d.main.shaft', 'Тип шахты', 'examination'],
  ['d.main.heightf', 'Высота подъёма (м)', 'examination'],
  ['d.main.mr', 'МП', 'examination'],
  ['scid', 'Спец.организация'],
  ['prorab', 'Представитель'],
  ['owner', 'Владелец'],
  ['uowner', 'Представитель'],
]

const tables: Box[] = [
  ['d.tab2', 'Требования к лифту', 'periodic'],
  ['d.techdoc', 'Тех.документация', 'full'],
  ['d.devcheck', 'Устройства безопасности', 'full'],
  ['d.requirements', 'Требования к лифту', 'full', 'examination'],
  ['d.metal', 'Металлоконструкция', 'examination'],
  ['d.safety', 'Функционирование УБ', 'full', 'examination'],
  ['d.elv', 'Испытание лифта', 'full'],
  ['d.elv', 'Результаты испытаний', 'examination'],
  ['d.visualelka', 'Визуальный контроль'],
  ['d.caeit', 'Замер изоляции'],
  ['d.grounding', 'Заземление'],
  ['d.overcurrent', 'Фаза-нуль'],
  ['d.sedentary', 'Перевозка инвалидов', 'full', 'examination'],
  ['d.fire', 'Перевозка пожарных', 'full', 'examination'],
  ['d.act', 'Акт'],
]

/**
 * Tables with measurements, which start unticked except in periodic copying.
 */
const electrical = ['d.caeit', 'd.grounding', 'd.overcurrent']

/**
 * For `examination`, `ystart` comes once, as «Год изготовления», and `d.caeit` comes unticked; for
 * `periodic` that box is ticked.
 */
export function boxesOf(kind: CopyingKind) {
  // `only` collects what follows the label; when it is empty, the box belongs to every kind.
  const own = (boxes: Box[]) =>
    boxes
      .filter(([, , ...only]) => !only.length || only.includes(kind))
      .map(([name, label]) => ({ name, label, ticked: kind === 'periodic' || !electrical.includes(name) }))
  return { characteristics: own(characteristics), tables: own(tables) }
}
