/**
 * What the table has for the refusal that a server's message tells, or undefined. The table is keyed by the names of
 * `refusals`, a list in a `server-refusals.ts`; its first entry that fits counts. Unless `exact`, the message may hold
 * more than the listed words.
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
