import { initials, person, phone } from '../../samples/people.ts'
import { Random } from '../../samples/random.ts'

const positions = [
  '',
  'Директор',
  'Инженер',
  'Диспетчер',
  'Менеджер договоров',
  'Бухгалтер',
  'Мастер домофонов',
]

export const staff = sampleStaff()

function sampleStaff() {
  const known = [
    {
      login: 'admin',
      pwd: 'admin',
      fname: 'Орлова',
      name: 'Марина',
      oname: 'Викторовна',
      gender: 2,
      adm: 1,
      department: 1,
      funct: 'Генеральный директор',
      phone: '79161234501',
      email: 'orlova@lift-expert.example',
      status: 0,
    },
    {
      login: 'engineer',
      pwd: 'engineer',
      fname: 'Соколов',
      name: 'Илья',
      oname: 'Андреевич',
      gender: 1,
      adm: 0,
      department: 2,
      funct: 'Инженер лаборатории',
      phone: '79161234502',
      email: 'sokolov@lift-expert.example',
      status: 0,
    },
  ]
  const others = Array.from({ length: 58 }, (_, index) => {
    const random = new Random(index + 11)
    const department = random.whole(2, positions.length - 1)
    const login = `user${index + 3}`
    return {
      ...person(random),
      login,
      pwd: login,
      adm: 0,
      department,
      funct: positions[department]!,
      phone: phone(random),
      email: `${login}@lift-expert.example`,
      status: random.chance(8) ? 9 : 0,
    }
  })
  return [...known, ...others].map((user, index) => ({
    ...user,
    ava: `${initials(user)}.svg`,
    chief: index === 0 ? 0 : 1,
    internum: String(100 + index),
    datreg: new Random(index + 500).day(2012, 2025),
    lastmeet: new Random(index + 900).whole(5, 90_000),
  }))
}
