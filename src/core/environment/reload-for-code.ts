import { DestroyRef, inject } from '@angular/core';

/**
 * Call this after the page's code could not be loaded. Reloads the page if nothing else helps: if there is a newer
 * release, because the server no longer has the files that this page may still load, or if it `failedBefore`, because
 * some browsers never ask again for a file that failed. Resolves to the reason, as a translation key, or to undefined if
 * the user should try again. If a form has unsaved text, the page is not reloaded: not every browser asks before it
 * discards the text, and the user may want to save it first.
 */
export async function reloadForCode(failedBefore: boolean): Promise<'new_release' | 'reload_to_go_on' | undefined> {
  const running = document.querySelector('script[type=module][src*=main]')?.getAttribute('src');
  const newest = await fetch('./', { cache: 'no-store' })
    .then((reply) => (reply.ok ? reply.text() : ''))
    .catch(() => '');
  // Without a connection, or behind the sign-in page of a public network, the answer is unknown.
  if (!running || !newest.includes('<kavori-root')) return undefined;
  const isNewer = !newest.includes(running);
  if (!isNewer && !failedBefore) return undefined;
  if (dispatchEvent(new Event('beforeunload', { cancelable: true }))) location.reload();
  return isNewer ? 'new_release' : 'reload_to_go_on';
}

/** While there is unsent text, the app doesn't reload itself. Users who close the window aren't asked. */
export function keepFromReload(hasText: () => boolean): void {
  const keep = (event: Event): void => {
    if (!event.isTrusted && hasText()) event.preventDefault();
  };
  addEventListener('beforeunload', keep);
  inject(DestroyRef).onDestroy(() => removeEventListener('beforeunload', keep));
}
