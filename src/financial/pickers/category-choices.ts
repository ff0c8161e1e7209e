/*
 * Works out which types of categories a picker offers and turns the grouped categories into
 * searchable rows with headings.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { FinancialCategory, FinancialCategoryGroups } from '../financial-category';
import type { FinancialCategoryTypeEnum } from '../financial-enums';
import type { CategoryChoiceOptions } from '../names';
import type { SearchedChoice } from './searched-choices.component';

/** The types of categories that the picker shows. */
export function kindsToShow(
  { categoryType, transactionType, landlordAccount }: CategoryChoiceOptions,
  revenues: boolean,
): FinancialCategoryTypeEnum[] {
  // The order of these checks is the precedence: for a landlord account the switch decides, even
  // if a category type is given.
  if (landlordAccount) return [revenues ? 'revenue' : 'expense'];
  if (categoryType) return [categoryType];
  if (transactionType === 'income') return ['revenue'];
  // Any other transaction type, or none, gives both types, expenses first.
  return transactionType === 'expense' ? ['expense'] : ['expense', 'revenue'];
}

/** Each category with its matching subcategories. If the category's own name matches, all of them match. */
export function categoryChoices(
  groups: FinancialCategoryGroups,
  search: string,
  prefix = '',
): SearchedChoice<FinancialCategory>[] {
  // An empty search matches every subcategory, since every text includes the empty string.
  const wanted = foldAccents(search.trim());
  return Object.entries(groups).flatMap(([name, lines]) => {
    // Lines without a subcategory are left out. Searching group and line as one text lets 'Repairs
    // Roof' find the line 'Roof' in the group 'Repairs'.
    const found = lines.filter(
      (line) => line.subcategory && foldAccents(`${name} ${line.subcategory}`).includes(wanted),
    );
    // The heading has no value, unlike the lines under it, and a group without matches loses its
    // heading too. The prefix is only shown, not searched.
    return found.length ? [{ text: prefix + name }, ...found.map((value) => ({ text: value.subcategory, value }))] : [];
  });
}
