/*
 * Checks the list functions behind the home page's cards, from their order in the settings to the
 * rights they need. Cards are written as short strings that `items` expands; results are compared
 * as whole cards or, through `names`, by name and order only. The cards are frozen, so code that
 * writes to one throws in a module.
 */
import type { DashboardItem } from '#core/user/user-profile';
import type { UserRules } from '#core/user/user-rules';
import {
  cardNames,
  inColumns,
  offeredItems,
  showDashboardItems,
  shownItems,
  sortDashboardItems,
  withArranged,
} from './dashboard-items';

/** "a -b +c": a has no flag, b is hidden, c is shown. */
const items = (text: string): DashboardItem[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map((word) =>
      Object.freeze({ name: word.replace(/^[+-]/, ''), ...(/^[+-]/.test(word) && { show: word[0] === '+' }) }),
    );
const names = (list: DashboardItem[]): string => list.map(({ name }) => name).join(' ');

// In the second row both lists have two cards, so the user's list counts as complete and 'new'
// isn't added.
it.each([
  ['c -a', 'a b c d', '+c -a -b -d'],
  ['a gone', 'a new', '+a +gone'],
  ['', 'a', '-a'],
])('lists "%s" of "%s" in the settings as "%s"', (own, catalogue, listed) => {
  expect(showDashboardItems(items(own), items(catalogue))).toEqual(items(listed));
});

it("keeps the places of cards that only another of the user's agencies offers", () => {
  // The places of a and b are refilled in the arranged order, while radar and site stay put; new
  // has no place yet and goes last.
  expect(withArranged(items('a radar b -site'), items('+b -a +new'))).toEqual(items('+b +radar -a -site +new'));
});

it.each([
  ['a -b c', false, 'a c'],
  ['a', true, 'a kavori-news'],
  ['a b c d', true, 'a kavori-news b c d'],
  ['-a', true, ''],
])('shows of "%s" (news: %s) "%s"', (own, hasNews, shown) => {
  expect(names(shownItems(items(own), hasNews))).toBe(shown);
});

it.each([
  [3, ['036', '14', '25']],
  [2, ['0246', '135']],
  [1, ['0123456']],
])('distributes seven cards over %i columns', (count, columns) => {
  expect(inColumns([...'0123456'], count).map((column) => column.join(''))).toEqual(columns);
});

// In the last row news stays, because one readable area is enough and property is readable.
it.each<[string, UserRules, string]>([
  ['estate_agent', { admin: true }, ''],
  ['saas', { admin: true }, 'radar properties listing_properties site'],
  [
    'estate_agent',
    { deal: { own: 'read_write', other: 'without_permission' }, property: { own: 'read' }, calendar: { own: 'read' } },
    'birthdays team media_source',
  ],
])('offers in a "%s" agency, with %j, all but "%s"', (accountType, rules, left) => {
  // Starts in alphabetical order with an unknown card, so that sorting has to restore the order of
  // `cardNames` and drop the stranger.
  const catalogue = sortDashboardItems(items(['unknown', ...cardNames.toSorted()].join(' ')));
  expect(names(offeredItems(catalogue, accountType, rules))).toBe(
    cardNames.filter((name) => !left.split(' ').includes(name)).join(' '),
  );
});
