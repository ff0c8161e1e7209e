import { differ } from '#core/utils/differ';

type Members = Record<string, unknown>;

/** What identifies a line, in this order. New lines may have none of these. */
const KEYS = [
  'db_id',
  'db_key',
  'contact_id',
  'person_id',
  'organization_id',
  'insurance_id',
  'id',
  'uid',
  'user_id',
  'field_id',
];
const NAMES = ['description', 'name', 'fullname', 'title', 'number', 'pix_key', 'account', 'email', 'url'];
/** The person of a line without a name of its own, such as a signer. */
const PEOPLE = ['contact', 'user', 'signer'];
/** These say what the server should do with a line, or follow from its place in the list. */
const MARKS = ['action', 'position', 'created_at'];

/** What both users have changed: the name of a list's line, or a property or configurable field of the record. */
export type Clash = string | { member: string } | { field: string };

interface Line {
  readonly key: string;
  readonly name: string;
  readonly value: unknown;
  /** The line without its key and marks, as a whole and by field. */
  readonly content: string;
  readonly fields: Readonly<Record<string, string>>;
  readonly isRemoved: boolean;
}

const isEmpty = (value: unknown): boolean =>
  value === undefined || value === null || value === '' || (Array.isArray(value) && !value.length);

/** Writes equal values alike: ignores the order of properties, and treats empty ones as missing. */
const write = (value: unknown): string =>
  JSON.stringify(isEmpty(value) ? null : value, (_, part: unknown) =>
    part && typeof part === 'object' && !Array.isArray(part)
      ? Object.fromEntries(
          Object.entries(part)
            .filter(([, member]) => !isEmpty(member))
            .sort(([one], [other]) => (one < other ? -1 : 1)),
        )
      : part,
  );

function read(line: unknown): Line {
  if (!line || typeof line !== 'object') {
    const text = write(line);
    return { key: text, name: String(line), value: undefined, content: text, fields: {}, isRemoved: false };
  }
  const members = line as Members;
  const first = (names: string[], from = members): string => {
    const found = names.map((name) => from[name]).find((one) => !isEmpty(one) && Number(one) !== 0);
    return typeof found === 'object' ? write(found) : String(found ?? '');
  };
  const person = PEOPLE.map((name) => members[name]).find((one) => one && typeof one === 'object');
  const content = Object.entries(members).filter(([name]) => !KEYS.includes(name) && !MARKS.includes(name));
  const filled = content.filter(([, value]) => !isEmpty(value));
  return {
    key: first(KEYS),
    name: first(NAMES) || first(NAMES, (person ?? {}) as Members),
    value: members['value'],
    content: write(Object.fromEntries(content)),
    fields: Object.fromEntries(filled.map(([name, value]) => [name, write(value)])),
    isRemoved: String(members['action']).toUpperCase() === 'DELETE',
  };
}

type IsSame = (one: Line, other: Line) => boolean;

const hasOtherKey: IsSame = (one, other) => !!one.key && !!other.key && one.key !== other.key;
/** The server gives a new line its key, so only one of two equal lines may have one. */
const EQUAL: IsSame[] = [
  (one, other) => one.key === other.key && one.content === other.content,
  (one, other) => !!one.key && one.key === other.key,
  (one, other) => !hasOtherKey(one, other) && one.content === other.content,
];
/** Whether `stored` is the new line as the server has stored it, perhaps with more fields. */
const isStoredAs: IsSame = (line, stored) =>
  !!line.name &&
  !hasOtherKey(line, stored) &&
  Object.entries(line.fields).every(([name, text]) => stored.fields[name] === text);
/** How an edited line is found again: by its name, else by its amount. */
const EDITED: IsSame[] = [
  ...EQUAL,
  (one, other) => !hasOtherKey(one, other) && !!one.name && one.name === other.name,
  (one, other) => !hasOtherKey(one, other) && !!one.value && one.value === other.value,
];

/** The places of the lines of `list` in `other`, by their places in `list`. */
function placesIn(list: readonly Line[], other: readonly Line[], rules: readonly IsSame[]): Map<number, number> {
  const places = new Map<number, number>();
  const taken = new Set<number>();
  for (const isSame of rules)
    for (const [i, line] of list.entries()) {
      const place = places.has(i) ? -1 : other.findIndex((one, j) => !taken.has(j) && isSame(line, one));
      if (place < 0) continue;
      places.set(i, place);
      taken.add(place);
    }
  return places;
}

/** Whether others have changed a single value, and the user has changed it to something else. */
export function valuesClash(edited: unknown, before: unknown, now: unknown): boolean {
  const [own, old, latest] = [edited, before, now].map(write);
  // If both have changed a boolean, they agree.
  return typeof edited !== 'boolean' && own !== old && latest !== old && own !== latest;
}

