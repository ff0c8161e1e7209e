/** Languages in which stored records may name their country. New records use the first one. */
const LANGUAGES = ['pt-BR', 'en-US', 'pt-PT'] as const;
const names = new Map<string, Intl.DisplayNames>();

/** A country's name: "Brasil" for "BR". Records store the name in the default language; forms pass the user's. */
export function countryName(code: string, language: string = LANGUAGES[0]): string {
  const known = names.get(language) ?? new Intl.DisplayNames(language, { type: 'region' });
  names.set(language, known);
  return known.of(code.toUpperCase()) ?? code;
}

/** Whether the stored name means the country with this code, in any of the languages. */
export function isCountry(stored: string, code: string): boolean {
  const name = stored.trim().toLowerCase();
  return (
    name === code.toLowerCase() || LANGUAGES.some((language) => countryName(code, language).toLowerCase() === name)
  );
}
