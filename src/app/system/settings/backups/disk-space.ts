/** How full the cloud disk is, in percent, and the colour of its bar. */
export function diskUse(free: number, space: number) {
  const used = 100 - Math.round((free * 100) / space)
  if (used > 90) return { used, color: 'bg-danger' }
  return { used, color: used < 70 ? 'bg-success' : 'bg-warning' }
}
