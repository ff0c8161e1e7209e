import { ruleLevel, type UserRules } from '#core/user/user-rules';
import type { MenuPage } from './menu-table';

/** Distance in pixels from the window's edge. It leaves room for the folded menu. */
export const LIST_LEFT = 74;
const ACCOUNTS_SHOWN = 6;

interface Point {
  x: number;
  y: number;
}

interface Area extends Point {
  width: number;
  height: number;
}

/** The texts of the list: the entry's own title, or those of its sub-entries that the user may see. */
export function hoverTitles(page: MenuPage, rules: UserRules, admin: boolean): string[] {
  const known = (sub: MenuPage): boolean =>
    admin || !sub.rule || ruleLevel(rules, sub.rule.reference, sub.rule.permission) !== 'without_permission';
  return page.subPages ? page.subPages.filter(known).map((sub) => sub.title) : [page.title];
}

/** Height of the menu's header. */
const HEADER = 128;

/**
 * How many rows the list moves up, so that it ends one row above the end of the menu and stays inside the window. Each
 * line is as high as a menu row.
 */
export function rowsToMoveUp({ y, height }: Pick<Area, 'y' | 'height'>, menuBottom: number, titles: number): number {
  const lastRow = Math.round((menuBottom - height - HEADER) / height);
  const row = Math.floor((y + height - HEADER) / height);
  return Math.max(0, Math.min(row + titles - 1 - lastRow, titles - 1, Math.floor(y / height)));
}

export function linesShown(titles: number, accounts: number): number {
  return accounts > 1 ? Math.min(accounts, ACCOUNTS_SHOWN) : titles;
}

/** Whether the list stays open: the pointer is on the list, on its menu row, or in the gap between the two. */
export function isMouseInsidePopover({ x, y }: Point, box: Area, row: number, decreaseHeight = 0): boolean {
  const inStripOrBox = box.x - LIST_LEFT <= x && x <= box.x + box.width;
  const inRows = box.y <= y && y <= box.y + box.height;
  if (box.height <= row) return inStripOrBox && inRows;
  const band = box.y + row * decreaseHeight;
  return (inStripOrBox && band <= y && y <= band + row) || (inRows && box.x <= x && x <= box.x + box.width);
}
