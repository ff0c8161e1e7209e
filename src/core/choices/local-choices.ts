/** How long a stored choice holds: one run of the app, one agency, one user, or as long as the device. */
export type Lasting = 'run' | 'agency' | 'user' | 'device';

export interface LocalChoice<T> {
  readonly key: string;
  readonly lasting: Lasting;
  readonly read: (text: string) => T;
  readonly write: (value: T) => string;
}

/** Beside each choice stands how long it lasts, because the code that declares it may not have loaded when it must go. */
const LASTING = 'lasting:';
const ORDER: readonly Lasting[] = ['run', 'agency', 'user', 'device'];

/** Declares a text in local storage. Keys are messages between screens, so each is declared once, by its owner. */
export function textChoice(key: string, lasting: Lasting): LocalChoice<string> {
  return { key, lasting, read: (text) => text, write: (value) => value };
}

/** Declares a record in local storage, kept as JSON. */
export function recordChoice<T>(key: string, lasting: Lasting): LocalChoice<T> {
  return { key, lasting, read: (text) => JSON.parse(text) as T, write: (value) => JSON.stringify(value) };
}

/** The stored value; nothing when it is unset, empty or can't be read. */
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
 * Clears what doesn't outlast the moment: at start-up what held for one run, and before an agency
 * or a user is left also what was chosen there.
 */
export function resetLocalChoices(leaving: Exclude<Lasting, 'device'> = 'run'): void {
  const last = ORDER.indexOf(leaving);
  for (const mark of Object.keys(localStorage)) {
    if (!mark.startsWith(LASTING) || ORDER.indexOf(localStorage.getItem(mark) as Lasting) > last) continue;
    localStorage.removeItem(mark.slice(LASTING.length));
    localStorage.removeItem(mark);
  }
}
