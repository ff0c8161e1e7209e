import { readDay } from '#core/dates/day';
import { refuse } from '#local/refusal';
import { currentShapes, type Shape, type Shapes } from './kept-shapes.ts';

/** Checks input from clients against a type. */
export interface Shaped<T> {
  name: string;
  check: (value: unknown) => T;
}

/** Fields with keys of records. They accept numbers and strings, because replies contain both. */
const KEY = /(^|_)(ids?|key|code)(\.\d+)?$/;
const OWN_KEY = /(^|_)(id|key)$|^code$/;

const LARGEST = 1e13;

let shapes: Shapes;
let loading: Promise<Shapes> | undefined;

export async function loadShapes(): Promise<void> {
  shapes = await (loading ??= currentShapes());
}

export function refuseField(field: string): never {
  refuse(400, `Params '${field || 'body'}' is invalid`);
}

/** For input other than a route's body, such as a part of a form. The name must be a literal, unique to the type. */
export function shapeOf<T>(name: string): Shaped<T> {
  return { name, check: (value) => fitted(value, shapes.all[shapes.names[name]!]!, name) as T };
}

/** Returns the body if it fits the type of its route. Routes without a type accept any object. */
export function checkedBody<Body>(path: string, body: Body): Body {
  const place = shapes.names[path] ?? shapes.names[patternFor(path)];
  return fitted(body, place === undefined ? { kinds: ['object'] } : shapes.all[place]!, '') as Body;
}

function patternFor(path: string): string {
  const fits = (name: string): boolean =>
    name.includes('*') && new RegExp(`^${name.replaceAll('*', '.*')}$`).test(path);
  const [longest = ''] = Object.keys(shapes.names)
    .filter(fits)
    .sort((a, b) => b.length - a.length);
  return longest;
}

function kindOf(value: unknown): string {
  if (value === null) return 'null';
  if (Buffer.isBuffer(value)) return 'file';
  return Array.isArray(value) ? 'list' : typeof value;
}

/** Allows missing fields, because changes contain only some, and ignores unknown ones. */
function fitted(value: unknown, shape: Shape, at: string): unknown {
  const may = (kind: string): boolean => (shape.kinds as string[]).includes(kind);
  const kind = kindOf(value);
  if (may('any')) return value;
  if (!may(kind)) {
    const key = KEY.test(at.replace(/.*\.(?=\D)/, '')) && (kind === 'number' || kind === 'string');
    if (key && may('string')) return String(value);
    return key && may('number') && /^\d*$/.test(String(value)) ? Number(value) : refuseField(at);
  }
  const within = (name: string | number): string => (at ? `${at}.${name}` : String(name));
  if (Array.isArray(value)) return value.map((entry, i) => fitted(entry, shapes.all[shape.entries!]!, within(i)));
  // Sums of larger amounts, in cents, are too large for the database.
  if (kind === 'number' && Math.abs(value as number) > LARGEST) refuseField(at);
  if (kind !== 'object') return value;

  const record = value as Record<string, unknown>;
  // A list entry without a key is new, so its missing fields are empty.
  if (/\.\d+$/.test(at) && !Object.keys(record).some((name) => OWN_KEY.test(name) && record[name]))
    for (const name of shape.required ?? []) record[name] ??= null;
  for (const name of Object.keys(record)) {
    const field =
      shapes.all[(shape.fields && Object.hasOwn(shape.fields, name) ? shape.fields[name] : shape.others) ?? -1];
    if (!field || record[name] === undefined) continue;
    if (record[name] !== null || field.kinds.includes('null') || field.kinds.includes('any'))
      record[name] = fitted(record[name], field, within(name));
    // Forms send null for empty fields. Replace it with '' or [] if the type doesn't allow null.
    else if (field.blank) record[name] = '';
    else if (field.kinds.includes('list')) record[name] = [];
    else if (shape.optional?.includes(name)) record[name] = undefined;
    else delete record[name];
    if (record[name] && shape.days?.includes(name) && !readDay(record[name] as string)) refuseField(within(name));
  }
  return record;
}
