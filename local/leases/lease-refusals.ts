/*
 * Decides whether a lease may be stored, and refuses it with the first rule that it breaks.
 * `requireSound` is the way in: it checks the property, then the payer, the payees, open
 * installments and bills to be paid automatically. A lease that runs goes through
 * `requireProperty`, while one that is over needs its home to be free only if its tenant now stays
 * longer. Both ways end in `requireHome`, which compares the lease's claim with the others on the
 * property. Nothing is written here, so callers must check before they store.
 */
import type { Lease } from '#leases/lease';
import { leaseRefusals } from '#leases/server-refusals';
import type { Services } from '#local/services';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import { readDay } from '#core/dates/day';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { refuseField } from '#local/rest/shapes';
import { claimOfLease, leavesLater } from '#local/homes/home-claims';
import { requireFree } from '#local/homes/home-state';
import { isOver, type StoredLease } from './lease-records.ts';
import { payerOf } from './billing/next-invoice.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;
/**
 * A change in one of these fields makes a running lease prove again that its home is free.
 */
const TERM = ['lease_type', 'start_at', 'end_at', 'indeterminate'] as const;
/**
 * A new lease has no key yet, so `db_id` may be absent.
 */
type Checked = Omit<StoredLease, 'db_id' | 'code'> & { db_id?: number };

/**
 * True for a new lease of an agency that only finds the tenant: it is stored as ended, but the tenant lives there. The
 * agency bills their first rent. A former lease, entered for the record, began earlier and isn't billed.
 */
export const onlyFindsTenant = (
  { status, lease_type, start_at, end_at }: Checked,
  next_invoice: Lease['next_invoice'] | undefined,
): boolean =>
  status === 'ended' &&
  lease_type !== 'vacation_rental' &&
  end_at > agencyDay() &&
  (next_invoice === 'generate_now' || start_at >= agencyDay());

/** Refuses a lease that can't be stored. */
export function requireSound(services: Services, call: Caller, lease: Checked, before?: StoredLease): void {
  const { database } = call;
  const now = agencyDay();
  // An ended lease whose tenant stays is checked like a running one, but only when that is first
  // set.
  if (!isOver(lease) || (lease.tenant_stays && !before?.tenant_stays)) requireProperty(services, call, lease, before);
  else if (staysLonger(lease, before)) requireHome(services, call, lease);

  const payer = payerOf(lease);
  const { values = {} } = (payer && contactRecords(services).get(database, payer)) || {};
  // A payer who isn't found has no `values`, and is refused like one without a tax number. Either
  // number is enough.
  if (lease.status === 'active' && lease.receipt_method === 'bank_slip' && !values['cpf'] && !values['cnpj'])
    refuse(400, 'taxNumberMissing');

  // Payees need an account only if money is passed on to them by transfer.
  const transfers =
    lease.onlending.onlending_type !== 'manual' && lease.management_fee.management_type !== 'own_properties';
  if (transfers && lease.beneficiaries.some((payee) => !payee.bank_account && !payee.split_pix))
    refuse(400, 'payeeWithoutAccount');

  const owed = lease.status === 'canceled' ? lease.termination.installments : [];
  // An installment due today is already refused, unless it is on an invoice.
  if (owed.some((installment) => !installment.invoice_id && installment.due_date <= now))
    refuse(400, 'installmentIsPast');

  for (const { description, autopay_on_due_date, bar_code, due_date } of lease.items) {
    if (!autopay_on_due_date) continue;
    // A bar code has 44 digits when scanned. Typed, it has 47 for bank slips, and 48 for utilities and taxes.
    if (![44, 47, 48].includes(bar_code.replace(/\D/g, '').length))
      refuse(400, `Confira o ${leaseRefusals.barcodeInvalid} de "${description}"`);
    // A bill due today still passes. Stored leases are exempt, or their old bills would block
    // every later change.
    if (due_date < now && !before) refuse(400, `Prazo de ${leaseRefusals.billIsOverdue}: "${description}"`);
  }
}

function requireProperty(services: Services, call: Caller, lease: Checked, before?: StoredLease): void {
  const property =
    (lease.property_id && propertyRecords(services).get(call.database, lease.property_id)) || refuse(400, 'homeIsHeld');
  // A lease that was over takes the property anew, even if it is the same one.
  const moves = !before || isOver(before) || before.property_id !== lease.property_id;
  // A running lease may stay on a property that has become inactive.
  if (moves && !property.active) refuse(400, 'homeNotActive');
  if (!property.owners.length) refuse(400, 'homeWithoutOwner');
  // With the same property and term the claim is not checked again, so other fields can be changed
  // without a new search for conflicts.
  if (!moves && TERM.every((field) => lease[field] === before[field])) return;
  for (const field of ['start_at', 'end_at'] as const) if (!readDay(lease[field])) refuseField(field);
  requireHome(services, call, lease);
}

/** Whether a tenant who has given notice stays longer than the lease held the property before. */
function staysLonger(lease: Checked, before?: StoredLease): boolean {
  if (!leavesLater(lease)) return false;
  // A null end means that the earlier claim was open, and nothing can outlast it. An empty one
  // means that there was no claim, and it sorts before any day. From 2031-06-10, an end on
  // 2031-06-20 is longer and one on 2031-06-05 is not.
  const until = before && (!isOver(before) || leavesLater(before)) ? claimOfLease(before).end : '';
  return until !== null && claimOfLease(lease).end! > until;
}

function requireHome(services: Services, call: Caller, lease: Checked): void {
  const property = propertyRecords(services).get(call.database, lease.property_id ?? 0);
  // Reached only for leases that are over, since `requireProperty` has already refused a missing
  // property.
  if (!property) return;
  requireFree(services, call, property, claimOfLease(lease), ({ use }) => [
    400,
    use === 'stay' ? 'homeIsHeldThen' : 'homeIsHeld',
  ]);
}
