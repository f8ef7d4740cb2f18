import type { Page } from '#lib/page/page.ts'
import * as session from '#lib/session/session.ts'
import { openStore } from '#lib/session/store.ts'

// The only file that the tests' build has besides the client. It is served as /gallery.js.
const pages = import.meta.glob<{ default: Page }>('./gallery/*.ts')

/** Loads a page of the gallery with its styles, as the client loads its own. */
export const load = (name: string) => pages[`./gallery/${name}.ts`]!()

/** Opens a session and stores it as the sign-in form does. A sample user's password is the login. */
export async function signIn(login: string): Promise<void> {
  await openStore()
  await session.signIn({ server: `${location.origin}/`, login, password: login, long: false, etp: false })
}
