/*
 * Builds the full record of a lease that isn't stored yet: general defaults first, then empty
 * values for the stored form, then what the caller gave.
 */
import { agencyDay } from '#local/settings/agency-day';
import { fillLease } from '#leases/lease';
import type { StoredLease } from './lease-records.ts';

/** A new lease with defaults for all missing fields. */
export function newLease(
  given: Partial<StoredLease>,
  created_at = new Date().toISOString(),
): Omit<StoredLease, 'db_id' | 'code'> {
  const {
    db_id: _id,
    code: _code,
    property: _property,
    tenants: _tenants,
    beneficiaries: _payees,
    guarantee: { sponsors: _sponsors, ...guarantee },
    next_invoice: _next,
    next_invoice_value: _value,
    ...usual
  } = fillLease({ start_at: given.start_at ?? agencyDay() });
  // Later entries win, so a given value replaces a default, while a given null or undefined leaves
  // it. `created_at` comes last and is taken from the parameter.
  return {
    ...usual,
    property_id: null,
    owners: null,
    tenants: [],
    guarantee: { ...guarantee, sponsors: [] },
    beneficiaries: [],
    readjustments: [],
    created_by: '',
    updated_at: created_at,
    ...Object.fromEntries(Object.entries(given).filter(([, value]) => value !== null && value !== undefined)),
    items: given.items ?? [],
    created_at,
  };
}
