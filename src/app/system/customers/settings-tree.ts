/** The counterparties' branch of the settings tree: `data.sets.customers`. */
export interface CustomersSettings {
  /** The operator of the electronic document exchange is connected. */
  sbis?: boolean
  autoImportBankReport?: boolean
  /** A new contract starts with `notctrl` ticked. */
  cust_cont_d_notcontr?: boolean
}

declare module '#lib/data/settings.ts' {
  interface Settings {
    customers?: CustomersSettings
  }
}
