/*
 * Binds the journal's paths to their handlers and registers them as one module, together with the
 * open path for viewing a document and the counters shown to the user.
 */
import { defineModule, keptFile } from '#server/authoring.ts'
import { path } from '../protocols.ts'
import { countToSign, journalList } from './list.ts'
import { printAtOnce, printStepByStep } from './printing.ts'
import { entriesReport, groupedReport, technicalRecords } from './reports.ts'
import { scanArchive, scanImport } from './scans.ts'
import { getProt, prepare, preview, printVersion, removeSignatures, saveCert } from './signing.ts'

/**
 * The engineerMay map is built from these keys, so a path added here gets its empty list of
 * engineer's rights without a second entry.
 */
const handlers = {
  [`${path}/list`]: journalList,
  [`${path}/download_g`]: printAtOnce,
  [`${path}/download`]: printStepByStep,
  [`${path}/sign/preview`]: preview,
  [`${path}/sign/prepare`]: prepare,
  [`${path}/sign/getProt`]: getProt,
  [`${path}/sign/saveCert`]: saveCert,
  [`${path}/sign/remove`]: removeSignatures,
  [`${path}/sign/remakePrint`]: printVersion,
  [`${path}/scandowngrp`]: scanArchive,
  [`${path}/docScanImport/start`]: scanImport,
  [`${path}/draft`]: technicalRecords,
  [`${path}/reports`]: groupedReport,
  [`${path}/zmt`]: entriesReport,
}

export default defineModule({
  handlers,
  // An outside viewer has no session.
  openHandlers: { [`${path}/sign/view`]: keptFile() },
  engineerMay: Object.fromEntries(Object.keys(handlers).map((granted) => [granted, []])),
  // Both indicators carry one number, so it is counted once.
  indicators(call) {
    const count = countToSign(call)
    return { for_sign: count, badge: { req_protocols: count } }
  },
})
