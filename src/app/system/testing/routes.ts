import type { ModuleRoutes } from '#app/module.ts'
import { isServerIn } from '#lib/config.ts'

/** An empty page on which developers try things out; only the servers named in the configuration have it. */
const testing: ModuleRoutes = {
  pages: { '/system/testing': { load: async () => ({ default: {} }) } },
  menu: { parent: 'system', children: [{ name: 'Тестирование', url: 'testing', ico: 'fas fa-flask' }] },
}

export default isServerIn('testingServers') ? testing : {}
