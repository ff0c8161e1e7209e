import { type Fault, faultsOf } from '../inputs/faults';
import { isKept } from '../inputs/items/item-rules';
import type { Lease } from '../lease';
import type { LeaseGuarantee } from '../lease-guarantee';

/** The label for the sponsors of this kind of guarantee; undefined for kinds without sponsors. */
export function sponsorLabel(kind: LeaseGuarantee['guarantee_type']): string | undefined {
  if (kind === 'none' || kind === 'kavori') return undefined;
  if (kind === 'credpago') return 'organization_default_credpago';
  return kind.includes('bond') ? 'insurer' : 'responsible';
}

/** Faults in the guarantee. A lease in progress has none, since it may still be incomplete. */
export function guaranteeFaults({ guarantee, status, db_id }: Pick<Lease, 'guarantee' | 'status' | 'db_id'>): Fault[] {
  const { guarantee_type: kind, sponsors, start_at, end_at, details } = guarantee;
  const label = sponsorLabel(kind);
  if (status === 'in_progress' || !label) return [];
  const personal = kind === 'guarantor' || kind === 'bail';
  const negative = (details.value ?? 0) < 0;
  return faultsOf([
    // The insurer is asked for a price once the lease is stored.
    [
      !(sponsors[0]?.contact_id ?? sponsors[0]?.db_id) || (kind === 'migra_surety_bond' && !db_id),
      `${label}_sponsor_missing`,
    ],
    [!start_at || !end_at, 'guarantee_start_date_missing'],
    [!kind, 'guarantee_type_missing', 'kind'],
    [(personal || kind === 'credpago') && negative, 'guarantee_value_missing', 'value'],
    [personal && !details[`${kind}_type`], 'guarantee_guarantor_type_missing', 'type'],
    [kind === 'surety_bond' && !details.surety_bond_number, 'surety_bond_policy_number_missing', 'number'],
    [kind === 'surety_bond' && negative, 'surety_bond_value_missing', 'value'],
    [kind === 'surety_bond' && (details.capital_value ?? 0) < 0, 'surety_bond_capital_value_missing', 'capital'],
    [
      kind === 'bond_application' && !/[1-9]/.test(String(details.bond_application_number ?? '')),
      'surety_bond_application_number_missing',
      'number',
    ],
    [kind === 'bond_application' && negative, 'surety_bond_application_value_missing', 'value'],
  ]);
}

/** Skips removed insurances, which the user can't see or correct. */
export function insuranceFaults({ insurances }: Pick<Lease, 'insurances'>): Fault[] {
  return insurances.filter(isKept).flatMap(({ value, description }) =>
    faultsOf([
      [value < 0, 'insurance_value_missing'],
      [!description.trim(), 'insurance_description_missing'],
    ]),
  );
}
