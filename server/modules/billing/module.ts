/*
 * Assembles the billing module from its entities, its handlers by path and a default
 * configuration. Acts and invoices get the same delete and download behaviour from
 * documentHandlers, which is called once for each of them; the remaining paths go to handlers
 * defined in the neighbouring files.
 */
import { defineModule, isTicked, pdf, storedFile, takes, textOf, word } from '#server/authoring.ts'
import { acts, invoices } from './documents.ts'
import { changeParticipant, operator } from './exchange.ts'
import { addAct, addInvoice, idsIn, remakeActs } from './issuing.ts'
import { printed } from './printing.ts'
import { importBank } from './statements.ts'
import { sync, syncParameters } from './sync.ts'

const documentHandlers = (path: string, plural: string) => ({
  [`${path}/delete`]: takes(['list'], ({ fields, firm }) => {
    for (const id of idsIn(fields.list)) firm.table(path).remove(id)
    return { ok: true }
  }),
  // The same path first makes the document of a list and then returns it by its token.
  [`${path}/download`]: takes(['list', 'pdf', 'sign', 'file'], ({ fields, firm }) => {
    if (fields.file) return storedFile(firm, textOf(fields.file))
    const ids = idsIn(fields.list)
    const isSigned = isTicked(fields.sign)
    // A signed document is made as PDF even when pdf is not ticked.
    const isPdf = isSigned || isTicked(fields.pdf)
    const text = [...printed(firm, path, ids), ...(isSigned ? ['Подписано руководителем'] : [])]
    // One document lends its caption to the file name; any other number of them uses the plural,
    // such as 'Акты.docx'.
    const fileName = `${ids.length === 1 ? firm.captionOf(path, ids[0]!) : plural}.${isPdf ? 'pdf' : 'docx'}`
    // The kept file is known to the client by this token, which it sends back as file to fetch the
    // content.
    return { file: firm.files.keep(fileName, isPdf ? pdf(text) : word(text)), fileName }
  }),
})

export default defineModule({
  entities: [acts, invoices, syncParameters],
  handlers: {
    ...documentHandlers(acts.path, 'Акты'),
    ...documentHandlers(invoices.path, 'Счета'),
    'customers/acts/add': addAct,
    'customers/acts/remake': remakeActs,
    'customers/invoice/add': addInvoice,
    'customers/invoice/importBank': importBank,
    'customers/sbis': operator,
    'customers/sbis/changeEdo': changeParticipant,
    'customers/sync': sync,
  },
  configuration: { outside: { exchangeOperator: 'https://exchange.example/' } },
})
