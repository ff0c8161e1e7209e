import type { TableColumn } from '#widgets/table/table-columns';
import { type Revision, revisionActions } from '../revision';

type Translate = (words: string) => string;

const AMOUNTS = ['lease_next_invoice_value', 'contract_next_invoice_value'];
/** The server sends these as texts. */
const WRITTEN_AMOUNTS = ['value', 'sale_value', 'rental_value'];
const DAYS = ['lease_next_invoice_due_date', 'contract_next_invoice_due_date'];
/** Columns with user input, which isn't translated even if it equals a translation key. */
const TYPED = ['user', 'name', 'title', 'code', 'address', 'complement', 'neighborhood', 'url', 'lost_reason'];
const WIDTHS: Readonly<Record<string, number>> = {
  date: 168,
  user: 144,
  code: 64,
  status: 96,
  value: 130,
  sale_value: 130,
  rental_value: 120,
  name: 210,
  type: 112,
  title: 260,
  address: 330,
  email: 200,
  phone: 150,
  parameters_section: 320,
  start: 160,
};

export const actionName = (action: string): string =>
  revisionActions.some((known) => known === action) ? `revision_${action}` : action;

/** The columns for the fields that the server has sent. */
export function revisionColumns(keys: readonly string[], known: Translate, day: Translate): TableColumn<Revision>[] {
  const leads = keys.find((key) => ['name', 'title', 'address'].includes(key)) ?? keys[0];
  const columns = keys.map((name): TableColumn<Revision> => {
    const shown = (value: unknown): unknown => {
      if (typeof value !== 'string' || TYPED.includes(name)) return value;
      return DAYS.includes(name) ? day(value) : known(value);
    };
    return {
      name,
      heading: known(name),
      width: WIDTHS[name] ?? 120,
      sortable: name === 'date',
      value: ({ details }) => shown(details[name]),
      ...(AMOUNTS.includes(name) && { format: 'currency' }),
      ...(WRITTEN_AMOUNTS.includes(name) && { align: 'end' }),
      ...(name === leads && { onPhone: 'title' }),
    };
  });
  return [
    ...columns.slice(0, 1),
    { name: 'action', title: 'revision_action', width: 100, fixed: true, onPhone: 'beside' },
    // Before the fields, because some of them may be outside the screen.
    { name: 'restore', title: '', width: 124, fixed: true },
    ...columns.slice(1),
  ];
}
