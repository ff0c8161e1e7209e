export type Value = string | number | null;

/** A value, several values, a range, or entries of a column with a list. */
export type Condition =
  | Value
  | boolean
  | readonly (Value | boolean)[]
  | { from?: Value; to?: Value; not?: Value; has?: string | readonly string[] };
export type Conditions = Record<string, Condition | undefined>;

/** A part of a query, with the values for its question marks. */
export interface Part {
  sql: string;
  values: Value[];
}

export function joined(parts: readonly Part[], by: string, none: string): Part {
  return {
    sql: parts.length ? `(${parts.map((part) => part.sql).join(by)})` : none,
    values: parts.flatMap((part) => part.values),
  };
}

/** The format of an entry in a column with a list. */
export const listEntry = (entry: string): string => `|${entry.replaceAll('|', '/')}|`;
const plain = (value: Value | boolean): Value => (typeof value === 'boolean' ? Number(value) : (value ?? ''));

export function conditionParts(name: string, condition: Condition): Part[] {
  if (Array.isArray(condition))
    return [
      {
        sql: condition.length ? `${name} IN (${condition.map(() => '?').join(', ')})` : '0',
        values: condition.map(plain),
      },
    ];
  if (condition === null || typeof condition !== 'object')
    return [{ sql: `${name} = ?`, values: [plain(condition as Value | boolean)] }];
  const { from, to, not, has } = condition as {
    from?: Value;
    to?: Value;
    not?: Value;
    has?: string | readonly string[];
  };
  const parts: Part[] = [];
  if (from !== undefined) parts.push({ sql: `${name} >= ?`, values: [from] });
  if (to !== undefined) parts.push({ sql: `${name} <= ?`, values: [to] });
  if (not !== undefined) parts.push({ sql: `${name} <> ?`, values: [not] });
  if (has !== undefined) {
    const entries = [has].flat().map((entry): Part => ({ sql: `instr(${name}, ?) > 0`, values: [listEntry(entry)] }));
    parts.push(joined(entries, ' OR ', '0'));
  }
  return parts;
}
