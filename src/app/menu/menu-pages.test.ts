import type { MenuEntry } from '#core/navigation/area';
import {
  addNotaFiscalPage,
  badgeOf,
  filterPagesByAccountType,
  findActivePage,
  isSubPageEnabled,
  type MenuPage,
  setPages,
} from './menu-pages';

const entry = (title: string, parent?: string, name = `${title}-page`): MenuEntry => ({
  title,
  name: name as MenuEntry['name'],
  icon: '',
  place: 0,
  ...(parent && { parent }),
});
const CONTRACTS = 'contracts_management_title';
const entries = [
  entry('contacts'),
  entry('properties'),
  entry('adverts_and_rotations'),
  entry(CONTRACTS, undefined, ''),
  ...['leases', 'contracts', 'landlord_accounts', 'signatures_and_sales'].map((title) => entry(title, CONTRACTS)),
];
const titles = (pages: readonly MenuPage[] | undefined): string[] => pages?.map((page) => page.title) ?? [];

describe('the pages of the side menu', () => {
  it('finds the entry and the sub-entry of the shown page', () => {
    const pages = setPages([...entries, { ...entry('deals'), componentIds: ['deal/details'] }]);
    const active = (identifier: string): (string | undefined)[] => {
      const { activePage, activeSubPage } = findActivePage(pages, ['unknown', identifier]);
      return [activePage?.title, activeSubPage?.title];
    };
    expect(active('leases-page')).toEqual([CONTRACTS, 'leases']);
    expect(active('deal/details')).toEqual(['deals', undefined]);
    expect(active('nowhere')).toEqual([undefined, undefined]);
  });

  it('is shorter for an agency without properties', () => {
    const saas = filterPagesByAccountType(setPages(entries), 'saas');
    expect(titles(saas)).toEqual(['contacts', 'deals_rotations', CONTRACTS]);
    expect(titles(saas[2]!.subPages)).toEqual(['contracts', 'signatures']);
    expect(titles(filterPagesByAccountType(setPages(entries), 'estate_agent'))).toEqual(titles(setPages(entries)));
  });

  it('takes the service invoices in once, below the contracts', () => {
    const withContracts = setPages(
      entries.map((page) => (page.title === 'contracts' ? { ...page, name: 'contracts-page' } : page)),
    );
    const without = setPages(entries.map((page) => (page.title === 'contracts' ? { ...page, name: 'home' } : page)));
    const place = (pages: readonly MenuPage[]): number =>
      titles(pages.find((page) => page.title === CONTRACTS)?.subPages).indexOf('Notas Fiscais');
    expect(place(addNotaFiscalPage(withContracts))).toBe(4);
    expect(place(addNotaFiscalPage(without))).toBe(3);
    const twice = addNotaFiscalPage(addNotaFiscalPage(withContracts));
    expect(titles(twice.at(-1)!.subPages)).toHaveLength(5);
    expect(findActivePage(twice, ['financial/notas-fiscais']).activeSubPage?.title).toBe('Notas Fiscais');
  });

  it('opens a sub-entry under a rule to those with the full right', () => {
    const page = { ...setPages([entry('leases')])[0]!, rule: { reference: 'lease', permission: 'lease_management' } };
    expect(isSubPageEnabled(page, { lease: { lease_management: 'read_write_delete' } }, false)).toBe(true);
    expect(isSubPageEnabled(page, { lease: { lease_management: 'read_write' } }, false)).toBe(false);
    expect(isSubPageEnabled(page, {}, false)).toBe(false);
    expect(isSubPageEnabled(page, {}, true)).toBe(true);
  });

  it.each([
    ['contacts', 0, undefined],
    ['contacts', 99, { text: '99', wide: false }],
    ['contacts', 100, { text: '+99', wide: true }],
    ['crewTalk', 99, { text: '99', wide: true }],
    ['notifications', 1, { text: '1', wide: true }],
  ])('marks %s with %i waiting', (title, count, badge) => {
    expect(badgeOf(title, count)).toEqual(badge);
  });
});
