/** Plurals of translation keys: "property" gives "properties", "signature_and_sale" gives "signatures_and_sales". */
export const PluralizeWordUtils = {
  getWordPluralized(key: string): string {
    return /[^aeiou]y$/.test(key) ? `${key.slice(0, -1)}ies` : `${key}s`;
  },

  getCompoundWordPluralized(key: string): string {
    const at = key.indexOf('_and_');
    if (at < 0) return this.getWordPluralized(key);
    return this.getWordPluralized(key.slice(0, at)) + this.getWordPluralized(key.slice(at));
  },
};
