import { effect, inject, untracked } from '@angular/core';
import { Navigation } from './navigation.service';
import { Screen } from './screen';

/** For a panel that covers its whole page: "back" closes the panel, and the page stays. */
export function coverPageWhile(covers: () => boolean, close: () => void): void {
  const navigation = inject(Navigation);
  if (inject(Screen, { optional: true })?.kind !== 'page') return;
  effect((onCleanup) => {
    if (covers()) onCleanup(untracked(() => navigation.coverPage(close)));
  });
}
