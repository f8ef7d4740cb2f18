import { loadedLater } from '../../../lib/page/embed.ts'

/** The instruments that the server chooses for the signed-in user, with their verification dates and files. */
export const instrumentPanel = loadedLater('DashMeasVerif', async () =>
  (await import('./profile/panels/instruments.ts')).measverif(),
)
