import { ruleLevel, type UserRules } from '#core/user/user-rules';
import type { MenuPage } from './menu-pages';

/** Measures of the folded menu, in pixels; the style sheets draw the same. */
export const ROW = 48;
const HEADER = 128;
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

/** By how many rows a list moves up to stay beside the menu, whose rows end at the given height. */
export function rowsToMoveUp(rowBottom: number, menuBottom: number, titles: number): number {
  const last = Math.round((menuBottom - ROW - HEADER) / ROW);
  const row = Math.floor((rowBottom - HEADER) / ROW);
  return Math.max(0, row + titles - 1 - last);
}

export function listHeight(titles: number, accounts: number): number {
  return ROW * (accounts > 1 ? Math.min(accounts, ACCOUNTS_SHOWN) : titles);
}

/**
 * Whether the pointer keeps the list open: it is on the list, or still on the row that the list
 * belongs to. On the way between the two it crosses the gap beside the strip.
 */
export function isMouseInsidePopover({ x, y }: Point, box: Area, decreaseHeight = 0): boolean {
  const inStripOrBox = box.x - LIST_LEFT <= x && x <= box.x + box.width;
  const inRows = box.y <= y && y <= box.y + box.height;
  if (box.height <= ROW) return inStripOrBox && inRows;
  const band = box.y + ROW * decreaseHeight;
  return (inStripOrBox && band <= y && y <= band + ROW) || (inRows && box.x <= x && x <= box.x + box.width);
}
