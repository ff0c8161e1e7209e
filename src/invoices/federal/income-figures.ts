/*
 * Derives the table columns and the sum cards of both views from one map of fields, whose order
 * both follow.
 */
import { sumMoney } from '#core/money/money';
import type { SumCard } from '#financial/inputs/sum-cards.component';
import type { TableColumn } from '#widgets/table/table-columns';
import type { LeaseIncome } from '../federal-income';

const FIGURES = { rent: 'federal_rents', fee: 'federal_fees', withheld: 'federal_withheld' } as const;
type Figures = Pick<LeaseIncome, keyof typeof FIGURES>;
const named = Object.entries(FIGURES) as [keyof Figures, string][];

export const figureColumns: TableColumn<Figures>[] = named.map(([name, title]) => ({
  name,
  title,
  width: 136,
  fixed: true,
  format: 'currency',
  sortable: true,
}));

export const figureSums = (rows: readonly Figures[] = []): SumCard[] =>
  named.map(([field, name]) => {
    // Absent amounts drop out. If rows exist but none has this field, the sum is undefined instead
    // of a misleading total.
    const amounts = rows.flatMap((row) => row[field] ?? []);
    return { name, value: amounts.length || !rows.length ? sumMoney(amounts) : undefined, plain: true };
  });
