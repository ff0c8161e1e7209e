/**
 * How long a stored choice is kept: for one run of the app, while the agency or the user stays the same, or for good.
 */
export type Lasting = 'run' | 'agency' | 'user' | 'device';

export interface LocalChoice<T> {
  readonly key: string;
  readonly lasting: Lasting;
  readonly read: (text: string) => T;
  readonly write: (value: T) => string;
}

/**
 * Prefix of the keys that store each choice's `Lasting`. `resetLocalChoices` reads it from there because the code that
 * declares a choice may not be loaded yet.
 */
const LASTING = 'lasting:';
const ORDER: readonly Lasting[] = ['run', 'agency', 'user', 'device'];

/** Declares a text in local storage. Several screens may read one key, so declare it once, in the area that owns it. */
export function textChoice(key: string, lasting: Lasting): LocalChoice<string> {
  return { key, lasting, read: (text) => text, write: (value) => value };
}

/** Declares a record in local storage, stored as JSON. */
export function recordChoice<T>(key: string, lasting: Lasting): LocalChoice<T> {
  return { key, lasting, read: (text) => JSON.parse(text) as T, write: (value) => JSON.stringify(value) };
}

/** Undefined when the value is missing, empty or invalid. */
export function readChoice<T>(choice: LocalChoice<T>): T | undefined {
  const text = localStorage.getItem(choice.key);
  if (!text) return undefined;
  try {
    return choice.read(text);
  } catch {
    return undefined;
  }
}

export function writeChoice<T>(choice: LocalChoice<T>, value: T): void {
  if (choice.lasting !== 'device') localStorage.setItem(LASTING + choice.key, choice.lasting);
  localStorage.setItem(choice.key, choice.write(value));
}

export function forgetChoice({ key }: Pick<LocalChoice<unknown>, 'key'>): void {
  localStorage.removeItem(key);
}

/**
 * Deletes the choices that end now: with 'run', at start-up, those of one run; with 'agency' or 'user' also the choices
 * made in that agency or by that user.
 */
export function resetLocalChoices(leaving: Exclude<Lasting, 'device'> = 'run'): void {
  const last = ORDER.indexOf(leaving);
  for (const mark of Object.keys(localStorage)) {
    if (!mark.startsWith(LASTING) || ORDER.indexOf(localStorage.getItem(mark) as Lasting) > last) continue;
    localStorage.removeItem(mark.slice(LASTING.length));
    localStorage.removeItem(mark);
  }
}
