import type { Day } from '#core/dates/day';
import { totalOnceRecurrent } from '#leases/inputs/items/item-rules';
import type { ContractItem } from '../contract';

/** Stays in Portuguese in every language: invoices show these descriptions, and `editContractItem` recognizes them. */
export const BONUS = 'Bonificação';
export const BONUS_UNTIL_DUE_DATE = 'Bonificação até o vencimento';

export const newContractItem = (today: Day): ContractItem => ({
  action: 'POST',
  description: '',
  value: 0,
  due_date: today,
  start_date: today,
  recurrent: false,
  repeat_total: 1,
  repeat_index: 1,
  until_due_date: false,
});

/** Applies an edit and marks the item for the server. Bonuses always stay negative. */
export function editContractItem<T extends ContractItem>(item: T, changes: Partial<ContractItem>): T {
  const edited = { ...item, ...totalOnceRecurrent(item, changes), ...changes };
  const until_due_date = edited.until_due_date || changes.description === BONUS_UNTIL_DUE_DATE;
  const bonus = until_due_date || edited.description === BONUS || edited.description === BONUS_UNTIL_DUE_DATE;
  return {
    ...edited,
    until_due_date,
    value: bonus && edited.value > 0 ? -edited.value : edited.value,
    action: item.action === 'POST' ? 'POST' : 'PUT',
  };
}

/** Whether nobody has said yet how many invoices charge a recurrent item. */
export const lacksTotal = ({ recurrent, repeat_total }: ContractItem): boolean => recurrent && !repeat_total;
