import { add, drop, type Look, type Step, same, steps, when } from './marks.ts'

/** Layout options, by their names in the saved appearance. */
export type LayoutOption =
  'sidebar' | 'topbar' | 'sidebar-hover' | 'sidebar-collapsed' | 'submenu-hover' | 'boxed'

const fixed = ['.fixed-sidebar', '#sidebar', '@fixed-sidebar=1']
const hidden = ['.sidebar-hover', '#sidebar-hover', '@sidebar-hover=1']
const collapsed = ['.sidebar-collapsed', '#sidebar-collapsed', '@sidebar-collapsed=1']
const openSubmenus = ['.submenu-hover', '#submenu-hover', '@submenu-hover=1']
const boxed = ['.boxed', '#boxed', '@boxed-layout=1']

const fixSidebar = steps(
  drop('@submenu-hover=1', '@fluid-sidebar=1'),
  add(...fixed),
  when('.sidebar-collapsed', same, drop(...openSubmenus)),
)
const freeSidebar = steps(drop(...hidden, ...fixed), add('@fluid-sidebar=1'))
/** The side bar slides over the page, or away again. */
export const slideIn = when('.sidebar-show', drop('.sidebar-show'), add('.sidebar-show'))

const forms: Record<LayoutOption, { on: Step; off: Step }> = {
  sidebar: { on: fixSidebar, off: freeSidebar },
  topbar: {
    on: steps(add('.fixed-topbar', '#topbar'), drop('@fluid-topbar=1')),
    off: steps(drop('.fixed-topbar', '#topbar'), add('@fluid-topbar=1')),
  },
  'sidebar-hover': {
    on: steps(drop(...openSubmenus, ...boxed, ...collapsed, '@fluid-topbar=1'), fixSidebar, add(...hidden)),
    off: drop(...hidden),
  },
  'sidebar-collapsed': {
    on: when('narrow', slideIn, add(...collapsed)),
    off: when('narrow', slideIn, when('.sidebar-collapsed', drop(...collapsed))),
  },
  'submenu-hover': { on: steps(freeSidebar, add(...openSubmenus)), off: drop(...openSubmenus) },
  boxed: { on: steps(drop(...hidden), add(...boxed)), off: drop(...boxed) },
}

export const isLayoutOption = (key: string): key is LayoutOption => Object.hasOwn(forms, key)

export const arranged = (look: Look, option: LayoutOption, on: boolean): Look =>
  forms[option][on ? 'on' : 'off'](look)

const classes: Partial<Record<LayoutOption, string>> = { sidebar: 'fixed-sidebar', topbar: 'fixed-topbar' }

/** The class that the body carries while the option is on. */
export const optionClass = (option: LayoutOption) => classes[option] ?? option

/** Toggles an option. */
export const toggled = (look: Look, option: LayoutOption): Look =>
  arranged(look, option, !look.has(`.${optionClass(option)}`))

/** Turns off every option except the fixed side bar and the fixed top bar. */
export const unarranged: Step = drop(...hidden, ...collapsed, ...openSubmenus, ...boxed)

/** Options stored in cookies; the collapsed side bar is restored from the saved appearance only. */
export const rememberedLayout: Step = steps(
  when('@fluid-topbar=1', forms.topbar.off),
  when('@fixed-sidebar=1', fixSidebar),
  when('@fluid-sidebar=1', freeSidebar),
  when('@sidebar-hover=1', forms['sidebar-hover'].on),
  when('@submenu-hover=1', forms['submenu-hover'].on),
  when('@boxed-layout=1', forms.boxed.on),
)

const narrowest = 1024

/** A side bar that scrolls with the page can't be collapsed in a small window; its cookie is kept. */
export const fitted = (look: Look, windowWidth: number): Look =>
  windowWidth < narrowest && !look.has('.fixed-sidebar')
    ? drop('.sidebar-collapsed', '#sidebar-collapsed')(look)
    : look
