export type QueryValue = string | number | boolean | null | undefined | readonly (string | number)[];

/** One name and value of a query. The value is escaped here, so callers pass plain text. */
export function queryPair(name: string, value: QueryValue): string {
  const text = Array.isArray(value) ? value.join(',') : String(value ?? '');
  return `${encodeURIComponent(name)}=${encodeURIComponent(text)}`;
}

/** The values as a query, in the order of the object's keys. */
export function toQueryText(values: Record<string, QueryValue>): string {
  return Object.entries(values)
    .map(([name, value]) => queryPair(name, value))
    .join('&');
}
