/**
 * Tells the type checker about a global string; the declaration itself produces no value at run
 * time.
 */
declare const __VERSION__: string
