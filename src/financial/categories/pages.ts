/*
 * Registers the category settings page, marked for administrators, and the popover and modal it
 * opens; their names must equal the strings that page passes to `openPopover` and `openModal`.
 */
import type { ScreenEntry } from '#core/navigation/area';

export const categorySettings: ScreenEntry[] = [
  {
    name: 'settings/financial-categories',
    address: 'settings/financial-categories',
    administrators: true,
    load: () => import('./financial-categories.page').then((m) => m.FinancialCategoriesPage),
  },
  {
    name: 'FinancialSubcategoryLayerComponent',
    load: () => import('./subcategory-layer.component').then((m) => m.FinancialSubcategoryLayerComponent),
  },
  {
    name: 'MoveTransactionsComponent',
    load: () => import('./move-transactions.component').then((m) => m.MoveTransactionsComponent),
  },
];
