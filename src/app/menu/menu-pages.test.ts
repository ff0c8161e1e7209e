/*
 * Checks how the side menu is put together from the real `menuTable`: entries are chosen by type
 * of agency and by rights, the entry for service invoices is added, and the open page is found
 * again in the result. Entries are compared by title, in order.
 */
import type { UserRules } from '#core/user/user-rules';
import {
  addNotaFiscalPage,
  badgeOf,
  filterPagesByAccountType,
  findActivePage,
  isSubPageEnabled,
  setPages,
} from './menu-pages';
import { CONTRACTS, type MenuPage, menuTable } from './menu-table';

const titles = (pages: readonly MenuPage[] = []): string[] => pages.map((page) => page.title);
/**
 * Gives an empty list both for a missing group and for one without sub-entries, so tests that
 * expect `[]` can't tell them apart.
 */
const below = (pages: readonly MenuPage[], title: string): readonly MenuPage[] =>
  pages.find((page) => page.title === title)?.subPages ?? [];
/**
 * Adds the entry before filtering, so that the rights apply to it too. The user is no
 * administrator.
 */
const seenWith = (rules: UserRules): MenuPage[] => setPages(addNotaFiscalPage(menuTable), rules, false);

describe('the pages of the side menu', () => {
  it.each([
    ['leases-page', CONTRACTS, 'leases'],
    ['financial/notas-fiscais', CONTRACTS, 'Notas Fiscais'],
    ['deal/details', 'deals', undefined],
    ['nowhere', undefined, undefined],
  ])('know where %s belongs', (identifier, entry, subEntry) => {
    // 'unknown' comes first to show that an identifier without a match doesn't end the search.
    const { activePage, activeSubPage } = findActivePage(addNotaFiscalPage(menuTable), ['unknown', identifier]);
    expect([activePage?.title, activeSubPage?.title]).toEqual([entry, subEntry]);
  });

  it('leave out properties and leases for an agency without properties', () => {
    // The second call must change nothing, as the entry is already there.
    const saas = addNotaFiscalPage(addNotaFiscalPage(filterPagesByAccountType(menuTable, 'saas')));
    expect(titles(saas)).not.toContain('properties');
    expect(titles(saas).slice(-4)).toEqual([CONTRACTS, 'deals_rotations', 'integrations', 'administrator']);
    expect(titles(below(saas, CONTRACTS))).toEqual([
      'signatures',
      'invoices',
      'financial_transactions',
      'financial_accounts',
      'Notas Fiscais',
    ]);
  });

  it.each<[UserRules, string[]]>([
    [{}, []],
    [{ lease: { lease_management: 'without_permission' }, finances: { finances: 'read' } }, ['financial_transactions']],
    [
      { lease: { lease_management: 'read' } },
      ['leases', 'signatures_and_sales', 'invoices', 'Notas Fiscais', 'landlord_accounts', 'federal_income'],
    ],
  ])('offer of contracts and money what %j may read', (rules, offered) => {
    expect(titles(below(seenWith(rules), CONTRACTS))).toEqual(offered);
  });

  it('enable a sub-entry with a rule only for users with the full right', () => {
    const rules: UserRules = { site: { menus: 'read_write_delete', popups: 'read_write' } };
    // 'read_write' is short of the required 'read_write_delete', so of the two rights only `menus`
    // enables its entry.
    const site = below(seenWith(rules), 'site_management');
    expect(titles(site.filter((page) => isSubPageEnabled(page, rules, false)))).toEqual(['menu_site_menus']);
    expect(site.every((page) => isSubPageEnabled(page, {}, true))).toBe(true);
    expect(titles(seenWith({ site: { menus: 'without_permission' } }))).not.toContain('site_management');
  });

  it.each([
    ['contacts', 0, undefined],
    ['contacts', 99, { text: '99', wide: false }],
    ['contacts', 100, { text: '+99', wide: true }],
    ['crewTalk', 99, { text: '99', wide: true }],
    ['notifications', 1, { text: '1', wide: true }],
  ])('mark %s with %i waiting', (title, count, badge) => {
    // At 99 'contacts' is still narrow, but 'crewTalk' is already wide. 'notifications' is wide
    // from 1, and a count of 0 gives no badge.
    expect(badgeOf(title, count)).toEqual(badge);
  });
});
