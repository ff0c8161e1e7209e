import { readInstant } from '#core/dates/instant';
import { foldAccents } from '#core/texts/fold-accents';
import type { SiteFile } from './site-file';

/** The store keeps notes of its own among the files. */
const HIDDEN_TYPES = ['text/plain', 'application/x-www-form-urlencoded;charset=UTF-8'];
/** The site finds these by their names. */
const PROTECTED = ['logo', 'logo-rodape', 'logo-interno', 'logo-interna', 'land', 'pin', 'imagem-principal', 'favicon'];

export type FileKind = 'image' | 'video' | 'pdf' | 'other';

export function kindOf(type: string): FileKind {
  if (type.includes('image')) return 'image';
  if (type.includes('video')) return 'video';
  return type.split('/')[1] === 'pdf' ? 'pdf' : 'other';
}

/** Sent by a person, such a file would be public and stand in no list. */
export function isHidden({ type }: { type: string }): boolean {
  return HIDDEN_TYPES.includes(type);
}

/** What people see of the store, the newest first. */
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

/** The files that have every typed word in their name or title. */
export function searchFiles(files: readonly SiteFile[], text: string): readonly SiteFile[] {
  const words = foldAccents(text).split(/\s+/).filter(Boolean);
  if (!words.length) return files;
  return files.filter(({ name, metadata }) => {
    const known = foldAccents(`${name} ${metadata.title}`);
    return words.every((word) => known.includes(word));
  });
}

/** Joined, the two give the name back. */
export function splitName(name: string): { file_name: string; file_extension: string } {
  const dot = name.lastIndexOf('.');
  const at = dot > 0 ? dot : name.length;
  return { file_name: name.slice(0, at), file_extension: name.slice(at) };
}

/** Phones call every new photo "image.jpg". Of those picked together, each after the first gets a number, or only the last would be kept. */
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
  /** Lines are known by their place, since one file more or less changes what stands in all that follow. */
  place: number;
  files: readonly SiteFile[];
}

/** The files in lines of so many. */
export function inLines(files: readonly SiteFile[], length: number): FileLine[] {
  return Array.from({ length: Math.ceil(files.length / length) }, (_, place) => ({
    place,
    files: files.slice(place * length, (place + 1) * length),
  }));
}
