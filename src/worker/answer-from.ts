export type Road = 'cache' | 'network' | 'none';

/** Whence a request is answered. Requests to the services pass by. */
export function answerFrom(path: string, isNavigation: boolean, files: readonly string[]): Road {
  if (isNavigation) return path === '' || path === 'index.html' ? 'network' : 'none';
  if (!files.includes(path)) return 'none';
  return /-[\w-]{8}\.\w+$/.test(path) ? 'cache' : 'network';
}
