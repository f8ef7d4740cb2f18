import type { Random } from './random.ts'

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

export function person(random: Random): Person {
  const isWoman = random.chance(40)
  const [surname, father] = [random.pick(surnames), random.pick(fathers)]
  return isWoman
    ? { fname: `${surname}а`, name: random.pick(women), oname: `${father}на`, gender: 2 }
    : { fname: surname, name: random.pick(men), oname: `${father}ич`, gender: 1 }
}

export const fullName = ({ fname, name, oname }: Omit<Person, 'gender'>) =>
  [fname, name, oname].filter(Boolean).join(' ')

export const initials = ({ fname, name }: Pick<Person, 'fname' | 'name'>) => `${name[0]}${fname[0]}`

/** Surname and initials. */
export const shortName = ({ fname, name, oname }: Omit<Person, 'gender'>) =>
  `${fname} ${[name, oname].map((part) => part && `${part[0]}.`).join('')}`.trim()

export const phone = (random: Random) => `79${random.whole(10, 99)}${random.whole(1_000_000, 9_999_999)}`
