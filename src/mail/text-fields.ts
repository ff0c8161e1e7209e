import { plainToHtml } from '#core/markup/escape-html';
import { wordsOf } from '#core/markup/words-of';

/** A field of a template, such as "{{proprietario.nome}}". */
const FIELD = /\{\{([^{}<>\n]+)\}\}/g;

/** The names of the fields in these texts, without their braces. */
export const fieldsIn = (...texts: readonly string[]): string[] => [
  ...new Set([...texts.join('\n').matchAll(FIELD)].map(([, field]) => wordsOf(field!))),
];

/** Replaces fields with their values. Unknown fields stay; `blank` returns the text for a field with an empty value. */
export function fillFields(
  text: string,
  values: Readonly<Record<string, string>>,
  markup: boolean,
  blank = (field: string): string => field,
): string {
  return text.replace(FIELD, (field, inner: string) => {
    const name = wordsOf(inner);
    const value = Object.hasOwn(values, name) ? values[name] : undefined;
    if (!value) return value === undefined ? field : blank(field);
    return markup ? plainToHtml(value) : value;
  });
}
