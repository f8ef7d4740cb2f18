import { sampleDay } from '#server/samples/days.ts'
import { initials, person, phone, snils } from '#server/samples/people.ts'
import { Random } from '#server/samples/random.ts'
import { numbered, once, times } from '#server/samples/records.ts'

const Department = {
  management: 1,
  laboratory: 2,
  dispatch: 3,
  contracts: 4,
  accounts: 5,
  intercom: 6,
  maintenance: 7,
} as const

export const sampleDepartments = [
  { name: 'Руководство' },
  { name: 'Испытательная лаборатория', idp: Department.management, comment: 'Аккредитована с 2014 года' },
  { name: 'Диспетчерская служба', idp: Department.management, comment: 'Работает круглосуточно' },
  { name: 'Договорной отдел', idp: Department.management },
  { name: 'Бухгалтерия', idp: Department.management },
  { name: 'Служба домофонов', idp: Department.dispatch },
  { name: 'Линейная служба', idp: Department.dispatch },
]

/** In the order of the ids; `women` is their share in per cent. */
const positions = {
  director: { funct: 'Генеральный директор', department: Department.management, count: 1, women: 50 },
  sampleEngineer: { funct: 'Инженер лаборатории', department: Department.laboratory, count: 1, women: 0 },
  laboratoryHead: {
    funct: 'Руководитель лаборатории',
    department: Department.laboratory,
    count: 1,
    women: 0,
  },
  dispatchHead: { funct: 'Старший диспетчер', department: Department.dispatch, count: 1, women: 100 },
  chiefAccountant: { funct: 'Главный бухгалтер', department: Department.accounts, count: 1, women: 100 },
  contractsHead: { funct: 'Начальник отдела', department: Department.contracts, count: 1, women: 50 },
  intercomHead: { funct: 'Начальник службы', department: Department.intercom, count: 1, women: 0 },
  siteChief: { funct: 'Начальник участка', department: Department.maintenance, count: 1, women: 0 },
  engineer: { funct: 'Инженер', department: Department.laboratory, count: 10, women: 20 },
  expert: { funct: 'Эксперт', department: Department.laboratory, count: 2, women: 20 },
  trainee: { funct: 'Стажёр', department: Department.laboratory, count: 2, women: 40 },
  dispatcher: { funct: 'Диспетчер', department: Department.dispatch, count: 8, women: 90 },
  foreman: { funct: 'Прораб', department: Department.maintenance, count: 4, women: 0 },
  mechanic: { funct: 'Электромеханик', department: Department.maintenance, count: 16, women: 0 },
  intercomFitter: { funct: 'Мастер домофонов', department: Department.intercom, count: 4, women: 0 },
  manager: { funct: 'Менеджер договоров', department: Department.contracts, count: 4, women: 70 },
  accountant: { funct: 'Бухгалтер', department: Department.accounts, count: 2, women: 90 },
}

const directorId = 1
export const sampleEngineerId = 2

const dismissed = [18, 30, 49, 50]
export const onLeave = [17, 29, 48]

/** The two with whom a newcomer signs in. */
const known = [
  { login: 'admin', fname: 'Орлова', name: 'Марина', oname: 'Викторовна', gender: 2, mailbox: 'orlova' },
  { login: 'engineer', fname: 'Соколов', name: 'Илья', oname: 'Андреевич', gender: 1, mailbox: 'sokolov' },
]

const posts = numbered(Object.values(positions).flatMap((position) => times(position.count, () => position)))

const departmentHeads = [1, 3, 4, 6, 5, 7, 8]

function chiefOf(id: number, department: number): number {
  if (id === directorId) return 0
  return departmentHeads.includes(id) ? directorId : departmentHeads[department - 1]!
}

export const sampleStaff = once(() =>
  posts.map(({ id, funct, department, women }) => {
    const random = new Random(id + 8)
    const { mailbox, ...who } = known[id - 1] ?? {
      ...person(random, women),
      login: `user${id}`,
      mailbox: `user${id}`,
    }
    const mobile = id <= known.length ? `7916123450${id}` : phone(random)
    return {
      ...who,
      id,
      pwd: who.login,
      adm: id === directorId ? 1 : 0,
      funct,
      department,
      chief: chiefOf(id, department),
      status: dismissed.includes(id) ? 9 : onLeave.includes(id) ? 20 : 0,
      phone: mobile,
      whatsapp: random.chance(60) ? mobile : '',
      telegaid: id > known.length && id % 3 > 0 ? String(500_000_000 + id) : '',
      telegaurl: id > known.length && id % 3 > 0 ? `lift_expert_${mailbox}` : '',
      internum: String(99 + id),
      email: `${mailbox}@lift-expert.example`,
      ava: `${initials(who)}.svg`,
      snils: snils(random),
      passport_k: '770-001',
      passport_v: 'ГУ МВД России по г. Москве',
      birthday: random.day(1962, 2000),
      datreg: sampleDay(-random.whole(800, 4000)),
      lastmeet:
        random.chance(25) && !dismissed.includes(id) ? random.whole(5, 290) : random.whole(600, 90_000),
      lastip: `192.0.2.${id + 10}`,
    }
  }),
)

/** The ids of those who hold a position and are at work. */
export const staffAs = (position: keyof typeof positions): number[] =>
  sampleStaff()
    .filter(({ funct, status }) => funct === positions[position].funct && status === 0)
    .map(({ id }) => id)
