/**
 * After a release the server no longer has the files of a page that was opened before it, and only a fresh
 * start brings the new ones. Tells whether that is so, and then starts afresh, unless typed text would be lost:
 * not every browser asks before that, and the person may want to save it first.
 */
export async function startAfreshAfterRelease(): Promise<boolean> {
  const running = document.querySelector('script[type=module][src*=main]')?.getAttribute('src');
  const newest = await fetch('./', { cache: 'no-store' })
    .then((reply) => (reply.ok ? reply.text() : ''))
    .catch(() => '');
  // Without a connection, or behind a network's own sign-in page, nothing is known.
  if (!running || !newest.includes('<kavori-root') || newest.includes(running)) return false;
  if (dispatchEvent(new Event('beforeunload', { cancelable: true }))) location.reload();
  return true;
}
