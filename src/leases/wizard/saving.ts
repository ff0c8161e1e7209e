import { findRefusal } from '#core/requests/find-refusal';
import { differ } from '#core/utils/differ';
import { isKept, withNextPart } from '../inputs/items/item-rules';
import type { Lease, LeaseEdit } from '../lease';
import { NextInvoiceOption } from '../lease-enums';
import { isWithholding } from '../lease-item';
import { hasBegun, isStaySettled } from '../has-run';
import { leaseRefusals } from '../server-refusals';
import { isBeyondEnd, withMovedBills } from './charges/next-invoice';

/** The text for each refusal. '' shows the server's own message, which is written for users. */
const REFUSALS = {
  homeIsHeld: 'lease_error_save_property_unavailable',
  homeNotActive: 'lease_error_save_property_inactive',
  homeWithoutOwner: 'lease_error_save_property_without_owner',
  payeeWithoutAccount: 'lease_error_save_beneficiary_bank_required',
  installmentIsPast: 'termination_installment_due_date_greater',
  barcodeInvalid: '',
  billIsOverdue: '',
  leaseCodeTaken: 'lease_already_code',
  homeIsHeldThen: 'property_unavailable_in_date',
  taxNumberMissing: 'lease_error_save_without_tenant_cpf_cnpj',
  insurerIsOff: 'migra_not_enabled_alert',
  invoicedMeanwhile: 'lease_error_save_invoiced_meanwhile',
  leaseNotFound: 'lease_not_found',
  contactNotFound: 'contact_not_found',
};

/** A translation key, or the server's message. */
export function refusalText(message: string, fallbackKey = 'lease_error_save'): string {
  const key = findRefusal(message, leaseRefusals, REFUSALS) ?? fallbackKey;
  return key || message;
}

export type InvoiceQuestion = 'stay' | 'only_first_rent' | 'due_now' | 'last_days';

/**
 * The question about invoices that the user must answer before the lease is saved. `opened` is the lease as it was when
 * the wizard opened. `goesOn`: the lease must not end with its first invoice.
 */
export function invoiceQuestion(
  lease: Lease,
  goesOn: boolean,
  opened: Pick<Lease, 'db_id' | 'status' | 'termination'>,
): InvoiceQuestion | undefined {
  // Former leases may be entered as ended already, for the record.
  const ends = lease.status === 'ended' && hasBegun(opened);
  if (lease.lease_type === 'vacation_rental') {
    const isBillable =
      lease.status === 'active' || (lease.status === 'ended' && !!opened.db_id && !isStaySettled(opened));
    const { installments } = lease.vacation_rental_receipt_option;
    return isBillable && installments.some((part) => !part.invoice_id) ? 'stay' : undefined;
  }
  if (lease.status !== 'active' && !ends) return undefined;
  if (ends) return 'last_days';
  const { management_type, value, percent, first_rent_value } = lease.management_fee;
  // The agency takes a fee on the first rent only: it found the tenant but doesn't manage the lease.
  const onlyFirst = management_type !== 'own_properties' && !value && !percent && first_rent_value > 0;
  const begins = !opened.db_id || opened.status === 'in_progress';
  const once = begins && !lease.in_progress && !lease.first_rental_installment.length;
  if (onlyFirst && once && !goesOn) return 'only_first_rent';
  return lease.next_invoice_due_date && !isBeyondEnd(lease) ? 'due_now' : undefined;
}

/** The changes to the sent lease that follow from the user's answer. */
export function answered(lease: Lease, question: InvoiceQuestion, yes: boolean): Partial<Lease> {
  if (yes)
    return { next_invoice: NextInvoiceOption.GenerateNow, ...(question === 'only_first_rent' && { status: 'ended' }) };
  if (question === 'last_days') return { next_invoice: NextInvoiceOption.Nothing };
  // The user says that this rent was billed elsewhere, so the lease had started before it was registered here.
  const running = {
    in_progress: true,
    initial_value: lease.initial_value || lease.value,
    items: withNextPart(withMovedBills(lease, 1), lease.next_invoice_due_date),
  };
  return { next_invoice: NextInvoiceOption.NotGenerate, ...(question === 'due_now' && running) };
}

/**
 * Removes insurances that were added and removed again since `known`, and the next invoice's dates unless a monthly rent
 * is being billed. With dates, the server would create a stay's invoices without being asked.
 */
export function toSent(lease: Lease, known: Pick<Lease, 'insurances'>): Lease {
  const insurances = lease.insurances.filter((one, place) => isKept(one) || place < known.insurances.length);
  const billed = lease.status === 'active' || lease.status === 'in_progress' || lease.next_invoice === 'generate_now';
  if (billed && lease.lease_type !== 'vacation_rental') return { ...lease, insurances };
  return {
    ...lease,
    insurances,
    next_invoice_start_at: null,
    next_invoice_end_at: null,
    next_invoice_due_date: null,
    next_invoice_generate_in: null,
  };
}

const TERM = ['lease_type', 'start_at', 'end_at', 'duration', 'duration_type'] as const;
const PRICE = ['value', 'daily_value', 'initial_value', 'vacation_rental_receipt_option'] as const;
const PERIOD = [
  'next_invoice_start_at',
  'next_invoice_end_at',
  'next_invoice_due_date',
  'next_invoice_generate_in',
] as const;
/** Merged with a colleague's changes by `payoutOver`. */
export const PAYOUT = ['onlending', 'onlending_charge', 'create_onlending_item', 'guaranteed'] as const;

/**
 * The fields that the user has changed. Unchanged fields aren't sent, since a colleague or an invoice may have changed
 * them on the server. Fields that depend on each other are sent together. `next_invoice_start_at` lets the server
 * detect an outdated copy.
 */
export function changesIn(lease: Lease, known: Lease): LeaseEdit {
  const { db_id, has_invoice, next_invoice, next_invoice_start_at } = lease;
  const stay = lease.lease_type === 'vacation_rental';
  const groups: (readonly (keyof Lease)[])[] = [...(stay ? [[...TERM, ...PRICE]] : [TERM, PRICE]), PERIOD, PAYOUT];
  const alone = (Object.keys(lease) as (keyof Lease)[]).filter((name) => !groups.some((group) => group.includes(name)));
  const own = (name: keyof Lease, of: Lease): unknown =>
    name === 'items' ? of.items.filter((item) => !isWithholding(item)) : of[name];
  const changed = [...groups, ...alone.map((name) => [name])].filter((group) =>
    group.some((name) => differ(own(name, lease), own(name, known))),
  );
  return {
    db_id,
    has_invoice,
    next_invoice,
    ...(has_invoice && { next_invoice_start_at }),
    ...Object.fromEntries(changed.flat().map((name) => [name, lease[name]])),
  };
}
