/** Returns a function that caches what it reads, for lists whose rows refer to the same users and records. */
export function readsOnce(): <T>(key: string, read: () => T) => T {
  const known = new Map<string, unknown>();
  return <T>(key: string, read: () => T) => {
    if (!known.has(key)) known.set(key, read());
    return known.get(key) as T;
  };
}
