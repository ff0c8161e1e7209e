/*
 * Merges a user's edits into a record that others have changed meanwhile, and checks which edits
 * count as having lists.
 */
import type { CustomField, FieldGroups } from './custom-field';
import { hasLists, mergedEdits } from './merged-edits';

const phones = (...numbers: string[]): FieldGroups => ({
  contact: [[{ field_id: 'phone', name: 'phone', value: numbers.map((number) => ({ number })) } as CustomField]],
});

it('keeps the phones, tags and features that others have added', () => {
  const before = { name: 'A', tags: null, fields: phones('1'), features: { inside: [{ db_id: 1 }] } };
  const edits = { name: 'B', tags: ['vip'], fields: phones('1', '2'), features: { inside: [] } };
  const features = { inside: [{ db_id: 1 }, { db_id: 2 }], outside: [{ db_id: 3 }] };
  const now = { name: 'C', tags: ['rent'], fields: phones('3', '1'), features };
  // Entries of the latest record come first, then the user's additions: phones 3 and 1, then 2.
  // Feature 1 goes because the user removed it, while 2 and the group "outside" stay.
  expect(mergedEdits(edits, before, now)).toEqual({
    name: 'B',
    tags: ['rent', 'vip'],
    fields: phones('3', '1', '2'),
    features: { inside: [{ db_id: 2 }], outside: [{ db_id: 3 }] },
  });
  expect([edits, { name: 'B' }, { fields: phones('1') }].map(hasLists)).toEqual([true, false, true]);
});
