const SENTENCES: Record<string, string> = {
  full: 'The disk is full: nothing more can be stored. Free some space; what was refused can then be tried again.',
  closed: 'The data folder can’t be written to. Allow writing there, or choose another folder with KAVORI_DATA.',
};
/** Primary result codes of SQLite and error codes of the file system. */
const CAUSES = new Map<unknown, keyof typeof SENTENCES>([
  [13, 'full'],
  ['ENOSPC', 'full'],
  [8, 'closed'],
  [14, 'closed'],
  ['EACCES', 'closed'],
  ['EPERM', 'closed'],
  ['EROFS', 'closed'],
]);

/** SQLite's code for a file that another process has locked. */
export const isBusy = (error: unknown): boolean => ((error as { errcode?: number }).errcode ?? 0) % 256 === 5;

export class FolderInUse extends Error {
  constructor(folder: string) {
    super(`Kavori is already running with the data in ${folder}. Stop it, or choose another folder with KAVORI_DATA.`);
  }
}

/** Returns what to do if the data can't be written. Undefined for all other errors. */
export function storageFault(error: unknown): string | undefined {
  if (error instanceof FolderInUse) return error.message;
  const { errcode, code, syscall } = (error ?? {}) as { errcode?: number; code?: string; syscall?: string };
  // Node reports ENOENT when it can't create a folder on a read-only file system.
  const file = code === 'ENOENT' && syscall === 'mkdir' ? 'EROFS' : code;
  const cause = CAUSES.get(errcode === undefined ? file : errcode & 0xff);
  return cause && SENTENCES[cause];
}

export function logFault(error: unknown): void {
  console.error(storageFault(error) ?? error);
}
