/*
 * Checks how rows get their pixel positions and group headings, and how a scrolled view finds its
 * place again when the rows change. Keys such as "a1" serve as rows, and their first letter is the
 * group. Each layout gets new sizes unless a test passes some.
 */
import { followRows } from './list-view';
import { RowLayout, RowSizes } from './row-layout';

const sizes = (): RowSizes => Object.assign(new RowSizes(), { estimate: 50, heading: 20 });
const layoutOf = (keys: string[], known = sizes()): RowLayout<string> =>
  new RowLayout(
    keys,
    (key) => key,
    (key) => key[0]!,
    known,
  );

describe('row layout', () => {
  it('places rows below their headings, before and after measuring', () => {
    const layout = layoutOf(['a1', 'a2', 'b1', 'b2']);
    expect([0, 1, 2, 3, 4].map((index) => layout.top(index))).toEqual([20, 70, 140, 190, 240]);
    // Nothing was known before, so the estimate becomes 80 and the heading 30: "b1" starts at 30 +
    // 80 + 80 + 30 = 220.
    layout.learn([{ key: 'a2', index: 1, height: 80 }], 30);
    // The first measured row also gives the estimate for the others.
    expect([0, 1, 2, 3, 4].map((index) => layout.top(index))).toEqual([30, 110, 220, 300, 380]);
    expect([0, 29, 110, 189, 190, 220, 1000].map((distance) => layout.at(distance))).toEqual([0, 0, 1, 1, 2, 2, 3]);
  });

  it('keeps a renamed row in its group', () => {
    const layout = layoutOf(['a1', 'x2', 'a3', 'b1']);
    expect([0, 1, 2, 3].map((index) => layout.heading(index))).toEqual(['a', 'a', 'a', 'b']);
  });
});

describe('a view of changed rows', () => {
  const before = layoutOf(['a1', 'a2', 'a3', 'a4', 'a5']);
  // "a3" is partly scrolled out, 7 pixels above the edge. It must keep that offset, or pass it to
  // the row that replaces it.
  const view = { first: 1, last: 4, held: { key: 'a3', index: 2, top: -7 } };

  it.each([
    ['rows above', ['a0', 'a00', 'a1', 'a2', 'a3', 'a4'], 'a3', 4],
    ['the held row gone', ['a1', 'a2', 'a4', 'a5'], 'a4', 2],
    ['everything below gone', ['a1', 'a2'], 'a2', 1],
  ])('holds a row with %s', (_, keys, key, index) => {
    const after = followRows(view, before, layoutOf(keys));
    expect(after.held).toEqual({ key, index, top: -7 });
    expect(after.first <= index && index < after.last).toBe(true);
  });

  it('starts at the top when none of the old rows is left', () => {
    expect(followRows(view, before, layoutOf(['z1', 'z2']))).toEqual({ first: 0, last: 2 });
  });
});
