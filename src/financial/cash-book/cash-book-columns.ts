/*
 * Chooses the columns of the cash book table from the room there is and from whether balances are
 * shown.
 */
import type { TableColumn } from '#widgets/table/table-columns';
import type { FinancialTransaction } from '../financial-transaction';
import { dayOfTransaction } from '../transaction-status';

/** The least widths at which the table shows the predicted balance, and also the category. */
export const WITH_PREDICTION = 920;
/**
 * At a width of 1000 the predicted balance fits, but the category doesn't.
 */
export const WITH_CATEGORY = 1060;

/**
 * The predicted balance needs both flags: without balances, even the widest table leaves it out.
 */
export function cashBookColumns(room: {
  category: boolean;
  prediction: boolean;
  balances: boolean;
}): TableColumn<FinancialTransaction>[] {
  // Without "as const", align would widen to string and no longer fit the column type.
  const money = { width: 140, fixed: true, align: 'end' } as const;
  return [
    { name: 'date', width: 112, fixed: true, sortable: true, value: dayOfTransaction, format: 'date' },
    { name: 'description', width: 170 },
    ...(room.category ? [{ name: 'category', width: 120 }] : []),
    { name: 'status', width: 104, fixed: true },
    { name: 'value', ...money },
    ...(room.balances ? [{ name: 'balance', title: 'cash_book_balance', ...money }] : []),
    ...(room.balances && room.prediction ? [{ name: 'predicted', title: 'cash_book_predicted', ...money }] : []),
    { name: 'actions', title: '', width: 48, fixed: true },
  ];
}