const inverted = (places: ReadonlyMap<number, number>): Map<number, number> =>
  new Map([...places].map(([from, to]) => [to, from]));

/** Whether something identifies each line. Installments, for example, only have amounts, and can't be merged. */
export const hasNamedLines = (list: unknown): list is unknown[] =>
  Array.isArray(list) && list.map(read).every(({ key, name }) => key || name);

/**
 * Merges the user's edits since `before` into the list as it is `now`. Lines that either side has added, changed or
 * removed stay so. If both have changed the same line, the user's edit counts, and the line's name is added to
 * `clashes`.
 */
export function mergedLines<T>(
  edited: readonly T[],
  before: readonly T[],
  now: readonly T[],
  clashes: Clash[] = [],
): T[] {
  if (!differ(now, before)) return [...edited];
  const [mine, old, theirs] = [edited.map(read), before.map(read), now.map(read)] as const;
  const [oldInMine, oldInTheirs] = [placesIn(old, mine, EDITED), placesIn(old, theirs, EDITED)];
  const [mineInOld, theirsInOld] = [inverted(oldInMine), inverted(oldInTheirs)];
  const partners = new Map([...oldInMine].map(([place, i]) => [i, oldInTheirs.get(place)]));
  // Both may have added the same line, or a retry finds what the first try has stored.
  const added = [...theirs.keys()].filter((j) => !theirsInOld.has(j));
  const addedByMe = [...mine.keys()].filter((i) => !mineInOld.has(i));
  const twice = placesIn(
    addedByMe.map((i) => mine[i]!),
    added.map((j) => theirs[j]!),
    [...EQUAL, isStoredAs],
  );
  for (const [i, j] of twice) partners.set(addedByMe[i]!, added[j]!);
  const mineOfTheirs = new Map([...partners].flatMap(([i, j]) => (j === undefined ? [] : [[j, i] as const])));

  const isChanged = (line: Line, place: number | undefined): boolean =>
    place === undefined || line.isRemoved || line.content !== old[place]!.content;
  const clash = (line: Line): void => void clashes.push(line.name);

  /** The lines that stay, with their places in both lists. */
  const kept: { line: T; i: number | undefined; j: number | undefined }[] = [];
  for (const [j, line] of theirs.entries()) {
    const [i, place] = [mineOfTheirs.get(j), theirsInOld.get(j)];
    const own = i === undefined ? undefined : mine[i]!;
    const isTheirs = isChanged(line, place);
    if (!own) {
      if (place === undefined) kept.push({ line: now[j]!, i, j });
      else if (isTheirs) clash(line);
      continue;
    }
    const origin = mineInOld.get(i!);
    const isSame = own.content === line.content || (origin === undefined && isStoredAs(own, line));
    const isMine = isChanged(own, origin) && (own.isRemoved || !isSame);
    if (isMine && isTheirs) clash(line);
    kept.push({ line: isMine ? edited[i!]! : now[j]!, i, j });
  }
  const ownOnly = [...mine.entries()].filter(([i, line]) => {
    const place = mineInOld.get(i);
    if (partners.get(i) !== undefined || (place !== undefined && (line.isRemoved || !isChanged(line, place))))
      return false;
    if (place !== undefined) clash(line);
    return true;
  });

  const common = [...mineInOld].sort(([one], [other]) => one - other).map(([, place]) => place);
  const hasMoved = common.some((place, i) => i > 0 && place < common[i - 1]!);
  const own = ownOnly.map(([i]) => ({ line: edited[i]!, i, j: undefined }));
  const merged = hasMoved
    ? inserted(
        [...kept.filter(({ i }) => i !== undefined), ...own].sort((one, other) => one.i! - other.i!),
        kept.filter(({ i }) => i === undefined),
        'j',
      )
    : inserted(kept, own, 'i');
  const isNumbered = !!edited.length && edited.every((line, i) => (line as Members)['position'] === i + 1);
  return merged.map(({ line }, i) => (isNumbered ? { ...line, position: i + 1 } : line));
}

/** Puts lines of one list where they stand there: before the next line that both lists have, else at the end. */
function inserted<T extends { i: number | undefined; j: number | undefined }>(
  lines: readonly T[],
  added: readonly T[],
  order: 'i' | 'j',
): T[] {
  const list = [...lines];
  for (const line of added) {
    const next = lines
      .filter((other) => other[order] !== undefined && other[order] > line[order]!)
      .sort((one, other) => one[order]! - other[order]!)[0];
    list.splice(next ? list.indexOf(next) : list.length, 0, line);
  }
  return list;
}
