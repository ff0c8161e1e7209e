export type Road = 'cache' | 'network' | 'none';

/** Such a file never goes stale, and is the same in every release that has it. */
export const isNamedByContent = (path: string): boolean => /-[\w-]{8}\.\w+$/.test(path);

/** Whence a request is answered. Requests to the services pass by. */
export function answerFrom(path: string, isNavigation: boolean, files: readonly string[]): Road {
  if (isNavigation) return path === '' || path === 'index.html' ? 'network' : 'none';
  if (!files.includes(path)) return 'none';
  return isNamedByContent(path) ? 'cache' : 'network';
}
