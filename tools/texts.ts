import { existsSync, globSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';

const LANGUAGES = ['en', 'pt'] as const;
const OUTPUT = '.generated/i18n';

export interface TextFile {
  name: string;
  texts: Record<string, string>;
}

/** Finds keys that lack a language or have two different texts. */
function textFaults(files: Record<string, TextFile[]>): string[] {
  const faults: string[] = [];
  const places = new Map<string, Map<string, TextFile>>();
  for (const [language, list] of Object.entries(files)) {
    const known = new Map<string, TextFile>();
    places.set(language, known);
    for (const file of list) {
      for (const [key, text] of Object.entries(file.texts)) {
        const other = known.get(key);
        if (other && other.texts[key] !== text) faults.push(`"${key}" says two things: ${other.name} and ${file.name}`);
        known.set(key, file);
      }
    }
  }
  for (const [language, known] of places) {
    for (const [other, there] of places) {
      for (const [key, file] of known)
        if (!there.has(key)) faults.push(`"${key}" of ${file.name} is missing in ${other} (it stands in ${language})`);
    }
  }
  return [...new Set(faults)];
}

const read = (language: string): TextFile[] =>
  globSync(`src/**/*.${language}.json`)
    .sort()
    .map((name) => ({ name, texts: JSON.parse(readFileSync(name, 'utf8')) as Record<string, string> }));

/** Reads the texts of all files, in both languages. */
export const readTexts = (): TextFile['texts'][] => LANGUAGES.flatMap(read).map(({ texts }) => texts);

/** Whether a text is probably a key: in lowercase, or with an underscore and no space. Many functions accept both. */
export const looksLikeKey = (text: string): boolean => /^[a-z][a-z\d -]*$|^[\w-]*_[\w-]*$/.test(text);

/** Merges the texts of all areas into one file for each language. */
export function mergeTexts(): void {
  const files = Object.fromEntries(LANGUAGES.map((language) => [language, read(language)]));
  const faults = textFaults(files);
  if (faults.length) throw new Error(`Faults in the texts:\n${faults.join('\n')}`);
  mkdirSync(OUTPUT, { recursive: true });
  for (const language of LANGUAGES) {
    const texts = Object.assign({}, ...files[language]!.map((file) => file.texts)) as Record<string, string>;
    const [name, content] = [`${OUTPUT}/${language}.json`, JSON.stringify(texts)];
    // Leave an unchanged file alone, because another step of the gate may be reading it.
    if (!existsSync(name) || readFileSync(name, 'utf8') !== content) writeFileSync(name, content);
  }
}

if (import.meta.main) mergeTexts();
