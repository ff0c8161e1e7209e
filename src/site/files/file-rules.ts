import { readInstant } from '#core/dates/instant';
import { foldAccents } from '#core/texts/fold-accents';
import type { SiteFile } from './site-file';

/** The server also stores internal text files here. */
const HIDDEN_TYPES = ['text/plain', 'application/x-www-form-urlencoded;charset=UTF-8'];
/** The site finds these files by their names, so they can't be renamed or deleted. */
const PROTECTED = ['logo', 'logo-rodape', 'logo-interno', 'logo-interna', 'land', 'pin', 'imagem-principal', 'favicon'];

export type FileKind = 'image' | 'video' | 'pdf' | 'other';

export function kindOf(type: string): FileKind {
  if (type.includes('image')) return 'image';
  if (type.includes('video')) return 'video';
  return type.split('/')[1] === 'pdf' ? 'pdf' : 'other';
}

/** If users uploaded such a file, it would be public but missing in the list. */
export function isHidden({ type }: { type: string }): boolean {
  return HIDDEN_TYPES.includes(type);
}

/** The files that users see, the newest first. */
export function listedFiles(all: readonly SiteFile[]): SiteFile[] {
  return all
    .filter((file) => !isHidden(file))
    .map((file) => ({ file, time: readInstant(file.date)?.getTime() ?? 0 }))
    .sort((a, b) => b.time - a.time)
    .map(({ file }) => file);
}

export function checkProtectedFiles(names: readonly string[]): string[] {
  return names.filter((name) => PROTECTED.includes(name.split('.')[0]!));
}

/** The files whose name or title contains every typed word. */
export function searchFiles(files: readonly SiteFile[], text: string): readonly SiteFile[] {
  const words = foldAccents(text).split(/\s+/).filter(Boolean);
  if (!words.length) return files;
  return files.filter(({ name, metadata }) => {
    const known = foldAccents(`${name} ${metadata.title}`);
    return words.every((word) => known.includes(word));
  });
}

/** Both parts together are the full name. */
export function splitName(name: string): { file_name: string; file_extension: string } {
  const dot = name.lastIndexOf('.');
  const at = dot > 0 ? dot : name.length;
  return { file_name: name.slice(0, at), file_extension: name.slice(at) };
}

/**
 * Phones name every new photo "image.jpg". If several are picked together, all but the first get a number, so that none
 * replaces another.
 */
export function withOwnNames(picked: readonly File[], stored: ReadonlySet<string>): File[] {
  const taken = new Set([...stored, ...picked.map(({ name }) => name)]);
  const seen = new Set<string>();
  return picked.map((file) => {
    const { file_name, file_extension } = splitName(file.name);
    let { name } = file;
    for (let n = 2; seen.has(name) || (name !== file.name && taken.has(name)); n++)
      name = `${file_name} ${n}${file_extension}`;
    seen.add(name);
    return name === file.name ? file : new File([file], name, { type: file.type });
  });
}

export interface FileLine {
  /** The line's index identifies it, because adding a file moves all later ones. */
  place: number;
  files: readonly SiteFile[];
}

/** Splits the files into lines of this length. */
export function inLines(files: readonly SiteFile[], length: number): FileLine[] {
  return Array.from({ length: Math.ceil(files.length / length) }, (_, place) => ({
    place,
    files: files.slice(place * length, (place + 1) * length),
  }));
}
