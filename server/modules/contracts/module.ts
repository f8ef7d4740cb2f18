/*
 * Registers contracts, agreements and templates, and binds the handlers of the neighbouring files
 * to their paths.
 */
import { defineModule } from '#server/authoring.ts'
import { agreements, conditionsOnDate } from './agreements.ts'
import { contracts, latestContracts } from './contracts.ts'
import { contractFiles, directFiles } from './files.ts'
import { templateHandlers, templates } from './templates.ts'

/**
 * `directFiles` is spread once per entity; its keys begin with the entity's path, so the two sets
 * cannot overwrite each other.
 */
export default defineModule({
  entities: [contracts, agreements, templates],
  handlers: {
    'customers/contracts/lasts': latestContracts,
    'customers/contracts/helper': conditionsOnDate,
    ...directFiles(contracts),
    ...directFiles(agreements),
    ...contractFiles,
    ...templateHandlers,
  },
  everybodyMay: ['customers/contracts/lasts', 'customers/contracts/helper'],
  engineerMay: { 'customers/contracts/scan/download': [] },
})
