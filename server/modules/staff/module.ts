import { defineModule } from '../../authoring.ts'
import { departments } from './departments.ts'
import { users } from './users.ts'

export default defineModule({
  entities: [users, departments],
  session: ({ firm }) => ({
    sets: {
      usersList: Object.fromEntries(
        [...firm.table(users)].map(({ id, fname, name, oname }) => [id, { id, fname, name, oname }]),
      ),
    },
  }),
})
