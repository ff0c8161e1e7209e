const FOLDED: readonly [RegExp, string][] = [
  [/[\u00e0-\u00e6]/g, 'a'],
  [/[\u00e8-\u00eb]/g, 'e'],
  [/[\u00ec-\u00ef]/g, 'i'],
  [/[\u00f2-\u00f6]/g, 'o'],
  [/[\u00f9-\u00fc]/g, 'u'],
  [/\u00e7/g, 'c'],
  [/\u00f1/g, 'n'],
];

/** Lower case without accents, so that "Sao Joao" finds "São João". */
export function foldAccents(text: string): string {
  return FOLDED.reduce((folded, [letters, plain]) => folded.replace(letters, plain), text.toLowerCase());
}
