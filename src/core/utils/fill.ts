/** The record with every known field: what is missing or null takes its default. */
export function fill<T extends object>(defaults: T, given: object | null | undefined): T {
  const known = Object.entries(given ?? {}).filter(([, value]) => value !== null && value !== undefined);
  return { ...defaults, ...Object.fromEntries(known) };
}
