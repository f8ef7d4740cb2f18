const palette = ['#2790a6', '#e29a3d', '#7c70c4', '#3fa777', '#d4655f', '#5790df', '#a98136', '#82909a']

/** With this step around the colour wheel no hue repeats, and neighbours differ clearly. */
const goldenAngle = 137.5

const furtherColour = (place: number) =>
  `hsl(${Math.round(320 + place * goldenAngle) % 360}, 48%, ${place % 2 ? 26 : 34}%)`

/** The palette, continued if a chart needs more colours. */
export const chartColours = (count = 0): string[] => [
  ...palette,
  ...Array.from({ length: count - palette.length }, (_, place) => furtherColour(place)),
]
