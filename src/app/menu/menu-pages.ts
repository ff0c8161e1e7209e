import { hasProperties } from '#core/agency/has-properties';
import { ruleLevel, type UserRules } from '#core/user/user-rules';
import { CONTRACTS, type MenuPage, notasFiscaisPage } from './menu-table';

/** The entries that the user may see, and the groups with at least one of them. */
export function setPages(pages: readonly MenuPage[], rules: UserRules, admin: boolean): MenuPage[] {
  return pages
    .filter(({ needs }) => admin || !needs || needs(rules))
    .map((page) => (page.subPages ? { ...page, subPages: setPages(page.subPages, rules, admin) } : page))
    .filter(({ name, subPages }) => name || subPages?.length);
}

const NOT_FOR_SAAS = [
  'properties',
  'analysis_financing',
  'social_networking',
  'site_management',
  'digital_real_estate',
];
const NO_SAAS_CONTRACTS = ['leases', 'landlord_accounts', 'federal_income'];

/** The entries for this type of agency. */
export function filterPagesByAccountType(pages: readonly MenuPage[], accountType: string): readonly MenuPage[] {
  if (hasProperties(accountType)) return pages;
  return pages
    .filter((page) => !NOT_FOR_SAAS.includes(page.title))
    .flatMap((page) => {
      if (page.title === 'adverts_and_rotations') return page.subPages!.filter((sub) => sub.title !== 'adverts');
      if (page.title !== CONTRACTS) return page;
      const subPages = page
        .subPages!.filter((sub) => !NO_SAAS_CONTRACTS.includes(sub.title))
        .map((sub) => (sub.title === 'signatures_and_sales' ? { ...sub, title: 'signatures' } : sub));
      return { ...page, icon: 'receipt', subPages };
    });
}

/** Adds the entry for service invoices, unless it is there already. */
export function addNotaFiscalPage(pages: readonly MenuPage[]): readonly MenuPage[] {
  return pages.map((page) => {
    const subPages = page.subPages ?? [];
    if (page.title !== CONTRACTS || subPages.includes(notasFiscaisPage)) return page;
    const place = subPages.some((sub) => sub.name === 'contracts-page') ? 4 : 3;
    return { ...page, subPages: subPages.toSpliced(place, 0, notasFiscaisPage) };
  });
}

export interface ActivePage {
  activePage?: MenuPage;
  activeSubPage?: MenuPage;
}

/** The entry and sub-entry of the open page, found by one of its identifiers. */
export function findActivePage(pages: readonly MenuPage[], identifiers: readonly string[]): ActivePage {
  const belongs = ({ name, componentIds, subPages }: MenuPage): boolean =>
    identifiers.some((id) => id === name || componentIds?.includes(id)) || !!subPages?.some(belongs);
  const activePage = pages.find(belongs);
  const activeSubPage = activePage?.subPages?.find(belongs);
  return { ...(activePage && { activePage }), ...(activeSubPage && { activeSubPage }) };
}

/** Sub-entries with a rule need the level "read_write_delete". */
export function isSubPageEnabled(page: MenuPage, rules: UserRules, admin: boolean): boolean {
  return admin || !page.rule || ruleLevel(rules, page.rule.reference, page.rule.permission) === 'read_write_delete';
}

export interface Badge {
  text: string;
  wide: boolean;
}

/** No badge for a count of 0. */
export function badgeOf(title: string, count: number): Badge | undefined {
  if (!count) return undefined;
  const wide = title === 'notifications' || (title === 'crewTalk' ? count >= 99 : count > 99);
  return { text: count > 99 ? '+99' : String(count), wide };
}
