/**
 * Finds the table's value for a server's message; undefined if there is none. The keys are names in `refusals`, a list
 * from a `server-refusals.ts`. The first match wins. Unless `exact`, the message may contain more than the listed text.
 */
export function findRefusal<Name extends string, Value>(
  message: string | null | undefined,
  refusals: Readonly<Record<NoInfer<Name>, string>>,
  table: Readonly<Partial<Record<Name, Value>>>,
  { exact = false } = {},
): Value | undefined {
  const isTold = (name: Name): boolean => (exact ? message === refusals[name] : !!message?.includes(refusals[name]));
  const told = (Object.keys(table) as Name[]).find(isTold);
  return told && table[told];
}
