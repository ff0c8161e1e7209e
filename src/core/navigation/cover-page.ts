import { effect, inject, untracked } from '@angular/core';
import { Navigation } from './navigation.service';
import { Screen } from './screen';

/** For what looks like a page of its own but lies in one: going back leaves it, and not the page below. */
export function coverPageWhile(covers: () => boolean, close: () => void): void {
  const navigation = inject(Navigation);
  if (inject(Screen, { optional: true })?.kind !== 'page') return;
  effect((onCleanup) => {
    if (covers()) onCleanup(untracked(() => navigation.coverPage(close)));
  });
}
