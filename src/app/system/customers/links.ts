/**
 * Builds the hash addresses of the counterparties' pages and the breadcrumbs that lead to them.
 */
export const registerPage = '#/system/customers'
export const counterpartyPage = (id: unknown) => `${registerPage}/info/${id}`
export const contractPage = (id: unknown) => `${registerPage}/contract/${id}`

export const cardCrumbs = [
  { a: '#/system', n: 'Компания' },
  { a: registerPage, n: 'Контрагенты' },
]
