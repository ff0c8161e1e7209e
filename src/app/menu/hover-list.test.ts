/*
 * Checks the pure functions behind the list beside the folded menu: its texts, its shift upwards,
 * its length and the area that keeps it open. The positions are made-up pixels with rows 48 high,
 * so no browser layout is needed.
 */
import { hoverTitles, isMouseInsidePopover, linesShown, rowsToMoveUp } from './hover-list';
import type { MenuPage } from './menu-table';

const page = (title: string, more: Partial<MenuPage> = {}): MenuPage => ({
  title,
  icon: '',
  ...more,
});

describe('the names beside the folded menu', () => {
  it('leave out entries that the user may not see', () => {
    const rule = { reference: 'lease', permission: 'lease_management' } as const;
    const group = page('group', { subPages: [page('leases', { rule }), page('contracts')] });
    expect(hoverTitles(page('contacts'), {}, false)).toEqual(['contacts']);
    // Only 'without_permission' hides an entry. The cases below show that administrators skip the
    // rule and that a missing rule hides nothing.
    expect(hoverTitles(group, { lease: { lease_management: 'without_permission' } }, false)).toEqual(['contracts']);
    expect(hoverTitles(group, { lease: { lease_management: 'without_permission' } }, true)).toEqual([
      'leases',
      'contracts',
    ]);
    expect(hoverTitles(group, { lease: { lease_management: 'read' } }, false)).toEqual(['leases', 'contracts']);
    expect(hoverTitles(group, {}, false)).toEqual(['leases', 'contracts']);
  });

  it('move up to stay beside the menu', () => {
    const menuBottom = 128 + 48 * 11; // ten rows and a free one
    const row = (place: number) => ({ y: 128 + 48 * (place - 1), height: 48 });
    // Eight titles from row 9 would end in row 16. Six rows higher they end in row 10, the last
    // one.
    expect(rowsToMoveUp(row(9), menuBottom, 8)).toBe(6);
    expect(rowsToMoveUp(row(3), menuBottom, 8)).toBe(0);
    expect(rowsToMoveUp(row(4), menuBottom, 8)).toBe(1);
    // One title overshoots by one row here, but a list moves up by at most its titles less one, so
    // 0.
    expect(rowsToMoveUp(row(11), menuBottom, 1)).toBe(0);
  });

  it('scroll if there are more than six agencies', () => {
    expect([linesShown(1, 0), linesShown(5, 0), linesShown(1, 2), linesShown(1, 7)]).toEqual([1, 5, 2, 6]);
  });

  it('stay while the pointer is on them or on their own row', () => {
    const list = { x: 74, y: 200, width: 160, height: 48 * 3 };
    // With a shift of 1, the list's own row spans y 248 to 296.
    const inside = (x: number, y: number): boolean => isMouseInsidePopover({ x, y }, list, 48, 1);
    expect(inside(100, 210)).toBe(true); // on the list
    expect(inside(30, 260)).toBe(true); // on its own row, which is next to the second line
    expect(inside(70, 260)).toBe(true); // in the gap between the two
    expect(inside(30, 210)).toBe(false); // on the row above its own
    expect(inside(300, 260)).toBe(false);
    expect(isMouseInsidePopover({ x: 30, y: 210 }, { ...list, height: 48 }, 48)).toBe(true);
  });
});
