/** The languages in which records may name their country; the first is that of what we store now. */
const LANGUAGES = ['pt-BR', 'en-US', 'pt-PT'] as const;
const names = new Map<string, Intl.DisplayNames>();

/** A country's name, "Brasil" for "BR". Records hold it as our services know it, forms show it in the reader's language. */
export function countryName(code: string, language: string = LANGUAGES[0]): string {
  const known = names.get(language) ?? new Intl.DisplayNames(language, { type: 'region' });
  names.set(language, known);
  return known.of(code.toUpperCase()) ?? code;
}

/** Whether a record's country is the one with this code, whatever the language that it is named in. */
export function isCountry(stored: string, code: string): boolean {
  const name = stored.trim().toLowerCase();
  return (
    name === code.toLowerCase() || LANGUAGES.some((language) => countryName(code, language).toLowerCase() === name)
  );
}
