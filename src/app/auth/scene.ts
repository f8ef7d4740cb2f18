/*
 * Draws a decorative building: a line for each floor, a window in every column of every floor,
 * then the lit windows. SVG paints later shapes over earlier ones, so the lit windows have to come
 * last.
 */
import { html, svg } from 'lit-html'

const floorHeight = 84
const floors = Array.from({ length: 16 }, (_, floor) => floor * floorHeight)
const columns = [34, 110, 442, 518, 594, 670, 746]
/** Lit windows: column and floor. */
const lit = [
  [0, 6],
  [1, 3],
  [3, 2],
  [4, 2],
  [2, 5],
  [4, 6],
  [0, 9],
  [5, 4],
  [3, 8],
  [1, 11],
]

/**
 * `floor` is the top edge in drawing units, not the floor's number: the lit entry [0, 6] gives x =
 * 34 and y = 6 * 84 + 20 = 524.
 */
const pane = (column: number, floor: number, look: string) =>
  svg`<rect class=${look} x=${column} y=${floor + 20} width="50" height="40" rx="3" />`

/** The building behind the sign-in: its lifts keep going. */
export const scene = () => html`<div class="account-scene" aria-hidden="true">
  <svg>
    ${floors.map((top) => svg`<path class="scene-line" d="M0 ${top}h900" />`)}
    ${floors.map((top) => columns.map((column) => pane(column, top, 'scene-window')))}
    ${lit.map(([column = 0, floor = 0]) => pane(columns[column]!, floor * floorHeight, 'scene-light'))}
  </svg>
  <div class="scene-shaft"><div class="scene-cabin"></div></div>
  <div class="scene-shaft"><div class="scene-cabin"></div></div>
</div>`
