/*
 * Declares the settings pane of the laboratory: its values, most of the switches built from lists
 * of names, and an upload that keeps the template of the QR list. `settingOf` reads a single
 * setting by name through the same pane.
 */
import {
  defineModule,
  demandRight,
  type Firm,
  type SettingsPane,
  settingsOf,
  takes,
} from '#server/authoring.ts'
import { keepTemplate } from './files.ts'

/**
 * For example, ['year', 'files'] gives { year: false, files: false }, ready to be spread into a
 * larger object.
 */
const switchedOff = (names: string[]) => Object.fromEntries(names.map((name) => [name, false]))

/**
 * Each name here becomes a setting with a prefix: `tdate` gives `prot_nt_tdate`, which is false.
 * Adding a name adds a switch.
 */
const headerFields =
  'tdate sip hum temp ltp scid prorab owner uowner idnum gp speed stops ystart factory'.split(' ')

const identity = {
  Lab_INN: '7701234560',
  Lab_RNFSA: 'RA.RU.21ЛЭ01',
  Lab_RDFSA: '2019-04-15',
  Lab_FSAID: '31907',
  Lab_FullName: 'Испытательная лаборатория общества с ограниченной ответственностью «Лифт-Эксперт»',
  Lab_ShortName: 'ИЛ ООО «Лифт-Эксперт»',
  Lab_Address: 'г. Москва, ул. Приборная, д. 12, офис 4',
  Lab_Description: 'Испытания и измерения при оценке соответствия лифтов',
  Org_FullName: 'Общество с ограниченной ответственностью «Лифт-Эксперт»',
  Org_ShortName: 'ООО «Лифт-Эксперт»',
  Lab_Head_Post: 'Руководитель лаборатории',
  Lab_Head_Surname: 'Воронцов',
  Lab_Head_Name: 'Игорь',
  Lab_Head_Patronymic: 'Семёнович',
  Lab_Phone: '+7 495 123-45-67',
  Lab_Web: 'lift-expert.example',
  Lab_Email: 'lab@lift-expert.example',
}

const laboratory: SettingsPane = {
  shared: 'laboratory',
  upload: takes(['ListQR'], (call) => {
    // The right is demanded before the file is kept, so a refused caller leaves nothing in the
    // store.
    demandRight(call, 'edit')
    // `keepTemplate` runs first and throws when no file came, in which case the note still names
    // the earlier template.
    call.firm.writeNote('template of the QR list', keepTemplate(call))
    return { ok: true }
  }),
  values: {
    ...identity,
    smtp_conf: 2,
    InvN_SI: 'СИ-',
    mes_many_user: false,
    openSI: {
      for: 10,
      name: true,
      mod: true,
      znum: true,
      pover: true,
      ...switchedOff(['year', 'zfact', 'dprim', 'dent', 'files']),
    },
    prot_etp: true,
    ...switchedOff(['prot_ctrl_gps', 'prot_null_dayoff', 'prot_without_tab2']),
    ...switchedOff(headerFields.map((field) => `prot_nt_${field}`)),
    canCopyPerr: true,
    canCopyChst: true,
    canCopyFull: true,
    canCopyObsr: true,
    lab_demo: switchedOff([
      'auto_controltab',
      'auto_electro',
      'auto_techrec',
      'auto_testLift',
      'auto_visualelka',
      'auto_metal',
    ]),
  },
}

export const settingOf = (firm: Firm, setting: string) => settingsOf(firm, 'laboratory', laboratory)[setting]

export default defineModule({ settings: { laboratory } })
