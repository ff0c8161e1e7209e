import type { EntryAction } from '#contacts/contact';
import { addDays, type Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { toCents } from '#core/money/money';
import { fill } from '#core/utils/fill';
import { isMonthlyKind } from '#leases/item-kinds';
import type { LeaseItemBehavior } from './lease-enums';
import type { LeaseInsurance } from './lease-guarantee';

/**
 * What a line of a lease's invoice charges or returns. Rent and monthly amounts are for the days `from` to `until`; debts
 * don't depend on days.
 */
export interface Coverage {
  from?: Day;
  until?: Day;
  /**
   * The lease's item; missing for the rent. `each` is the amount of a part, and `part` the first one on this line. `ends` is
   * set if the line charges the last one.
   */
  item?: { id: string; each: number; part: number; of: number; ends: boolean };
}

/** A charge or a credit on the tenant's invoices, besides the rent. */
export interface LeaseItem {
  /** Set by the services, so that the lines of invoices can name the item. */
  id?: string | undefined;
  description: string;
  /** The amount on each invoice; for a vacation rental, the total over all invoices. Credits are negative. */
  value: number;
  behavior: LeaseItemBehavior;
  /**
   * Set for a bill that the agency pays: automatically on the due date if `autopay_on_due_date` is set, else by hand.
   */
  bar_code: string;
  due_date: Day;
  /** The day of the month on which repeated bills are due, if `due_date` is in a month that doesn't have it. */
  bill_day?: number | undefined;
  autopay_on_due_date: boolean;
  contact: { db_id?: string; type?: string; name: string } | null;
  charge_management_fee: boolean;
  /** Included in the DIMOB, the yearly declaration of real-estate activities. */
  include_in_dimob: boolean;
  /** Billed in parts on several invoices. The next one is part `repeat_index` of `repeat_total`. */
  recurrent: boolean;
  repeat_index: number;
  repeat_total: number;
  repeat_value: number | null;
  /**
   * For a repeated item: an amount for each month (true) or a debt in parts. The services set it for hired bonds; for other items,
   * `isMonthlyKind` decides by their words and kind.
   */
  monthly?: boolean | undefined;
  /** For a repeated item: charged each month as long as the lease lasts. `repeat_total` then follows `repeat_index`. */
  ongoing?: boolean | undefined;
  /** The credit applies only if the tenant pays by the due date. */
  until_due_date: boolean;
  /** The item is billed from the first invoice that is due on or after this day. */
  start_date: Day | null;
  /** Set on withheld income tax: the landlord whose tax it is. */
  owner: { code: string; db_id: string } | null;
  /** Keys of the landlords that the item concerns; empty for all landlords. */
  landlords: string[];
  /** Only on the line of an invoice. */
  covers?: Coverage | undefined;
  action?: EntryAction;
  created_at?: string;
}

/** Items for withheld income tax are recognized by this start of their description. */
export const WITHHOLDING = 'IRRF - ';

export const isWithholding = ({ description }: Pick<LeaseItem, 'description'>): boolean =>
  description.startsWith(WITHHOLDING);

type HiredInsurance = Pick<LeaseInsurance, 'insurance_id' | 'installment_value' | 'status'>;

/**
 * Finds the item that charges a hired fire insurance to the tenant in installments; -1 if there is none. Items have no
 * insurance id. Where several insurances have the same installment, the last item belongs to the last insurance.
 */
export function chargeOfInsurance(
  items: readonly Pick<LeaseItem, 'description' | 'value' | 'action'>[],
  insurances: readonly HiredInsurance[],
  { insurance_id, installment_value }: HiredInsurance,
): number {
  const charges = items.flatMap(({ description, value, action }, place) =>
    action !== 'DELETE' && description.toLowerCase().includes('seguro incêndio') && value === installment_value
      ? [place]
      : [],
  );
  const alike = insurances.filter(
    (one) =>
      one.insurance_id === insurance_id || (one.status === 'active' && one.installment_value === installment_value),
  );
  const later = alike.length - 1 - alike.findIndex((one) => one.insurance_id === insurance_id);
  return charges.at(-1 - later) ?? -1;
}

/** Whether an item is an amount for each month, which ends with the rent. Other items are debts. */
export const isMonthly = (item: LeaseItem): boolean => item.recurrent && isMonthlyKind(item);

/** A bill that the agency pays may be due up to 30 days before the period of the invoice that charges it. */
export const earliestBillDate = (periodStart: Day): Day => addDays(periodStart, -30);

/** The part of an item that the invoice at `place` charges for a stay. The last part takes the rounding difference. */
export function partOfStay({ value, repeat_total }: LeaseItem, place: number, invoices: number): number {
  const last = Math.min(repeat_total || 1, invoices) - 1;
  const each = toCents(value / (repeat_total || 1));
  return place < last ? each : place === last ? toCents(value - each * last) : 0;
}

/** A new item, or a given one with every known field. */
export function fillLeaseItem(given: Partial<LeaseItem> = {}): LeaseItem {
  return fill<LeaseItem>(
    {
      description: '',
      value: 0,
      behavior: 'charge_tenant',
      bar_code: '',
      due_date: today(),
      autopay_on_due_date: false,
      contact: null,
      charge_management_fee: false,
      include_in_dimob: false,
      recurrent: false,
      repeat_index: 1,
      repeat_total: 1,
      repeat_value: null,
      until_due_date: false,
      start_date: null,
      owner: null,
      landlords: [],
    },
    given,
  );
}
