import { ruleLevel, type UserRules } from '#core/user/user-rules';
import type { MenuPage } from './menu-table';

/** The list stands this far from the edge of the window, right of the strip of icons. */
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

/** What the hover list of an entry says: its own title, or those below it that the user may know of. */
export function hoverTitles(page: MenuPage, rules: UserRules, admin: boolean): string[] {
  const known = (sub: MenuPage): boolean =>
    admin || !sub.rule || ruleLevel(rules, sub.rule.reference, sub.rule.permission) !== 'without_permission';
  return page.subPages ? page.subPages.filter(known).map((sub) => sub.title) : [page.title];
}

/** By how many rows a list moves up to end a row above the menu's end; never out of the window. Its lines are as high as the row. */
export function rowsToMoveUp({ y, height }: Pick<Area, 'y' | 'height'>, menuBottom: number, titles: number): number {
  const over = Math.round((y + (titles + 1) * height - menuBottom) / height);
  return Math.max(0, Math.min(over, titles - 1, Math.floor(y / height)));
}

export function linesShown(titles: number, accounts: number): number {
  return accounts > 1 ? Math.min(accounts, ACCOUNTS_SHOWN) : titles;
}

/**
 * Whether the pointer keeps the list open: it is on the list, or still on the row that the list
 * belongs to. On the way between the two it crosses the gap beside the strip.
 */
export function isMouseInsidePopover({ x, y }: Point, box: Area, row: number, decreaseHeight = 0): boolean {
  const inStripOrBox = box.x - LIST_LEFT <= x && x <= box.x + box.width;
  const inRows = box.y <= y && y <= box.y + box.height;
  if (box.height <= row) return inStripOrBox && inRows;
  const band = box.y + row * decreaseHeight;
  return (inStripOrBox && band <= y && y <= band + row) || (inRows && box.x <= x && x <= box.x + box.width);
}
