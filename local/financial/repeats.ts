import { addDays, addMonths, type Day } from '#core/dates/day';
import { differ } from '#core/utils/differ';
import type { RepeatFrequency } from '#financial/financial-enums';

/** Fields that only make sense together. */
const TOGETHER: readonly string[][] = [
  ['category', 'subcategory'],
  ['debit', 'credit'],
  ['contact', 'payee', 'pix_key', 'pix_key_type', 'qrcode'],
  ['invoice_id', 'joined', 'deducted', 'invoice_is_paid', 'guaranteed_rental'],
  ['lease', 'property_id', 'property_address', 'property_address_complement', 'property_code'],
];

/** The interval of each frequency. */
const STEPS: Record<RepeatFrequency, { days: number } | { months: number }> = {
  daily: { days: 1 },
  weekly: { days: 7 },
  biweekly: { days: 14 },
  monthly: { months: 1 },
  bimonthly: { months: 2 },
  quarterly: { months: 3 },
  sixmonthly: { months: 6 },
  yearly: { months: 12 },
};

/**
 * The date of a repetition. Calculated from the first date, so that a series on the 31st stays at the end of the month.
 */
export function dayOfSeries(first: Day, frequency: RepeatFrequency | '', steps: number): Day {
  const step = STEPS[frequency || 'monthly'];
  return 'days' in step ? addDays(first, step.days * steps) : addMonths(first, step.months * steps);
}

/**
 * Those of `fields` that a change passes on to the later repetitions: the edited ones, with what belongs to them. The
 * others may differ there on purpose, such as a rent that rises in March.
 */
export function editedFields<F extends string>(fields: readonly F[], before: object, after: object): F[] {
  const isEdited = (field: string): boolean => differ(before[field as never], after[field as never]);
  return fields.filter((field) => (TOGETHER.find((group) => group.includes(field)) ?? [field]).some(isEdited));
}
