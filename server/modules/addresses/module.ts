/*
 * Registers the address directory together with its own handlers for adding and editing entries.
 */
import { defineModule } from '#server/authoring.ts'
import { addresses } from './addresses.ts'
import { addAddress, editAddress } from './saving.ts'

export default defineModule({
  entities: [addresses],
  handlers: { 'system/kladr/add': addAddress, 'system/kladr/edit': editAddress },
})
