import { codeTable } from '#lib/data/codes.ts'
import type { PersonalName } from '#lib/text/names.ts'

export const users = 'system/users'

export const noTimeLimit = '2099-12-31'

/** An employee's card. */
export type Employee = {
  id: number
  /** Surname, given name and patronymic. */
  fname: string
  name: string
  oname?: string
  /** Position. */
  funct?: string
  department_txt?: string
  chief?: number
  /** File name of the photo. */
  ava?: string
  phone?: string
  email?: string
  whatsapp?: string
  /** Telegram user id and user name. */
  telegaid?: string
  telegaurl?: string
  /** Time and network address of the last visit. */
  lastmeet?: string
  lastip?: string
  status?: number
  /** Set while a signing certificate is bound, and its serial number. */
  certid?: unknown
  certs?: string
  /** Its keys are the ticked personal settings. */
  crm_settings?: Record<string, unknown>
}

export const Employment = { working: 0, dismissed: 9 } as const

const states = (leave: number) =>
  codeTable({
    [Employment.working]: { label: 'Работает', icon: 'fas fa-briefcase', color: 'text-success' },
    [Employment.dismissed]: { label: 'Уволен', icon: 'fas fa-xmark', color: 'text-danger' },
    [leave]: { label: 'В отпуске', icon: 'fas fa-martini-glass-citrus', color: 'text-warning' },
  })

/** The server has one code for leave in the list and another on the card. */
export const listStates = states(20)
export const cardStates = states(1)

export const fullName = ({ fname, name, oname }: PersonalName) =>
  [fname, name, oname].filter(Boolean).join(' ')

export const staffCrumb = { a: '#/system/users', n: 'Сотрудники' }
export const profilePage = (id: unknown) => `#/system/users/id/${id}`
export const editorPage = (id: unknown) => `#/system/users/edit/${id}`
export const rightsPage = (holder: 'u' | 'd', id: unknown) => `#/system/users/access/${holder}/${id}`
