/**
 * Reloads the page if there is a newer release: the server no longer has the files that this page may still load.
 * Resolves to whether there is one. If a form has unsaved text, the page is not reloaded: not every browser asks before
 * it discards the text, and the user may want to save it first.
 */
export async function reloadAfterRelease(): Promise<boolean> {
  const running = document.querySelector('script[type=module][src*=main]')?.getAttribute('src');
  const newest = await fetch('./', { cache: 'no-store' })
    .then((reply) => (reply.ok ? reply.text() : ''))
    .catch(() => '');
  // Without a connection, or behind the sign-in page of a public network, the answer is unknown.
  if (!running || !newest.includes('<kavori-root') || newest.includes(running)) return false;
  if (dispatchEvent(new Event('beforeunload', { cancelable: true }))) location.reload();
  return true;
}
