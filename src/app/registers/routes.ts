/*
 * Maps the addresses of the registers to their page modules and describes the section's menu. Each
 * `load` is a function around a dynamic import, so a page's code is requested when `load` is
 * called, not when this table is read. Pages and menu entries are separate lists: a page that
 * should appear in the menu needs a line in both, with the last part of its address as `url`, as
 * in `risks` for `/registers/risks`.
 */
import type { ModuleRoutes } from '#app/module.ts'

export default {
  pages: {
    '/registers': { load: () => import('#layout/landing.ts') },
    '/registers/correspondence': { load: () => import('./correspondence/correspondence.ts') },
    '/registers/correspondence/inbox/:id': { load: () => import('./correspondence/inbox.ts') },
    '/registers/correspondence/outbox/:id': { load: () => import('./correspondence/outbox.ts') },
    '/registers/decree': { load: () => import('./decree.ts') },
    '/registers/discrepancy': { load: () => import('./discrepancy.ts') },
    '/registers/environment': { load: () => import('./environment.ts') },
    '/registers/myTime': { load: () => import('./myTime.ts') },
    '/registers/qmsdocs': { load: () => import('./qmsdocs.ts') },
    '/registers/quality_records': { load: () => import('./quality_records.ts') },
    '/registers/risks': { load: () => import('./risks.ts') },
    '/registers/standards': { load: () => import('./standards.ts') },
    '/registers/weather': {
      // The weather page has no entry in the menu below; its title, icon and the crumb that leads
      // back to the registers are given here.
      load: () => import('./weather.ts'),
      header: { t: 'Погода', icon: 'fas fa-cloud-sun', p: [{ a: '#/registers', n: 'Журналы' }] },
    },
  },
  menu: {
    parent: 'registers',
    name: 'Журналы',
    ico: 'fas fa-calendar-days',
    children: [
      { name: 'Окружающая среда', url: 'environment', ico: 'fas fa-temperature-half' },
      { name: 'Корреспонденция', url: 'correspondence', ico: 'fas fa-envelope-open-text' },
      { name: 'Приказы', url: 'decree', ico: 'fas fa-file-signature' },
      { name: 'Несоответствия', url: 'discrepancy', ico: 'fas fa-circle-exclamation' },
      { name: 'Документы СМК', url: 'qmsdocs', ico: 'fas fa-file-contract' },
      { name: 'Нормативы', url: 'standards', ico: 'fas fa-scale-balanced' },
      { name: 'Риски', url: 'risks', ico: 'fas fa-triangle-exclamation' },
      { name: 'КП', url: 'offers', ico: 'fas fa-hand-holding-dollar' },
      { name: 'Моё Время', url: 'myTime', ico: 'fas fa-business-time' },
      { name: 'Записи по качеству', url: 'quality_records', ico: 'fas fa-box-archive' },
    ],
  },
} satisfies ModuleRoutes
