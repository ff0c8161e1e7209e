/*
 * Checks the debounce with fake timers and a pause of 300 ms.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settledText } from './settled-text';

afterEach(() => vi.useRealTimers());

it('follows the typed text after a pause, but an emptied one at once', () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const typed = signal('');
  const settled = TestBed.runInInjectionContext(() => settledText(typed, 300));
  const after = (text: string, pause: number): string => {
    typed.set(text);
    // Runs the effect, which starts the timer; otherwise there would be nothing to advance.
    TestBed.tick();
    vi.advanceTimersByTime(pause);
    return settled();
  };
  // The calls build on each other: "an" restarts the pause of "a", so neither settles.
  expect([after('a', 299), after('an', 299), after('ana ', 300), after('ana b', 10), after(' ', 0)]).toEqual([
    '',
    '',
    'ana',
    'ana',
    '',
  ]);
});
