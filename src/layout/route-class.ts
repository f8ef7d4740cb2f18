import { routeChange } from '#lib/routes.ts'

const pairsOf = (value: string) =>
  value
    .replaceAll(' ', '')
    .split(',')
    .filter(Boolean)
    .map((pair) => pair.split(':') as [name: string, route: string])

/** `ngViewClass="class:route, …"` gives an element a class while exactly that route is shown. */
export function followRouteClasses(): void {
  routeChange.shown.on((path) => {
    for (const element of document.querySelectorAll('[ngViewClass]'))
      for (const [name, route] of pairsOf(element.getAttribute('ngViewClass') ?? ''))
        element.classList.toggle(name, route === path)
  })
}
