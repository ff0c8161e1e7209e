import { foldAccents } from '#core/texts/fold-accents';
import type { FinancialCategoryTypeEnum } from './financial-enums';

/**
 * A line of the category list. Lines with the same name form a category. Each line with a subcategory is a choice; the
 * line without one is the category itself.
 */
export interface FinancialCategory {
  /** Empty for lines that only exist in the client. */
  db_id: string;
  name: string;
  subcategory: string;
  category_type: FinancialCategoryTypeEnum | '';
  create_at: string;
  update_at: string;
  /** Only sent to move the line's transactions: the key of the target line. */
  move_transactions_to?: string;
}

/** The lines of one type, grouped by category name. */
export type FinancialCategoryGroups = Record<string, FinancialCategory[]>;
export type FinancialCategoryList = Record<FinancialCategoryTypeEnum, FinancialCategoryGroups>;

export function fillFinancialCategory(given: Partial<FinancialCategory> = {}): FinancialCategory {
  return { db_id: '', name: '', subcategory: '', category_type: '', create_at: '', update_at: '', ...given };
}

const same = (one: string, other: string): boolean => foldAccents(one) === foldAccents(other);

/**
 * Adds a line for management fees if the agency has none, as landlord accounts need it. The names are in the user's
 * language.
 */
export function withManagementFee(
  list: FinancialCategoryList,
  revenues: string,
  managementFee: string,
): FinancialCategoryList {
  const name = Object.keys(list.revenue).find((category) => same(category, revenues));
  const lines = name === undefined ? undefined : list.revenue[name];
  if (!name || !lines || lines.some((line) => same(line.subcategory, managementFee))) return list;
  const line = fillFinancialCategory({ name: revenues, subcategory: managementFee, category_type: 'revenue' });
  return { ...list, revenue: { ...list.revenue, [name]: [...lines, line] } };
}

/** The names that an entry stores, both empty for the choice "none". */
export function categoryNames({ name, subcategory }: FinancialCategory): { category: string; subcategory: string } {
  return { category: name, subcategory: name ? subcategory : '' };
}
