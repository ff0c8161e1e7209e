import type { Services } from '#local/services';
import { contactRecords } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import { isStay } from './lease-effects.ts';
import { isOver, leaseRecords, type StoredLease } from './lease-records.ts';
import { payerOf } from './billing/next-invoice.ts';

type Checked = Omit<StoredLease, 'db_id' | 'code'> & { db_id?: number };

/** Refuses a lease that can't be, in the words that clients know. */
export function requireSound(services: Services, database: string, lease: Checked, before?: StoredLease): void {
  const now = agencyDay();
  if (!isOver(lease)) requireProperty(services, database, lease, before);

  const payer = payerOf(lease);
  const { values = {} } = (payer && contactRecords(services).get(database, payer)) || {};
  if (lease.status === 'active' && lease.receipt_method === 'bank_slip' && !values['cpf'] && !values['cnpj'])
    refuse(400, 'CPF/CNPJ is required');

  const transfers =
    lease.onlending.onlending_type !== 'manual' && lease.management_fee.management_type !== 'own_properties';
  if (transfers && lease.beneficiaries.some((payee) => !payee.bank_account && !payee.split_pix))
    refuse(400, 'Beneficiary bank account is required');

  const owed = lease.status === 'canceled' ? lease.termination.installments : [];
  if (owed.some((installment) => !installment.invoice_id && installment.due_date <= now))
    refuse(400, 'installment due date must be greater than current date');

  for (const { description, autopay_on_due_date, bar_code, due_date } of lease.items) {
    if (!autopay_on_due_date) continue;
    // The digits of a bill: 47 of a bank slip, 48 of a utility or a tax, or 44 as a scanner reads them.
    if (![44, 47, 48].includes(bar_code.replace(/\D/g, '').length))
      refuse(400, `Confira o código de barras de "${description}"`);
    if (due_date < now && !before) refuse(400, `Prazo de pagamento excedido: "${description}"`);
  }
}

function requireProperty(services: Services, database: string, lease: Checked, before?: StoredLease): void {
  const property =
    (lease.property_id && propertyRecords(services).get(database, lease.property_id)) ||
    refuse(400, 'Property not available');
  const stay = lease.lease_type === 'vacation_rental';
  const moves = !before || isOver(before) || before.property_id !== lease.property_id;
  if (moves && !property.active) refuse(400, 'Property not active');
  if (!property.owners.length) refuse(400, 'Property has not owner');
  const others = leaseRecords(services)
    .all(database, { property: property.db_id, over: false })
    .filter((other) => other.db_id !== lease.db_id);
  if (moves && (property.status === 'solded' || others.some((other) => other.lease_type !== 'vacation_rental')))
    refuse(400, 'Property not available');
  if (!stay) return;
  const taken = [
    ...others.map((other) => [other.start_at, other.end_at]),
    ...property.property_calendar
      .filter((period) => !isStay(period, before))
      .map((period) => [period.initial_date, period.final_date]),
  ];
  const [start, end] = [Date.parse(lease.start_at), Date.parse(lease.end_at)];
  if (taken.some(([from, to]) => Date.parse(from!) < end && start < Date.parse(to!)))
    refuse(400, 'Property unavailable in this date');
}
