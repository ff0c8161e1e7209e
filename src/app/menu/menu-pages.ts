import type { ScreenName } from '#core/navigation/names';
import type { MenuEntry, MenuRow } from '#core/navigation/area';
import { ruleLevel, type UserRules } from '#core/user/user-rules';

/** One entry of the side menu as it stands there. */
export interface MenuPage {
  title: string;
  /** Empty where the row opens no screen. */
  name: ScreenName | '';
  icon: string;
  componentIds: string[];
  subPages?: MenuPage[];
  rule?: { reference: string; permission: string };
  row: MenuRow;
  offline?: boolean;
}

const CONTRACTS = 'contracts_management_title';
export const NOTAS_FISCAIS = 'notas-fiscais-page';

/** The registered entries in their order, each with those that stand under it. */
export function setPages(entries: readonly MenuEntry[]): MenuPage[] {
  const toPage = ({ title, name, icon, componentIds = [], rule, row = 'page', offline }: MenuEntry): MenuPage => {
    const subPages = entries.filter((entry) => entry.parent === title).map(toPage);
    const own = [...new Set([name, ...componentIds].filter(Boolean))];
    return {
      title,
      name,
      icon,
      row,
      // A sub-entry is found through its parent, which therefore answers to its names as well.
      componentIds: [...own, ...subPages.flatMap((page) => page.componentIds)],
      ...(subPages.length && { subPages }),
      ...(rule && { rule }),
      ...(offline && { offline }),
    };
  };
  return entries.filter((entry) => !entry.parent).map(toPage);
}

const NOT_FOR_SAAS = [
  'properties',
  'analysis_financing',
  'social_networking',
  'site_management',
  'digital_real_estate',
];
const NO_SAAS_CONTRACTS = ['leases', 'landlord_accounts', 'federal_income'];

/** What an agency of this kind sees. */
export function filterPagesByAccountType(pages: readonly MenuPage[], accountType: string): MenuPage[] {
  if (accountType !== 'saas') return [...pages];
  return pages
    .filter((page) => !NOT_FOR_SAAS.includes(page.title))
    .map((page) => {
      if (page.title === 'adverts_and_rotations') {
        return {
          title: 'deals_rotations',
          name: 'deals-rotation',
          icon: 'swap_horiz',
          componentIds: ['deals-rotation'],
          row: page.row,
        };
      }
      if (page.title !== CONTRACTS) return page;
      const subPages = page.subPages
        ?.filter((sub) => !NO_SAAS_CONTRACTS.includes(sub.title))
        .map((sub) => (sub.title === 'signatures_and_sales' ? { ...sub, title: 'signatures' } : sub));
      return { ...page, icon: 'receipt', ...(subPages && { subPages }) };
    });
}

/** Adds the service invoices below the contracts, once. */
export function addNotaFiscalPage(pages: readonly MenuPage[]): MenuPage[] {
  return pages.map((page) => {
    const subPages = page.subPages ?? [];
    if (page.title !== CONTRACTS || subPages.some((sub) => sub.name === NOTAS_FISCAIS)) return page;
    const place = subPages.some((sub) => sub.name === 'contracts-page') ? 4 : 3;
    const entry: MenuPage = {
      title: 'Notas Fiscais',
      name: NOTAS_FISCAIS,
      icon: 'receipt_long',
      componentIds: [NOTAS_FISCAIS, 'financial/notas-fiscais'],
      row: 'page',
    };
    return {
      ...page,
      subPages: subPages.toSpliced(place, 0, entry),
      componentIds: [...page.componentIds, ...entry.componentIds],
    };
  });
}

export interface ActivePage {
  activePage?: MenuPage;
  activeSubPage?: MenuPage;
}

/** The entry, and the sub-entry, that the shown page belongs to by one of its names. */
export function findActivePage(pages: readonly MenuPage[], identifiers: readonly string[]): ActivePage {
  const belongs = (page: MenuPage): boolean => identifiers.some((identifier) => page.componentIds.includes(identifier));
  const activePage = pages.find(belongs);
  const activeSubPage = activePage?.subPages?.find(belongs);
  return { ...(activePage && { activePage }), ...(activeSubPage && { activeSubPage }) };
}

/** A sub-entry under a rule works only with the full right on it. */
export function isSubPageEnabled(page: MenuPage, rules: UserRules, admin: boolean): boolean {
  return admin || !page.rule || ruleLevel(rules, page.rule.reference, page.rule.permission) === 'read_write_delete';
}

export interface Badge {
  text: string;
  wide: boolean;
}

/** Nothing for a counter at zero. */
export function badgeOf(title: string, count: number): Badge | undefined {
  if (!count) return undefined;
  const wide = title === 'notifications' || (title === 'crewTalk' ? count >= 99 : count > 99);
  return { text: count > 99 ? '+99' : String(count), wide };
}
