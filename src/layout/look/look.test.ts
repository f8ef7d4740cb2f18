/*
 * Checks the appearance rules as pure functions from one set of marks to another. Looks are
 * written as strings of marks separated by spaces, so no test opens a page or touches a cookie.
 */
import { expect, test } from '@playwright/test'
import { atNight, byDay, changed, remembered, reset, withSaved } from './appearance.ts'
import { boxMargin } from './box.ts'
import { fitted, toggled } from './layout.ts'
import type { Look } from './marks.ts'

const look = (marks: string): Look => new Set(marks.split(' ').filter(Boolean))
/**
 * Sorting makes the comparison independent of the order in which the steps added their marks.
 */
const marks = (current: Look) => [...current].sort().join(' ')

/**
 * `after` is the complete result, not just the difference: a mark left behind by mistake fails the
 * case. An empty string stands for a look without marks.
 */
const cases: [what: string, before: string, key: string, value: unknown, after: string][] = [
  [
    'submenus on hover let the side bar scroll',
    '.fixed-sidebar #sidebar @fixed-sidebar=1 .sidebar-hover #sidebar-hover @sidebar-hover=1',
    'submenu-hover',
    true,
    '.submenu-hover #submenu-hover @submenu-hover=1 @fluid-sidebar=1',
  ],
  [
    'a hidden side bar is a fixed one, and ends every other form',
    '.boxed #boxed @boxed-layout=1 .submenu-hover #submenu-hover @submenu-hover=1 .sidebar-collapsed @fluid-sidebar=1',
    'sidebar-hover',
    'true',
    '.fixed-sidebar #sidebar @fixed-sidebar=1 .sidebar-hover #sidebar-hover @sidebar-hover=1',
  ],
  [
    'fixing a narrow side bar keeps its submenus on hover, without their cookie',
    '.sidebar-collapsed .submenu-hover #submenu-hover @submenu-hover=1',
    'sidebar',
    true,
    '.fixed-sidebar #sidebar @fixed-sidebar=1 .sidebar-collapsed .submenu-hover #submenu-hover',
  ],
  ['the number 1 means off', '.boxed #boxed @boxed-layout=1', 'boxed', 1, ''],
  [
    'in a narrow window the side bar slides in or out, whatever is asked',
    'narrow .sidebar-show',
    'sidebar-collapsed',
    true,
    'narrow #sidebar-collapsed',
  ],
  ['an unknown scheme is the default one', '.color-red', 'name', 'pink', '.color-default @main-name=default'],
  ['the ground leaves its cookie', '.bg-warm @bg-name=warm', 'bg', 'mint', '.bg-mint @bg-name=warm'],
]

for (const [what, before, key, value, after] of cases)
  test(what, () => {
    expect(marks(changed(look(before), key, value))).toBe(marks(look(after)))
  })

test('a saved look puts on what it names, the later of two forms that exclude each other', () => {
  // The keys are deliberately not in the order of application. `withSaved` follows its own list,
  // where `boxed` comes last, so it removes the hidden side bar although it is written first here.
  const current = withSaved(look('.theme-sdtl .color-default .fixed-sidebar'), {
    boxed: true,
    'sidebar-hover': true,
    name: 'blue',
  })
  expect(current).toContain('.boxed')
  expect(current).not.toContain('.sidebar-hover')
  expect(current).toContain('.color-blue')
  // The saved appearance has no `theme` key, so the theme stays untouched.
  expect(current).toContain('.theme-sdtl')
})

test('the cookies bring back the look, but not the narrow side bar', () => {
  const current = remembered(
    look('.color-default .theme-sdtl @main-name=red @theme=sltl @sidebar-collapsed=1 @boxed-layout=1'),
  )
  for (const mark of ['.color-red', '.theme-sltl', '.boxed']) expect(current).toContain(mark)
  for (const mark of ['.sidebar-collapsed', '.color-default']) expect(current).not.toContain(mark)
})

test('the night keeps its cookie through a reset, and the day brings the light theme', () => {
  const night = reset(atNight(look('.theme-sltl .color-red @theme=sltl')))
  expect(marks(night)).toBe('.color-default .dark .theme-sdtl @night-theme=true')
  expect(marks(byDay(night))).toBe('.color-default .theme-sdtl')
  // Without `.dark` the day step must not touch the theme, or a light side bar would turn dark.
  expect(marks(byDay(look('.theme-sltl')))).toBe('.theme-sltl')
})

test('a scrolling side bar has no narrow form below 1024 px, and comes back from its cookie only', () => {
  const narrow = look('.sidebar-collapsed @sidebar-collapsed=1')
  // The limit itself is still wide enough; one pixel less drops the class, while the cookie mark
  // survives.
  expect(fitted(narrow, 1024)).toContain('.sidebar-collapsed')
  expect(marks(fitted(narrow, 1023))).toBe('@sidebar-collapsed=1')
  expect(toggled(look('.fixed-topbar'), 'topbar')).not.toContain('.fixed-topbar')
})

test('the boxed page leaves the edge from 1221 px on', () => {
  const boxed = look('.boxed')
  // 1220 is the box's 1200 plus the spared 20 and still counts as filled; 1221 gives (1221 - 1200)
  // / 2 = 10.5.
  expect([1220, 1221, 1400].map((width) => boxMargin(boxed, width))).toEqual([0, 10.5, 100])
  expect(boxMargin(look(''), 1400)).toBe(0)
})
