/**
 * After a release the server no longer has the files of a page that was opened before it, and only a fresh
 * start brings the new ones. Tells whether that is so, and then starts afresh; the browser asks first where
 * typed text would be lost.
 */
export async function startAfreshAfterRelease(): Promise<boolean> {
  const running = document.querySelector('script[type=module][src*=main]')?.getAttribute('src');
  const newest = await fetch('./', { cache: 'no-store' })
    .then((reply) => (reply.ok ? reply.text() : ''))
    .catch(() => '');
  // Without a connection, or behind a network's own sign-in page, nothing is known.
  if (!running || !newest.includes('<kavori-root') || newest.includes(running)) return false;
  location.reload();
  return true;
}
