const SENTENCES: Record<string, string> = {
  full: 'The disk is full: nothing more can be stored. Free some space; what was refused can then be tried again.',
  closed: 'The data folder can’t be written to. Allow writing there, or choose another folder with KAVORI_DATA.',
};
/** SQLite's primary result codes, and those of the file system. */
const CAUSES = new Map<unknown, keyof typeof SENTENCES>([
  [13, 'full'],
  ['ENOSPC', 'full'],
  [8, 'closed'],
  [14, 'closed'],
  ['EACCES', 'closed'],
  ['EPERM', 'closed'],
  ['EROFS', 'closed'],
]);

/** What to do where the store can't be written; nothing for any other fault. */
export function storageFault(error: unknown): string | undefined {
  const { errcode, code, syscall } = (error ?? {}) as { errcode?: number; code?: string; syscall?: string };
  // Node tells so of a folder that it can't make in a place that is only to be read.
  const file = code === 'ENOENT' && syscall === 'mkdir' ? 'EROFS' : code;
  const cause = CAUSES.get(errcode === undefined ? file : errcode & 0xff);
  return cause && SENTENCES[cause];
}

export function logFault(error: unknown): void {
  console.error(storageFault(error) ?? error);
}
