/*
 * Makes sample people with phone and insurance numbers, and writes their names in full, in short
 * and in six grammatical cases. A person is put together from lists of stems, to which the gender
 * adds its endings. For the cases, the tables of endings are searched from the top, and the three
 * parts of the name are declined separately before they are joined case by case.
 */
import type { Random } from './random.ts'

/**
 * Masculine forms that become feminine by adding а. A surname that changes otherwise would come
 * out wrong in person and in the case tables.
 */
const surnames = [
  'Иванов',
  'Смирнов',
  'Кузнецов',
  'Попов',
  'Васильев',
  'Петров',
  'Соколов',
  'Михайлов',
  'Новиков',
  'Фёдоров',
  'Морозов',
  'Волков',
  'Алексеев',
  'Лебедев',
  'Семёнов',
  'Егоров',
  'Павлов',
  'Козлов',
  'Степанов',
  'Николаев',
  'Орлов',
  'Андреев',
  'Макаров',
  'Никитин',
  'Захаров',
  'Зайцев',
  'Соловьёв',
  'Борисов',
  'Яковлев',
  'Григорьев',
  'Романов',
  'Воробьёв',
  'Сергеев',
  'Кузьмин',
  'Фролов',
  'Александров',
  'Дмитриев',
  'Королёв',
  'Гусев',
  'Киселёв',
]
const men = [
  'Александр',
  'Сергей',
  'Дмитрий',
  'Андрей',
  'Алексей',
  'Максим',
  'Евгений',
  'Иван',
  'Михаил',
  'Артём',
  'Николай',
  'Владимир',
  'Павел',
  'Роман',
  'Виктор',
  'Олег',
  'Игорь',
  'Юрий',
  'Константин',
  'Илья',
]
const women = [
  'Елена',
  'Ольга',
  'Наталья',
  'Анна',
  'Ирина',
  'Светлана',
  'Татьяна',
  'Мария',
  'Екатерина',
  'Юлия',
  'Марина',
  'Людмила',
  'Галина',
  'Вера',
  'Оксана',
  'Дарья',
  'Надежда',
  'Ксения',
  'Полина',
  'Алла',
]
/**
 * Stems of patronymics: Иванов gives Иванович and Ивановна.
 */
const fathers = [
  'Александров',
  'Сергеев',
  'Дмитриев',
  'Андреев',
  'Алексеев',
  'Иванов',
  'Михайлов',
  'Николаев',
  'Владимиров',
  'Павлов',
  'Викторов',
  'Олегов',
  'Юрьев',
  'Константинов',
  'Петров',
  'Борисов',
]

export interface Person {
  /** Surname, given name and patronymic. */
  fname: string
  name: string
  oname: string
  /** 1 for a man, 2 for a woman. */
  gender: number
}

export function person(random: Random, percentWomen = 40): Person {
  const isWoman = random.chance(percentWomen)
  const [surname, father] = [random.pick(surnames), random.pick(fathers)]
  return isWoman
    ? { fname: `${surname}а`, name: random.pick(women), oname: `${father}на`, gender: 2 }
    : { fname: surname, name: random.pick(men), oname: `${father}ич`, gender: 1 }
}

export const fullName = ({ fname, name, oname }: Omit<Person, 'gender'>) =>
  [fname, name, oname].filter(Boolean).join(' ')

/**
 * The given name comes first. Both parts must have at least one letter.
 */
export const initials = ({ fname, name }: Pick<Person, 'fname' | 'name'>) => `${name[0]}${fname[0]}`

/** Surname and initials. */
export const shortName = ({ fname, name, oname }: Omit<Person, 'gender'>) =>
  `${fname} ${[name, oname].map((part) => part && `${part[0]}.`).join('')}`.trim()

/**
 * Eleven digits in all, without a plus sign.
 */
export const phone = (random: Random) => `79${random.whole(10, 99)}${random.whole(1_000_000, 9_999_999)}`

/** An insurance number with its check digits: `112-233-445 95`. */
export function snils(random: Random): string {
  const digits = String(random.whole(100_000_000, 199_999_999))
  // The first digit weighs 9 and the last 1: 112233445 adds up to 95.
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (9 - index), 0)
  // Remainders of 100 and of 0 are both written as 00.
  return `${digits.replace(/(...)(...)(...)/, '$1-$2-$3')} ${String((sum % 101) % 100).padStart(2, '0')}`
}

type Endings = [nominative: string, ...otherCases: string[]]

// The first line whose nominative ending fits applies.
const womanSurname: Endings[] = [['а', 'ой', 'ой', 'у', 'ой', 'ой']]
/**
 * An empty ending fits every word, so the endings are simply added.
 */
const manSurname: Endings[] = [['', 'а', 'у', 'а', 'ым', 'е']]
/**
 * Longer endings stand before the shorter ones they contain. If га came after а, Ольга would
 * become Ольгы. The last line takes whatever is left.
 */
const givenName: Endings[] = [
  ['ия', 'ии', 'ии', 'ию', 'ией', 'ии'],
  ['лья', 'льи', 'лье', 'лью', 'льей', 'лье'],
  ['я', 'и', 'е', 'ю', 'ей', 'е'],
  ['га', 'ги', 'ге', 'гу', 'гой', 'ге'],
  ['а', 'ы', 'е', 'у', 'ой', 'е'],
  ['ий', 'ия', 'ию', 'ия', 'ием', 'ии'],
  ['й', 'я', 'ю', 'я', 'ем', 'е'],
  ['ь', 'я', 'ю', 'я', 'ем', 'е'],
  ['ел', 'ла', 'лу', 'ла', 'лом', 'ле'],
  ['ч', 'ча', 'чу', 'ча', 'чем', 'че'],
  ['', 'а', 'у', 'а', 'ом', 'е'],
]

function cases(word: string, rules: Endings[]): string[] {
  // An empty part gets a single empty form, which declension then repeats for all six cases.
  const endings = rules.find(([ending]) => word !== '' && word.endsWith(ending)) ?? ['']
  // The end is counted from the length because slice(0, -0) would return an empty stem.
  const stem = word.slice(0, word.length - endings[0].length)
  return endings.map((ending) => stem + ending)
}

/** A sample name in the six cases, as the server keeps it: cases joined by `:!!:`, their parts by `::`. */
export function declension({ fname, name, oname, gender }: Person): string {
  const parts = [
    cases(fname, gender === 2 ? womanSurname : manSurname),
    cases(name, givenName),
    cases(oname, givenName),
  ]
  // One index picks the same case from every part, so the second group for Иванова Анна Петровна
  // is Ивановой::Анны::Петровны.
  return Array.from({ length: 6 }, (_, index) =>
    parts.map((forms) => forms[index] ?? forms[0]).join('::'),
  ).join(':!!:')
}
