/** A field that can be searched. */
export interface SearchField<Key extends string = string> {
  /** Null searches all fields. It has no row; Enter uses it when no row is chosen. */
  value: Key | null;
  /** A translation key. */
  display_value?: string;
  /** The server's suggestions for the typed text. Without them the row offers the typed text itself. */
  references?: readonly string[];
}

export interface FieldSearch<Key extends string = string> {
  field: Key | null;
  text: string;
}

export interface SuggestionRow<Key extends string = string> {
  /** The index of the field and of its suggestion, such as "2-0". */
  id: string;
  field: SearchField<Key>;
  /** Undefined if the server has no suggestion for the field. */
  text: string | undefined;
}

export function suggestionRows<Key extends string>(
  fields: readonly SearchField<Key>[],
  typed: string,
): SuggestionRow<Key>[] {
  return fields.flatMap((field, index) => {
    const texts = field.references ?? [typed];
    return (texts.length ? texts : [undefined]).map((text, place) => ({ id: `${index}-${place}`, field, text }));
  });
}

/** The next or previous row that can be chosen. Continues at the other end. */
export function rowBeside(rows: readonly SuggestionRow[], id: string | undefined, step: 1 | -1): string | undefined {
  const usable = rows.filter(({ text }) => text !== undefined);
  const at = usable.findIndex((row) => row.id === id);
  return usable.at(at < 0 ? Math.min(step, 0) : (at + step) % usable.length)?.id;
}

/** The part after the last colon: of "name: Ana" only "Ana" is shown after each field's name. */
export function searchFormater(text: string): string {
  return text.slice(text.lastIndexOf(':') + 1);
}
