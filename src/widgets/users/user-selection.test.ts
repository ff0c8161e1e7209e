/*
 * Checks the entries that togglePick adds, drops or marks, both for a plain selection and for a
 * team.
 */
import type { UserSelection } from '#core/user/user-team';
import { togglePick } from './user-selection';

const ana = { db_id: '1', fullname: 'Ana Martins', function: 'Corretora' };
const bruno: UserSelection = {
  db_id: '2',
  fullname: 'Bruno Nakamura',
  action: 'CREATE',
  created_at: '2026-03-01T12:00:00Z',
};

it('adds a user only once, even after removing them', () => {
  const picked = togglePick([bruno], ana, false);
  expect(picked).toEqual([
    bruno,
    { db_id: '1', fullname: 'Ana Martins', action: 'CREATE', created_at: expect.stringMatching(/Z$/) },
  ]);
  // The entry just added has `created_at`, so a second toggle drops it instead of marking it
  // DELETE.
  expect(togglePick(picked, ana, false)).toEqual([bruno]);
  // `pick` also copies `profile_image_url`, which is undefined for ana; toEqual ignores undefined
  // keys.
  expect(togglePick([], ana, true)).toEqual([
    { db_id: '1', name: 'Ana Martins', action: 'CREATE', function: 'Corretora' },
  ]);
});

it('only marks a stored member as removed, and leaves the given list unchanged', () => {
  const stored: UserSelection[] = [{ db_id: '1', name: 'Ana Martins' }];
  const out = togglePick(stored, ana, true);
  // Without `created_at` the entry counts as stored, so it stays in the list.
  expect(out).toEqual([{ db_id: '1', name: 'Ana Martins', action: 'DELETE' }]);
  expect(togglePick(out, ana, true)).toEqual([{ db_id: '1', name: 'Ana Martins', action: 'CREATE' }]);
  expect(stored).toEqual([{ db_id: '1', name: 'Ana Martins' }]);
});
