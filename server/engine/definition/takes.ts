import type { Sent, SentRecord } from '../../http/fields.ts'
import type { Call, Endpoint, Entity } from './definitions.ts'

/** A handler with the names of its fields; it can't read any others. */
export const takes = <Name extends string>(
  names: Name[],
  handle: (call: Call<Partial<Record<Name, Sent>>>) => unknown,
): Endpoint => ({
  handle: (call) => {
    const fields: Partial<Record<Name, Sent>> = {}
    for (const name of names) if (name in call.fields) fields[name] = call.fields[name]
    return handle({ ...call, fields })
  },
  unknown: ({ fields }) =>
    namesBesides(names, fields).map((name) => `field "${name}": name it in the handler's takes([…], …)`),
})

export const namesBesides = (known: string[], sent: SentRecord) =>
  Object.keys(sent).filter((name) => !known.includes(name))

/** For those actions of an entity that take fixed names. */
export const takesOnly =
  (names: string[], { path, alsoTakes = [] }: Entity): Endpoint['unknown'] =>
  ({ fields }) =>
    namesBesides([...names, ...alsoTakes], fields).map(
      (name) => `field "${name}": name it in alsoTakes of the entity ${path}`,
    )
