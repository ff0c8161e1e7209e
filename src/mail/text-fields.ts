import { plainToHtml } from '#core/markup/escape-html';
import { wordsOf } from '#core/markup/words-of';

/** A field's name between its braces: "{{proprietario.nome}}". */
const FIELD = /\{\{([^{}<>\n]+)\}\}/g;

/** The fields that stand in texts, without their braces. */
export const fieldsIn = (...texts: readonly string[]): string[] => [
  ...new Set([...texts.join('\n').matchAll(FIELD)].map(([, field]) => wordsOf(field!))),
];

/** Puts values in place of fields. A field without a value stays; `blank` says what becomes of an empty one. */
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
