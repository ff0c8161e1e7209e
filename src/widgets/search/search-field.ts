/** Something that a typed text can be looked for in. */
export interface SearchField<Key extends string = string> {
  /** Null searches everywhere: it has no row, and is what Enter does until a row is chosen. */
  value: Key | null;
  /** A translation key. */
  display_value?: string;
  /** What the server suggests for the text; a field without them is searched for the text itself. */
  references?: readonly string[];
}

export interface FieldSearch<Key extends string = string> {
  field: Key | null;
  text: string;
}

export interface SuggestionRow<Key extends string = string> {
  /** The place of the field and that of its suggestion: "2-0". */
  id: string;
  field: SearchField<Key>;
  /** Nothing where the server has nothing to suggest. */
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

/** The next row that can be chosen, or the one before; behind the last stands the first. */
export function rowBeside(rows: readonly SuggestionRow[], id: string | undefined, step: 1 | -1): string | undefined {
  const usable = rows.filter(({ text }) => text !== undefined);
  const at = usable.findIndex((row) => row.id === id);
  return usable.at(at < 0 ? Math.min(step, 0) : (at + step) % usable.length)?.id;
}

/** Whoever types "name: Ana" sees "Ana" behind each field's name. */
export function searchFormater(text: string): string {
  return text.slice(text.lastIndexOf(':') + 1);
}
