export const sampleToken = 'standin'

export const sampleOrganisation = { id: 1, name: 'ИЛ «Лифт-Эксперт»', documentNumber: 'RA.RU.21ЛЭ01' }

/** The connection key of the sample laboratory. */
export const sampleKey = Buffer.from(
  JSON.stringify({ lk: { id: 1, orgs: [sampleOrganisation] }, key: sampleToken }),
).toString('base64')
