import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { UserProfile } from '#core/user/user-profile';

const known = new Map<string, Record<string, string>>();

/** The client's own texts, so that files have the same headings as the screen. */
function textsIn(language: 'pt' | 'en'): Record<string, string> {
  let texts = known.get(language);
  if (!texts) {
    const folder = join(import.meta.dirname, '../../../src');
    const files = globSync(`**/*.${language}.json`, { cwd: folder });
    texts = Object.assign(
      {},
      ...files.map((file) => JSON.parse(readFileSync(join(folder, file), 'utf8')) as object),
    ) as Record<string, string>;
    known.set(language, texts);
  }
  return texts;
}

/** Translates headings into the user's language. Months are written as numbers, and unknown words stay as they are. */
export function headingsFor({ regional_settings }: Pick<UserProfile, 'regional_settings'>): (name: string) => string {
  const texts = textsIn(regional_settings?.language.startsWith('en') ? 'en' : 'pt');
  return (name) => (Object.hasOwn(texts, name) ? texts[name]! : name.replace(/^(\d\d)_(\d{4})$/, '$1/$2'));
}
