/*
 * Checks how two users' edits of the same list are merged, given the lines that both started from.
 * A table of short texts, which a small parser turns into records, covers added, changed, removed
 * and moved lines and the names reported as clashes. The later cases build their lines directly,
 * because they need members that the short texts can't express, such as removal marks or
 * positions.
 */
import { mergedLines } from './merged-lines';

type Sketch = (string | object)[];
/** "Rent 2600" is a line without a key, "7 Rent 2600" one with the key 7. */
const lines = (list: Sketch): object[] =>
  list.map((line) => {
    if (typeof line === 'object') return line;
    // Only the last number is the value: "Fee 05/26 5" has the description "Fee 05/26" and the
    // value 5.
    const [, db_id, description, value] = /^(?:(\d+) )?(.*) (-?\d+)$/.exec(line)!;
    return { ...(db_id && { db_id }), description, value: Number(value) };
  });

// Their lines come first, and mine go before the next line that both lists have, or else to the
// end: "Water 8" stands before "Fee 5" if both are new. A renamed line is found by its value, as
// "Fees 5" is for "Fee 5". Rows without a last list expect no clash.
it.each<[string, before: Sketch, mine: Sketch, theirs: Sketch, merged: Sketch, clashes?: string[]]>([
  ['both add one', ['Rent 9'], ['Rent 9', 'Fee 5'], ['Rent 9', 'Water 8'], ['Rent 9', 'Water 8', 'Fee 5']],
  ['both add one to nothing', [], ['Fee 5'], ['Water 8'], ['Water 8', 'Fee 5']],
  ['both add the same', ['Rent 9'], ['Rent 9', 'Fee 5'], ['Rent 9', 'Fee 5'], ['Rent 9', 'Fee 5']],
  ['a retry finds what it has stored', [], ['Fee 5'], ['3 Fee 5', '4 Water 8'], ['3 Fee 5', '4 Water 8']],
  ['a second charge alike', ['Fee 5'], ['Fee 5', 'Fee 5'], ['Fee 5', 'Water 8'], ['Fee 5', 'Water 8', 'Fee 5']],
  ['each changes another', ['Rent 9', 'Fee 5'], ['Rent 10', 'Fee 5'], ['Rent 9', 'Fee 6'], ['Rent 10', 'Fee 6']],
  ['one renames, one adds', ['Fee 5'], ['Fees 5'], ['Fee 5', 'Water 8'], ['Fees 5', 'Water 8']],
  ['one removes, one adds', ['Rent 9', 'Fee 5'], ['Rent 9'], ['Rent 9', 'Fee 5', 'Water 8'], ['Rent 9', 'Water 8']],
  ['they remove, I add', ['Rent 9', 'Fee 5'], ['Rent 9', 'Fee 5', 'Water 8'], ['Rent 9'], ['Rent 9', 'Water 8']],
  ['each removes another', ['Rent 9', 'Fee 5'], ['Rent 9'], ['Fee 5'], []],
  ['both change one', ['Fee 5'], ['Fee 6'], ['Fee 7'], ['Fee 6'], ['Fee']],
  ['both change one alike', ['Fee 5'], ['Fee 6'], ['Fee 6'], ['Fee 6']],
  ['both rename one', ['Fee 5'], ['Fee May 5'], ['Fee 05/26 5'], ['Fee May 5'], ['Fee 05/26']],
  ['I remove what they change', ['Fee 5'], [], ['Fee 7'], [], ['Fee']],
  ['I change what they remove', ['Fee 5'], ['Fee 7'], [], ['Fee 7'], ['Fee']],
  ['keys find renamed lines', ['1 A 5', '2 B 5'], ['1 C 6', '2 B 5'], ['2 B 5', '1 A 5'], ['2 B 5', '1 C 6']],
  ['both add one contact', [], ['1 Ana 50'], ['1 Ana 60'], ['1 Ana 50'], ['Ana']],
  [
    'I move lines, they add one',
    ['1 A 1', '2 B 1'],
    ['2 B 1', '1 A 1'],
    ['1 A 1', '3 C 1', '2 B 1'],
    ['3 C 1', '2 B 1', '1 A 1'],
  ],
  [
    'I insert one, they append one',
    ['1 A 1', '2 B 1'],
    ['1 A 1', 'N 1', '2 B 1'],
    ['1 A 1', '2 B 1', '3 C 1'],
    ['1 A 1', 'N 1', '2 B 1', '3 C 1'],
  ],
])('%s', (_, before, mine, theirs, merged, clashes = []) => {
  const told: string[] = [];
  expect(mergedLines(lines(mine), lines(before), lines(theirs), told)).toEqual(lines(merged));
  expect(told).toEqual(clashes);
});

it('sends marks for removed lines only while the line exists', () => {
  const [old, gone] = [
    { id: '1', name: 'A' },
    { id: '1', name: 'A', action: 'DELETE' },
  ];
  // `action` isn't part of the content that is compared, so the mark itself must count as the
  // user's change, or the stored line would replace it.
  expect(mergedLines([gone], [old], [old, { id: '2', name: 'B' }])).toEqual([gone, { id: '2', name: 'B' }]);
  // The line no longer exists in the current list, so there is nothing left to remove and the mark
  // is dropped.
  expect(mergedLines([gone], [old], [])).toEqual([]);
});

it('leaves the list as the user has edited it if nobody else has changed it', () => {
  const link = (contact_id: number): object => ({ id: 1, contact_id, name: 'A' });
  // `contact_id` identifies a line before `id` does, so these links have different keys despite
  // their equal `id` and name.
  expect(mergedLines([link(8)], [link(7)], [link(7)])).toEqual([link(8)]);
});

it('finds a new line to which the server has added fields', () => {
  const [file, stored] = [
    { name: 'a.pdf', url: '/a' },
    { name: 'a.pdf', url: '/a', size: '9 kB' },
  ];
  const clashes: string[] = [];
  // Each field of the new line has the same value in the stored one, so both count as one line,
  // and the stored version with its size is kept.
  expect(mergedLines([file], [], [stored], clashes)).toEqual([stored]);
  expect(clashes).toEqual([]);
  // With another address the lines differ, so both stay.
  expect(mergedLines([file], [], [{ ...stored, url: '/b' }])).toHaveLength(2);
});

it('numbers lines again that have their place as position', () => {
  const signers = (...names: string[]): object[] => names.map((name, i) => ({ signer: { name }, position: i + 1 }));
  const clashes: string[] = [];
  // Positions aren't compared, so swapping A and B changes no line's content and causes no clash.
  // The edited list is numbered 1, 2, so the merged one is numbered 1, 2, 3.
  expect(mergedLines(signers('B', 'A'), signers('A', 'B'), signers('A', 'B', 'C'), clashes)).toEqual(
    signers('B', 'A', 'C'),
  );
  expect(clashes).toEqual([]);
});

it('merges tags and addresses', () => {
  // A plain text is its own key: "old" goes because the user has removed it, and "rent" and "sale"
  // are added from either side.
  expect(mergedLines(['vip', 'sale'], ['vip', 'old'], ['vip', 'old', 'rent'])).toEqual(['vip', 'rent', 'sale']);
});
