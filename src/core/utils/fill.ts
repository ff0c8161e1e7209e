/** Adds all missing properties. Null is replaced by the default, too. */
export function fill<T extends object>(defaults: T, given: object | null | undefined): T {
  const known = Object.entries(given ?? {}).filter(([, value]) => value !== null && value !== undefined);
  return { ...defaults, ...Object.fromEntries(known) };
}
