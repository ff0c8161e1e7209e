/*
 * Checks the merge of three states of a record: as the user has edited it, as it was before, and
 * as it is now. Values the user left alone follow the current state, while the user's own changes
 * win.
 */
import { editedGroups, editedOver, editsOf } from './edited-over';

it('keeps the user’s changes and takes all other values from the current record', () => {
  const before = { rent: 0, tax: 10, people: ['Ana'] };
  const [edited, now] = [
    { ...before, rent: 300 },
    { ...before, rent: 520, tax: 50, people: ['Ana', 'Bia'] },
  ];
  // Both have changed the rent from 0, to 300 and to 520, so 300 stays. Only others have changed
  // the tax.
  expect(editedOver(edited, before, now)).toEqual({ ...now, rent: 300 });
  expect(editsOf(edited, before)).toEqual({ rent: 300 });
  // The server's answer may contain only some properties.
  expect(editedOver(edited, before, { rent: 520, tax: 50 })).toEqual({ ...before, rent: 300, tax: 50 });
  // `b` is the same before and after the user's edit, so it becomes 3. `c` isn't among the given
  // groups and is left out.
  expect(editedGroups({ a: edited, b: 1 }, { a: before, b: 1, c: 2 }, { a: now, b: 3, c: 4 })).toEqual({
    a: { ...now, rent: 300 },
    b: 3,
  });
});

it('merges lists line by line, except for those whose lines nothing identifies', () => {
  // The parts have neither a key nor a name, so the user's whole list replaces the current one.
  const before = { tags: ['a'], parts: [{ value: 50 }, { value: 50 }], name: 'x' };
  const edited = { ...before, tags: ['a', 'b'], parts: [{ value: 100 }] };
  const now = { tags: ['a', 'c'], parts: [{ value: 30 }, { value: 70 }], name: 'y' };
  expect(editedOver(edited, before, now)).toEqual({ tags: ['a', 'c', 'b'], parts: [{ value: 100 }], name: 'y' });
  expect(editedGroups({ tags: ['a', 'b'] }, before, now)).toEqual({ tags: ['a', 'c', 'b'] });
});
