/*
 * Builds and edits the conditions of a saved deal filter. A new filter starts with those that
 * mandatoryConditions derives from the board's criteria, and conditionOn makes one for a further
 * field. When the user picks another condition, withCondition keeps the row's value and value type
 * in step with it, and needsValue tells from the same row whether a value belongs to it. The
 * functions return new rows and leave the given ones unchanged.
 */
import { type Day, isDay } from '#core/dates/day';
import { conditionsDateEqual, periodKeys } from '#reports/report-filter';
import { type DealFilterCondition, type DealFilterFieldOption, isMandatory } from '../../deal-filter';
import type { UserItem } from './user-choices';

/** The board's criteria, with the values that saved filters use. */
export interface BoardConditions {
  deal_type: string;
  deal_status: string;
  /** "my_deals", "my_cards", "all_users", "without_user", or a uid. */
  user_id: string;
}

const USERS = ['all_users', 'without_user', 'define_user'];

/**
 * The own deals have a different name on each kind of board, so "my_deals" isn't among the choices
 * of a cards board.
 */
export const usersCondition = (cards: boolean): string[] => [cards ? 'my_cards' : 'my_deals', ...USERS];

/** The conditions that every filter has. A new filter takes them from the board. */
export function mandatoryConditions(
  board: BoardConditions,
  pipelineType: string,
  known: readonly Pick<UserItem, 'reference'>[],
): DealFilterCondition[] {
  const chosen = (field: string, value: string): DealFilterCondition => ({
    field,
    condition: 'equal',
    value,
    value_type: 'select',
  });
  // A uid that isn't among the known users is saved as an empty value under "define_user".
  const user = known.some(({ reference }) => reference === board.user_id) ? board.user_id : '';
  const users = usersCondition(pipelineType === 'cards').includes(board.user_id)
    ? { field: 'users', condition: board.user_id, value: '', value_type: '' }
    : { field: 'users', condition: 'define_user', value: user, value_type: 'user' };
  const type = pipelineType === 'default' ? [chosen('type_of_deal', board.deal_type)] : [];
  return [...type, users, chosen('others', board.deal_status)];
}

/** A new condition on a field. */
export function conditionOn(definition: DealFilterFieldOption, today: Day): DealFilterCondition {
  const { field, field_id, value_type, conditions, values } = definition;
  // Dates start at today and selects at their first option; a select without options, like other
  // types, starts empty.
  const value = value_type === 'date' ? today : value_type === 'select' ? (values[0] ?? '') : '';
  return { field, condition: conditions[0] ?? '', value, value_type, ...(field_id && { field_id }) };
}

export function withCondition(row: DealFilterCondition, condition: string, today: Day): DealFilterCondition {
  // A valid day is kept even under a period such as "this_month", which ignores it, so it's still
  // there when a comparison is chosen again.
  if (row.value_type === 'date') return { ...row, condition, value: isDay(row.value) ? row.value : today };
  // Elsewhere the condition doesn't affect the value, so only the mandatory users row goes on to
  // the cases below.
  if (!isMandatory(row) || row.field !== 'users') return { ...row, condition };
  return condition === 'define_user'
    ? { ...row, condition, value_type: 'user' }
    : { ...row, condition, value: '', value_type: 'all' };
}

export const dateConditions: readonly string[] = [...periodKeys, ...conditionsDateEqual];

/** Whether the condition needs a value. Periods and choices such as "all users" don't. */
export function needsValue(row: DealFilterCondition): boolean {
  if (row.value_type === 'date') return conditionsDateEqual.some((condition) => condition === row.condition);
  return !isMandatory(row) || row.field !== 'users' || row.condition === 'define_user';
}

export function asSent({ start_at: _start, end_at: _end, ...row }: DealFilterCondition): DealFilterCondition {
  // Only null and undefined become an empty string.
  return { ...row, value: row.value ?? '' };
}
