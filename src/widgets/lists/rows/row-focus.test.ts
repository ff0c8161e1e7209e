/*
 * Checks which row `RowFocus` reveals when the focused row vanishes from the layout, using a stub
 * window that draws nothing.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { RowKey } from '../paged-list';
import type { ListWindow } from './list-window';
import { RowFocus } from './row-focus';
import type { RowLayout } from './row-layout';

const layoutOf = (keys: string): RowLayout<string> =>
  ({ keys: [...keys], size: keys.length, indexOf: (key: string) => keys.indexOf(key) }) as unknown as RowLayout<string>;

it.each([
  ['the next row', 'abde', 2],
  ['the last row, when it was the last', 'ab', 1],
  ['the next row, also where those above have gone, too', 'defg', 0],
])('hands the focus of a deleted row on to %s', (_, left, index) => {
  // The first tick must run while c is present, to record its index 2 and the old keys. With
  // `defg` left, the next old key d is now at 0; with `ab`, none follows, so 2 is capped to 1.
  const [layout, key] = [signal(layoutOf('abcdefg')), signal<RowKey | undefined>('c')];
  const list = { rows: () => [], reveal: vi.fn(), element: () => undefined };
  TestBed.runInInjectionContext(() => new RowFocus(layout, list as unknown as ListWindow<string>, key));
  TestBed.tick();
  layout.set(layoutOf(left));
  TestBed.tick();
  expect(list.reveal).toHaveBeenCalledWith(index);
});
