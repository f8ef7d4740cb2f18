import { arranged, isLayoutOption, type LayoutOption, rememberedLayout, unarranged } from './layout.ts'
import { add, cookieOf, drop, dropAll, type Look, replace, type Step, same, steps, when } from './marks.ts'

/** The user's saved appearance; an absent key leaves that aspect as it is. */
export type Appearance = Partial<Record<'name' | 'theme' | 'bg' | LayoutOption, unknown>>

const schemes = ['default', 'primary', 'red', 'green', 'orange', 'purple', 'blue'] as const
export type Scheme = (typeof schemes)[number]

const schemeNamed = (name: unknown): Scheme => schemes.find((scheme) => scheme === name) ?? 'default'

export const schemeOf = (look: Look): Scheme =>
  schemes.find((name) => look.has(`.color-${name}`)) ?? 'default'

const inScheme = (name: unknown) =>
  steps(replace('.color-', schemeNamed(name)), replace('@main-name=', schemeNamed(name)))
const inTheme = (name: string) => steps(replace('.theme-', name), replace('@theme=', name))
const onGround = (name: string) => replace('.bg-', name)

/** Every other value, 1 and "1" too, means off. */
const isOn = (value: unknown) => value === true || value === 'true'

/** Changes one option; its checkbox shows the choice even where the window is too small for it. */
export function changed(look: Look, key: string, value: unknown): Look {
  if (key === 'name') return inScheme(value)(look)
  if (key === 'theme') return inTheme(String(value))(look)
  if (key === 'bg') return onGround(String(value))(look)
  if (!isLayoutOption(key)) return look
  const mark = isOn(value) ? add : drop
  return mark(`#${key}`)(arranged(look, key, isOn(value)))
}

export const rememberGround = (name: string): Step => replace('@bg-name=', name)

const order = [
  'name',
  'theme',
  'bg',
  'sidebar',
  'sidebar-collapsed',
  'sidebar-hover',
  'submenu-hover',
  'topbar',
  'boxed',
] as const

/** Applies a saved appearance; of options that exclude each other the later one wins. */
export const withSaved = (look: Look, saved: Appearance): Look =>
  order.reduce((current, key) => (key in saved ? changed(current, key, saved[key]) : current), look)

/** What the cookies remember, for the time before the saved appearance arrives. */
export function remembered(look: Look): Look {
  const ground = cookieOf(look, 'bg-name')
  return steps(
    rememberedLayout,
    replace('.color-', schemeNamed(cookieOf(look, 'main-name'))),
    replace('.theme-', cookieOf(look, 'theme') ?? 'sdtl'),
    ground ? onGround(ground) : same,
  )(look)
}

/** The default appearance; the fixed bars and night mode are kept. */
export const reset: Step = steps(
  unarranged,
  dropAll('@main-color=', '@main-name=', '@theme=', '@bg-name=', '@bg-color=', '.bg-'),
  replace('.theme-', 'sdtl'),
  replace('.color-', 'default'),
)

export const atNight: Step = steps(replace('@night-theme=', 'true'), add('.dark'), replace('.theme-', 'sdtd'))
export const byDay: Step = steps(
  dropAll('@night-theme='),
  when('.dark', steps(drop('.dark'), replace('.theme-', 'sdtl'))),
)
