import type { CashFlowCategory, CashFlowEntry, CashFlowReport, CashFlowValue } from '#reports/report-view';

export interface CashFlowLine {
  key: string;
  kind: 'balance' | 'category' | 'subcategory';
  /** The name of the balance, or "incomes" or "expenses". */
  part: string;
  text: string;
  /** One amount for each cell. With predictions each period has two, the predicted one first. */
  amounts: number[];
  /** Only for categories. */
  expanded?: boolean;
  /** The entries of each amount. Only for subcategories; totals have none. */
  entries?: CashFlowEntry[][];
}

/** Read from the result and not from the choices, because an old result stays on screen while the next is read. */
export const hasPrediction = ({ data }: CashFlowReport): boolean => Array.isArray(data.final_balance[0]);

/** The rows of the cash flow. Subcategories are only included under expanded categories. */
export function cashFlowLines(
  view: CashFlowReport,
  isOpen: (key: string, category: CashFlowCategory) => boolean,
  textOf: (key: string) => string,
): CashFlowLine[] {
  const both = hasPrediction(view);
  const category = (part: string, name: string, record: CashFlowCategory): CashFlowLine[] => {
    const { values, subcategories } = record;
    const key = JSON.stringify([part, name]);
    const expanded = isOpen(key, record);
    const text = name === 'none' ? textOf('report_category_none') : name;
    const below = Object.entries((expanded && subcategories) || {}).map(([name, { values, items }]): CashFlowLine => ({
      key: key + name,
      kind: 'subcategory',
      part,
      text: name === 'none' ? textOf('report_subcategory_none') : name,
      amounts: values.flat(),
      entries: (both ? items.slice(0, -1).flat() : items.slice(0, -1)) as CashFlowEntry[][],
    }));
    return [{ key, kind: 'category', part, text, amounts: values.flat(), expanded }, ...below];
  };
  return Object.entries<CashFlowValue[] | Record<string, CashFlowCategory>>({ ...view.values }).flatMap(
    ([part, values]): CashFlowLine[] =>
      Array.isArray(values)
        ? [
            {
              key: part,
              kind: 'balance',
              part,
              text: textOf(part === 'final_balance' ? 'result' : part),
              amounts: values.flat(),
            },
          ]
        : Object.entries(values).flatMap(([name, one]) => category(part, name, one)),
  );
}
