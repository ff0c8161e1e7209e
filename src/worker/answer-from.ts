export type Road = 'cache' | 'network' | 'none';

/** The file's name has a hash of its content, so the file never changes. */
export const isNamedByContent = (path: string): boolean => /-[\w-]{8}\.\w+$/.test(path);

/**
 * Where a request is answered: from the cache, from the network first, or not by this worker ("none"), as requests to
 * the services.
 */
export function answerFrom(path: string, isNavigation: boolean, files: readonly string[]): Road {
  if (isNavigation) return path === '' || path === 'index.html' ? 'network' : 'none';
  if (!files.includes(path)) return 'none';
  return isNamedByContent(path) ? 'cache' : 'network';
}
