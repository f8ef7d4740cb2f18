/*
 * Ties the addresses of the help center to their pages and describes its menu. Pages are imported
 * when their route loads, and both sections get their routes from one function. Where isServerIn
 * turns the server down, the module exports an empty object.
 */
import type { ModuleRoutes } from '#app/module.ts'
import { isServerIn } from '#lib/config.ts'
import type { Routes } from '#lib/routes.ts'
import type { SectionKey } from './sections.ts'

/**
 * The section modules export functions of the key, so each loader calls one and wraps the result
 * as a default export.
 */
const sectionPages = (key: SectionKey): Routes => ({
  [`/helpcenter/${key}`]: {
    load: async () => ({ default: (await import('./section-index.ts')).sectionIndex(key) }),
  },
  [`/helpcenter/${key}/newpage/:id`]: {
    // Here :id is a category, while in the route below it is the page itself.
    load: async () => ({ default: (await import('./page-editor.ts')).newPage(key) }),
  },
  [`/helpcenter/${key}/page/:id`]: {
    load: async () => ({ default: (await import('./page-editor.ts')).storedPage(key) }),
  },
})

const routes = {
  pages: {
    '/helpcenter': { load: () => import('#layout/landing.ts') },
    ...sectionPages('knowbase'),
    ...sectionPages('faq'),
    '/helpcenter/lists': { load: () => import('./reference-lists.ts') },
  },
  menu: {
    parent: 'helpcenter',
    name: 'Центр поддержки',
    ico: 'fas fa-life-ring',
    children: [
      { name: 'База знаний', url: 'knowbase', ac: 'helpcenter/knowbase', ico: 'fas fa-book' },
      { name: 'FAQ', url: 'faq', ac: 'helpcenter/faq', ico: 'fas fa-circle-question' },
      { name: 'Справочники', url: 'lists', ac: 'helpcenter/lists', ico: 'fas fa-table-list' },
    ],
  },
} satisfies ModuleRoutes

export default isServerIn('helpCentreServers') ? routes : {}
