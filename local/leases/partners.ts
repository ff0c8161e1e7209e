/*
 * Quotes, hires and cancels guarantees and insurances of leases. The handlers in `partnerQuotes`
 * check rights and return prices without changing a lease. The hire route loads the lease, returns
 * an existing policy if there is one, and otherwise checks the tenant or the insurance entry,
 * saves the result on the lease and then announces it with `tellLease`. Insurances and bonds also
 * add an item that charges their installments, and canceling a fire insurance removes that item
 * again.
 */
import { digitsOf } from '#core/texts/digits';
import { partnerRefusals } from '#leases/guarantee/server-refusals';
import { contactRecords, phonesOf, type StoredContact, taxNumberOf } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { integrationOf } from '#local/integrations/entries';
import { type Reason, refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { HireRequest } from '#leases/lease-answers';
import type { LeaseInsurance } from '#leases/lease-guarantee';
import { chargeOfInsurance, fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { type CalculationBody, numberIn } from './calculation-body.ts';
import { tellLease } from './lease-effects.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { BOND_ITEM } from './billing/items-left.ts';
import { payerOf } from './billing/next-invoice.ts';
import { fireInsurance, rentGuarantee, suretyBond } from './partner-quotes.ts';

type Asking = Call<CalculationBody>;

/** The description of the item that charges a hired fire insurance to the tenant. */
export const INSURANCE_ITEM = 'Seguro incêndio';

/**
 * Callers get a lease in any case, because `refuse` ends the request with 404 if none is found.
 */
function leaseWith(services: Services, database: string, id: unknown): StoredLease {
  return leaseRecords(services).get(database, String(id ?? '')) ?? refuse(404, 'leaseNotFound');
}

/**
 * The tenant is the contact that pays the lease. A lease without a payer is looked up with id 0,
 * and callers must handle undefined.
 */
function tenantOf(services: Services, database: string, lease: StoredLease): StoredContact | undefined {
  return contactRecords(services).get(database, payerOf(lease) ?? 0);
}

function requireBroker(services: Services, database: string): void {
  if (!integrationOf(services, database, 'migraSeguros')?.active) refuse(400, `${partnerRefusals.insurerIsOff}!`);
}

/** Hires insurances and guarantees. The answers of the insurers are invented, and marked with `simulated`. */
export function registerHiring(services: Services): void {
  const { api } = services;
  const area = 'lease_management';
  api.post<HireRequest>('/lease/hire', { area }, (call) => hire(services, call));
  api.delete('/lease/:id/insurance/:insurance', { area, needs: 'read_write' }, (call) =>
    cancelInsurance(services, call),
  );
}

/**
 * `changes` is partial only at the top level, so callers spread the current `guarantee` or
 * `notification` into theirs to keep the other fields.
 */
function update(services: Services, database: string, lease: StoredLease, changes: Partial<StoredLease>): void {
  leaseRecords(services).update(database, lease.db_id, { ...changes, updated_at: new Date().toISOString() });
}

/** A second request returns the first policy, so that nothing is hired and charged twice. */
function hire(services: Services, call: Call<HireRequest>): object {
  const lease = leaseWith(services, call.database, call.body.lease_id);
  // This comes before the broker check because CredPago doesn't depend on the insurers'
  // integration.
  if (call.body.insurance_type === 'credpago') return hireCredPago(services, call, lease);
  requireBroker(services, call.database);
  // Everything that is neither `credpago` nor `bail_insurance` is handled as a fire insurance.
  return call.body.insurance_type === 'bail_insurance'
    ? hireBond(services, call, lease)
    : hireFireInsurance(services, call, lease);
}

function hireCredPago(services: Services, { database, user }: Call, lease: StoredLease): object {
  const { guarantee } = lease;
  // The `property_id` in the guarantee's details marks an earlier hiring. A repeated request ends
  // here, before the tenant is checked and without another message.
  if (guarantee.details.property_id) return { property_id: guarantee.details.property_id };
  const tenant = tenantOf(services, database, lease);
  if (!tenant || !phonesOf(tenant).length) refuse(400, 'tenantPhoneMissing');
  // Only a person needs a birthday; an organization passes without one.
  if (!tenant.values['birthday'] && tenant.type === 'person') refuse(400, 'tenantBirthdayMissing');
  const property_id = String(lease.property_id);
  update(services, database, lease, { guarantee: { ...guarantee, details: { ...guarantee.details, property_id } } });
  tellLease(services, database, lease, 'lease_guarantee_hired', user.uid, 'CredPago');
  return { property_id, simulated: true };
}

function hireBond(services: Services, { database, body, user }: Call<HireRequest>, lease: StoredLease): object {
  const { guarantee } = lease;
  const { surety_bond_number: policy } = guarantee.details;
  // A policy number counts as hired only together with this guarantee type. A number left in the
  // details under another type doesn't stop a new hiring.
  if (policy && guarantee.guarantee_type === 'migra_surety_bond') return { surety_bond_number: policy };
  const missing = missingData(tenantOf(services, database, lease), body);
  // The refusal names all missing fields at once: a tenant without birthday and city gives
  // `dataNascimento_Principal;cidade_Principal`.
  if (missing.length) refuse(400, missing.map((field) => `${field}_Principal`).join(';') as Reason);
  const surety_bond_number = `SIMULADO-${lease.code}-${digitsOf(agencyDay())}`;
  const recurrent_value = numberIn(body, 'insurance_recurrent_value');
  const recurrent_total = numberIn(body, 'insurance_recurrent_total');
  const details = {
    ...guarantee.details,
    surety_bond_number,
    contract_id: surety_bond_number,
    value: numberIn(body, 'insurance_value'),
    recurrent_value,
    recurrent_total,
  };
  // The policy and the item that charges it are saved in one update, so that neither is stored
  // without the other.
  update(services, database, lease, {
    guarantee: { ...guarantee, details },
    items: [...lease.items, installments(BOND_ITEM, recurrent_value, recurrent_total)],
  });
  tellLease(services, database, lease, 'lease_guarantee_hired', user.uid, `Porto Seguro ${surety_bond_number}`);
  return { surety_bond_number, simulated: true };
}

function hireFireInsurance(
  services: Services,
  { database, body, user }: Call<HireRequest>,
  lease: StoredLease,
): object {
  // `index_to_save` is the position of the insurance in the stored lease, so the entry must have
  // been saved before it can be hired.
  const place = numberIn(body, 'index_to_save');
  const insurance = lease.insurances[place] ?? refuse(404, 'Insurance not found');
  if (insurance.insurance_id) return { insurance_id: insurance.insurance_id };
  // The number counts the entries that have an id, including canceled ones: after two policies the
  // next one ends in 3.
  const insurance_id = `SIMULADO-${lease.code}-${lease.insurances.filter((one) => one.insurance_id).length + 1}`;
  const item = installments(INSURANCE_ITEM, numberIn(body, 'installment_value'), numberIn(body, 'installments_number'));
  // The terms are read from the item, not from the body, so that both agree. A request for 0
  // installments becomes 1 in the item, and therefore here too.
  const terms = { installments: item.repeat_total, installment_value: item.value };
  const hired: LeaseInsurance = { ...insurance, ...terms, source: 'migra', insurance_id, status: 'active' };
  // `with` returns a copy of the list in which only the hired entry is replaced, so the positions
  // of the other insurances don't change.
  update(services, database, lease, {
    insurances: lease.insurances.with(place, hired),
    items: [...lease.items, item],
    notification: { ...lease.notification, send_insurance_closeduedate_to_tenant: false },
  });
  tellLease(services, database, lease, 'lease_insurance_hired', user.uid, insurance_id);
  return { insurance_id, simulated: true };
}

function cancelInsurance(services: Services, { database, params, user }: Call): object {
  const lease = leaseWith(services, database, params['id']);
  // Only an active policy is found, so canceling twice is refused. If nothing matches, the
  // position is -1, which reads undefined from the list and leads to the 404.
  const place = lease.insurances.findIndex(
    (one) => one.insurance_id === params['insurance'] && one.status === 'active',
  );
  const insurance = lease.insurances[place] ?? refuse(404, 'Insurance not found');
  // Remove the charge. Invoices that include it stay, and the user can add the item again.
  const charge = chargeOfInsurance(lease.items, lease.insurances, insurance);
  // The policy stays in the list as canceled and keeps its id. The item is removed by its
  // position, so other items with the same description stay.
  leaseRecords(services).update(database, lease.db_id, {
    insurances: lease.insurances.with(place, { ...insurance, status: 'canceled' }),
    items: lease.items.filter((_, i) => i !== charge),
  });
  tellLease(services, database, lease, 'lease_insurance_canceled', user.uid, params['insurance']);
  return {};
}

/** Calculates the partners' prices, by the type of calculation. */
export const partnerQuotes: Record<string, (services: Services, call: Asking) => unknown> = {
  // Rights are checked first, so a user without them learns nothing about the integration or the
  // lease.
  guarantee: (services, call) => {
    const { database, body } = call;
    requireRight(call);
    requireBroker(services, database);
    const tenant = body['lease_id']
      ? tenantOf(services, database, leaseWith(services, database, body['lease_id']))
      : undefined;
    // The document may be in the request or belong to the payer of the stored lease. Without a
    // lease only the request counts.
    if (!digitsOf(body['tenant_document']) && !(tenant && taxNumberOf(tenant))) refuse(400, 'tenantHasNoDocument');
    return suretyBond(body);
  },
  credpago: (services, call) => {
    requireRight(call);
    if (!integrationOf(services, call.database, 'credPago')?.active) refuse(400, 'creditFirmIsOff');
    return rentGuarantee(call.body);
  },
  // Unlike the other two calculations, this one doesn't accept rights on deals instead of leases.
  fire_insurance: (_, call) => {
    call.require('lease_management', 'read');
    return fireInsurance(call.body);
  },
};

/** Quotes for a stored lease need rights on leases; other quotes need rights on leases or deals. */
const requireRight = (call: Asking): void =>
  call.require(
    call.body['lease_id'] || call.level('lease_management') !== 'without_permission' ? 'lease_management' : 'deal',
    'read',
  );

/** The data that the insurer needs and the tenant lacks, by the insurer's field names. */
function missingData(tenant: StoredContact | undefined, body: CalculationBody): string[] {
  // Without a tenant there are no values, so each field is reported except the mother's name,
  // which comes from the request. An organization needs neither a birthday nor a mother's name.
  const { values = {} } = tenant ?? {};
  return [
    ['dataNascimento', tenant?.type === 'organization' || values['birthday']],
    ['cpfCnpj', tenant && taxNumberOf(tenant)],
    ['cep', values['zipcode']],
    ['cidade', values['city']],
    ['tenant_mother_name', tenant?.type === 'organization' || body['tenant_mother_name']],
  ].flatMap(([field, known]) => (known ? [] : [String(field)]));
}

/** An item that charges the tenant in monthly installments. */
const installments = (description: string, value: number, repeat_total: number): LeaseItem =>
  fillLeaseItem({
    description,
    value,
    repeat_value: value,
    repeat_total: Math.max(repeat_total, 1),
    recurrent: repeat_total > 1,
    created_at: agencyDay(),
  });
