export type QueryValue = string | number | boolean | null | undefined | readonly (string | number)[];

/**
 * One name and value of a query text. Values are escaped here and nowhere else, so callers hand
 * over what the user typed.
 */
export function queryPair(name: string, value: QueryValue): string {
  const text = Array.isArray(value) ? value.join(',') : String(value ?? '');
  return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`;
}

/** The pairs of an object as a query text, in the object's key order. */
export function toQueryText(values: Record<string, QueryValue>): string {
  return Object.entries(values)
    .map(([name, value]) => queryPair(name, value))
    .join('&');
}
