/*
 * Draws the frame around the pages, with its top bar and sidebar, and starts the behaviours that
 * listen to it. The first call does the full setup and later ones redraw the frame, so listeners
 * are added once. The top bar is drawn again whenever the frame changes or settings arrive.
 */
import '../assets/styles/frame/side-panels.css'
import '../assets/styles/frame/sidebar.css'
import '../assets/styles/frame/topbar.css'
import '../assets/styles/icons.css'
import './panels/controls.ts'
import { GConf } from '#lib/config.ts'
import { userRenewed } from '#lib/data/session-data.ts'
import { data, settingsTaken } from '#lib/data/settings.ts'
import { pageInit } from '#lib/marked.ts'
import { frameChanged, redrawFrame } from '#lib/page/frame.ts'
import { GAccessClears } from '#lib/session/marks.ts'
import { followDropdowns } from '#lib/widgets/dropdown.ts'
import { startQuickView } from './bar/quick-view.ts'
import { drawTopBar } from './bar/topbar.ts'
import { startBuilder } from './look/builder.ts'
import { followWindowSize } from './look/fitting.ts'
import { followNightSwitches } from './look/night.ts'
import { applyKnownLook } from './look/own-look.ts'
import { followToggles } from './look/toggles.ts'
import type { TopEntry } from './menu.ts'
import { followRouteClasses } from './route-class.ts'
import { followScrolling } from './scrolling.ts'
import { followSlideIn } from './sidebar/accordion.ts'
import { drawSidebar } from './sidebar/sidebar.ts'
import { startSkipLinks } from './skip-links.ts'
import { followWindowControls } from './window-controls.ts'

export { applyOwnLook } from './look/own-look.ts'

/**
 * The element must already be in the document; a missing one isn't caught here but fails where it
 * is used.
 */
const part = (selector: string) => document.querySelector<HTMLElement>(selector)!

let isDrawn = false

/** The frame is rendered once; a later session only updates the user's and the product's names. */
export function drawShell(menu: TopEntry[]): void {
  // The menu passed to a later call is ignored, as the sidebar is drawn just once.
  if (isDrawn) redrawFrame()
  else startShell(menu)
  isDrawn = true
  // Runs after both branches, since on the first call the bar and sidebar have to be drawn before
  // it.
  pageInit(part('.shell'))
  GAccessClears()
}

function startShell(menu: TopEntry[]): void {
  const drawBar = () => drawTopBar(part('.topbar'))
  drawBar()
  frameChanged.on(drawBar)
  settingsTaken.on(drawBar)
  userRenewed.on(redrawFrame)
  drawSidebar(part('.sidebar'), menu)
  settingsTaken.on(nameWindow)
  // The listener hears just later settings, so those already present are applied here.
  nameWindow()
  startSkipLinks()
  startQuickView()
  startBuilder()
  // These take no arguments and are started in the order of the list.
  for (const follow of [
    followToggles,
    followDropdowns,
    followNightSwitches,
    followWindowControls,
    followWindowSize,
    followScrolling,
    followSlideIn,
    followRouteClasses,
  ])
    follow()
  applyKnownLook()
}

/** The deployment may give the window a title of its own, or be a demonstration. */
function nameWindow(): void {
  // Before the settings arrive there may be no system set; the empty object then leaves the title
  // as it is.
  const { personal, demo } = data.sets.system ?? {}
  if (personal?.title) document.title = personal.title
  // The class is added but not taken away here, so it outlasts settings that no longer ask for it.
  if (GConf.demo || demo === true) document.body.classList.add('demo')
}
