import { foldAccents } from '#core/texts/fold-accents';
import type { FinancialCategoryTypeEnum } from './financial-enums';

/**
 * One line of the category list. A category is the lines that share a name; each line with a
 * subcategory is a choice, and one without stands for the category itself.
 */
export interface FinancialCategory {
  /** Empty in lines that the client makes up. */
  db_id: string;
  name: string;
  subcategory: string;
  category_type: FinancialCategoryTypeEnum | '';
  create_at: string;
  update_at: string;
  /** In a request to move the line's transactions: the key of the line that receives them. */
  move_transactions_to?: string;
}

/** The lines of one kind by the name of their category. */
export type FinancialCategoryGroups = Record<string, FinancialCategory[]>;
export type FinancialCategoryList = Record<FinancialCategoryTypeEnum, FinancialCategoryGroups>;

export function fillFinancialCategory(given: Partial<FinancialCategory> = {}): FinancialCategory {
  return { db_id: '', name: '', subcategory: '', category_type: '', create_at: '', update_at: '', ...given };
}

const same = (one: string, other: string): boolean => foldAccents(one) === foldAccents(other);

/**
 * The list with a line for management fees, which landlord accounts need even where the agency has
 * none. Its names are those of the user's language.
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

/** What an entry keeps of a chosen line; nothing of the line that stands for "none". */
export function categoryNames({ name, subcategory }: FinancialCategory): { category: string; subcategory: string } {
  return { category: name, subcategory: name ? subcategory : '' };
}
