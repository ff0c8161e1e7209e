import { toCents } from '#core/money/money';
import { refuse } from '#local/refusal';
import type { Lease } from '#leases/lease';
import { leaseStatuses, leaseTypes } from '#leases/lease-enums';
import { fillLeaseGuarantee, fillLeaseInsurance, type LeaseInsurance } from '#leases/lease-guarantee';
import { isCredit } from '#leases/item-kinds';
import { fillLeaseItem, isWithholding } from '#leases/lease-item';
import { refuseField } from '#local/rest/shapes';
import type { OwnerShare } from '#properties/property';
import { withIds } from './billing/coverage.ts';
import { itemsIn } from './calculation-body.ts';
import { plainFields, type StoredLease } from './lease-records.ts';

/** A lease or some of its fields, as the client sends it. */
export type SentLease = Partial<Lease> & {
  /** Only sent if the user changed the owners of the property. */
  owners?: OwnerShare[];
};

export const toShares = (owners: readonly OwnerShare[]): { id: number; percentage: number }[] =>
  owners
    .map(({ id, db_key, percentage }) => ({ id: Number(id ?? db_key), percentage: Number(percentage) || 0 }))
    .filter((owner) => owner.id);

/** True if the sent fields can affect what is billed: all but files and checklist, which are saved separately. */
export const changesTerms = (sent: SentLease): boolean =>
  Object.keys(sent).some((name) => name !== 'files' && name !== 'checklist');

const keyOf = (contact: { db_id?: string | number | null; contact_id?: string | number | null }): number =>
  Number(contact.db_id ?? contact.contact_id) || 0;

/**
 * Fields that null clears. In other fields null means no change: `next_invoice_start_at`, for example, is null for
 * leases that aren't billed, but the stored date is still needed.
 */
const NULLABLE = new Set<string>([
  'next_rental_value',
  'guests',
  'additional_guests',
  'additional_value_guest',
  'service_fee',
]);

/** The changes to a stored lease. Fields that weren't sent stay as they are. */
export function changesOf(sent: SentLease, before?: StoredLease): Partial<StoredLease> {
  const changes: Partial<StoredLease> = {};
  for (const field of plainFields)
    if (sent[field] !== undefined && (sent[field] !== null || NULLABLE.has(field)))
      Object.assign(changes, { [field]: sent[field] });
  if (changes.status && !leaseStatuses.includes(changes.status)) refuse(400, 'Invalid request');
  if (changes.lease_type && !leaseTypes.includes(changes.lease_type)) refuse(400, 'Invalid request');
  if (changes.due_day !== undefined && !/^(0?[1-9]|[12]\d|3[01]|last_day\w*)$/.test(changes.due_day))
    refuseField('due_day');
  if (changes.last_annual_readjustment_at === '') delete changes.last_annual_readjustment_at;
  if (sent.value !== undefined) changes.value = toCents(Number(sent.value) || 0);
  if (sent.property !== undefined) changes.property_id = Number(sent.property?.db_id) || null;
  if (sent.reserve_id) changes.reserve_id = sent.reserve_id;
  if (sent.tenants)
    changes.tenants = sent.tenants
      .map((tenant) => ({ id: keyOf(tenant), payer: tenant.payer === true }))
      .filter((tenant) => tenant.id);
  if (sent.guarantee) {
    const { guarantee_type, start_at, end_at, sponsors, details } = fillLeaseGuarantee(sent.guarantee);
    changes.guarantee = { guarantee_type, start_at, end_at, details, sponsors: sponsors.map(keyOf).filter(Boolean) };
  }
  if (sent.beneficiaries)
    changes.beneficiaries = sent.beneficiaries.map((payee) => ({
      id: keyOf(payee),
      percent: Number(payee.percent) || 0,
      bank_account: payee.bank_data?.id ?? null,
      split_pix: payee.split_pix
        ? { pix_key: payee.split_pix.pix_key, pix_key_type: payee.split_pix.pix_key_type }
        : null,
    }));
  if (sent.items)
    changes.items = withIds(
      itemsIn(sent)
        // Withheld taxes are calculated for each invoice.
        .filter((item) => item.action !== 'DELETE' && !isWithholding(item))
        .map(({ action: _, ...item }) =>
          fillLeaseItem({ ...item, value: isCredit(item) ? -Math.abs(item.value) : item.value }),
        ),
    );
  if (sent.insurances) changes.insurances = insurancesOf(sent.insurances, before);
  return changes;
}

/** Keeps the policy number and status of hired insurances: they can't be set by saving a lease. */
function insurancesOf(sent: readonly LeaseInsurance[], before?: StoredLease): LeaseInsurance[] {
  const hired = new Map(before?.insurances.map((insurance) => [insurance.insurance_id, insurance.status]));
  return sent
    .filter((insurance) => insurance.action !== 'DELETE' || insurance.insurance_id)
    .map((insurance) => {
      const {
        action: _,
        loading: _busy,
        item_created: _item,
        ...own
      } = insurance as LeaseInsurance & { loading?: boolean; item_created?: boolean };
      const known = !!own.insurance_id && hired.has(own.insurance_id);
      return fillLeaseInsurance({
        ...own,
        insurance_id: known ? own.insurance_id : null,
        status: known ? hired.get(own.insurance_id)! : '',
      });
    });
}
