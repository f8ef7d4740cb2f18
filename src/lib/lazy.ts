type AnyFunction = (...values: never[]) => unknown

type FunctionNames<File> = { [Name in keyof File]: File[Name] extends AnyFunction ? Name : never }[keyof File]

type Lazy<File, Names extends keyof File> = {
  [Name in Names]: File[Name] extends (...values: infer Values) => infer Result
    ? (...values: Values) => Promise<Awaited<Result>>
    : never
}

/** Code could not be loaded. The common reporter tells the user. */
export class LoadFailure extends Error {
  constructor(cause: unknown) {
    super(`Code failed to load: ${cause}`, { cause })
  }
}

/**
 * Functions of a file that is loaded when one of them is first called. Calls run in their order. After a failed load
 * the next call tries again.
 */
export function lazy<File, Names extends FunctionNames<File>>(
  load: () => Promise<File>,
  ...names: [Names, ...Names[]]
): Lazy<File, Names> {
  let loading: Promise<File> | undefined

  async function call(name: Names, values: never[]) {
    loading ??= load().catch((cause) => {
      loading = undefined
      throw new LoadFailure(cause)
    })
    return ((await loading)[name] as AnyFunction)(...values)
  }

  const functions = names.map((name) => [name, (...values: never[]) => call(name, values)])
  return Object.fromEntries(functions)
}
