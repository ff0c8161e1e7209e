/*
 * Drives the real browser history and checks the address after a page renames itself in the middle
 * of a "back". In the first test another page follows, so the new address must not reach the
 * browser; in the second only an overlay closes, so it must.
 */
import { TestBed } from '@angular/core/testing';
import { BrowserHistory } from './browser-history';

it('keeps the browser’s address when a page changes its own while it is left', async () => {
  const history = TestBed.inject<BrowserHistory<string>>(BrowserHistory);
  const shown: (string | undefined)[] = [];
  const arrival = (): Promise<void> => vi.waitUntil(() => shown.length > 0).then(() => undefined);
  history.start({
    closeTop: () => Promise.resolve('none'),
    mayLeave: () => {
      // A record has just arrived, and the page takes its code into its address.
      history.rename('details of 7', 'details/7');
      return true;
    },
    show: (view) => shown.push(view),
  });
  history.replace('list', 'list');
  history.push('details', 'details');
  globalThis.history.back();
  await arrival();
  expect([shown, location.hash]).toEqual([['list'], '#/list']);

  // Without this, the next wait would end at once on the view from the first round.
  shown.length = 0;
  history.push('other', 'other');
  globalThis.history.back();
  await arrival();
  expect([shown, location.hash]).toEqual([['list'], '#/list']);
});

it('renames the page while "back" closes the overlay above it', async () => {
  const history = TestBed.inject<BrowserHistory<string>>(BrowserHistory);
  let above = true;
  history.start({
    closeTop: async () => {
      if (!above) return 'none';
      above = false;
      history.rename('home', 'home/plain');
      return 'closed';
    },
    mayLeave: () => true,
    show: () => undefined,
  });
  history.replace('home', 'home/with-form');
  // The overlay's entry repeats the page's view, so "back" stays on the same page and the rename
  // goes straight to the browser's current entry.
  history.overlayOpened();
  globalThis.history.back();
  await vi.waitUntil(() => !above);
  expect(location.hash).toBe('#/home/plain');
});
