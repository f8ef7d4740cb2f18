import type { Flag } from '../../lib/data/settings.ts'

/** The laboratory's branch of the settings tree: `data.sets.laboratory`. */
export interface LaboratorySettings {
  /** Prefix of the instruments' inventory numbers. */
  InvN_SI?: string
  lab_demo?: Partial<Record<'auto_controltab' | 'auto_visualelka', Flag>>
  /** Id of the mail server. */
  smtp_conf?: number | string
  prot_ctrl_gps?: Flag
  prot_etp?: Flag
  prot_null_dayoff?: Flag
  prot_without_tab2?: Flag
  /** Whether data may be copied from another protocol, by kind: partial, full, examination, periodic. */
  canCopyChst?: Flag
  canCopyFull?: Flag
  canCopyObsr?: Flag
  canCopyPerr?: Flag
}

declare module '../../lib/data/settings.ts' {
  interface Settings {
    laboratory?: LaboratorySettings
  }
}
