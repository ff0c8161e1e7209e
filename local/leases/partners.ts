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
import { type Asked, numberIn } from './asked.ts';
import { tellLease } from './lease-effects.ts';
import { leaseRecords, type StoredLease } from './lease-records.ts';
import { payerOf } from './billing/next-invoice.ts';
import { fireInsurance, rentGuarantee, suretyBond } from './partner-quotes.ts';

type Asking = Call<Asked>;

/** What the tenant pays for what was hired. */
export const BOND_ITEM = 'Seguro fiança';
export const INSURANCE_ITEM = 'Seguro incêndio';

function leaseWith(services: Services, database: string, id: unknown): StoredLease {
  return leaseRecords(services).get(database, String(id ?? '')) ?? refuse(404, 'leaseNotFound');
}

function tenantOf(services: Services, database: string, lease: StoredLease): StoredContact | undefined {
  return contactRecords(services).get(database, payerOf(lease) ?? 0);
}

function requireBroker(services: Services, database: string): void {
  if (!integrationOf(services, database, 'migraSeguros')?.active) refuse(400, `${partnerRefusals.insurerIsOff}!`);
}

/**
 * Hires insurances and guarantees. No insurer is asked: this machine answers in their place, refusals
 * included, and says so in what it answers.
 */
export function registerHiring(services: Services): void {
  const { api } = services;
  const leases = leaseRecords(services);

  api.post<HireRequest>('/lease/hire', { area: 'lease_management' }, ({ database, body, user }) => {
    const lease = leaseWith(services, database, body.lease_id);
    const tenant = tenantOf(services, database, lease);
    const update = (changes: Partial<StoredLease>): StoredLease =>
      leases.update(database, lease.db_id, { ...changes, updated_at: new Date().toISOString() })!;
    if (body.insurance_type === 'credpago') {
      if (lease.guarantee.details.property_id) return { property_id: lease.guarantee.details.property_id };
      if (!tenant || !phonesOf(tenant).length) refuse(400, 'tenantPhoneMissing');
      if (!tenant.values['birthday'] && tenant.type === 'person') refuse(400, 'tenantBirthdayMissing');
      const property_id = String(lease.property_id);
      update({ guarantee: { ...lease.guarantee, details: { ...lease.guarantee.details, property_id } } });
      tellLease(services, database, lease, 'lease_guarantee_hired', user.uid, 'CredPago');
      return { property_id, simulated: true };
    }
    requireBroker(services, database);
    if (body.insurance_type === 'bail_insurance') {
      // Nothing is hired twice, and so nothing is charged twice.
      const { surety_bond_number: policy } = lease.guarantee.details;
      if (policy && lease.guarantee.guarantee_type === 'migra_surety_bond') return { surety_bond_number: policy };
      const missing = missingData(tenant, body);
      if (missing.length) refuse(400, missing.map((field) => `${field}_Principal`).join(';') as Reason);
      const surety_bond_number = `SIMULADO-${lease.code}-${digitsOf(agencyDay())}`;
      const [value, recurrent_value, recurrent_total] = [
        'insurance_value',
        'insurance_recurrent_value',
        'insurance_recurrent_total',
      ].map((name) => numberIn(body, name));
      const details = {
        ...lease.guarantee.details,
        surety_bond_number,
        contract_id: surety_bond_number,
        value,
        recurrent_value,
        recurrent_total,
      };
      const item = installments(BOND_ITEM, recurrent_value!, recurrent_total!);
      update({ guarantee: { ...lease.guarantee, details } as StoredLease['guarantee'], items: [...lease.items, item] });
      tellLease(services, database, lease, 'lease_guarantee_hired', user.uid, `Porto Seguro ${surety_bond_number}`);
      return { surety_bond_number, simulated: true };
    }
    const place = numberIn(body, 'index_to_save');
    const insurance = lease.insurances[place] ?? refuse(404, 'Insurance not found');
    if (insurance.insurance_id) return { insurance_id: insurance.insurance_id };
    const insurance_id = `SIMULADO-${lease.code}-${lease.insurances.filter((one) => one.insurance_id).length + 1}`;
    const item = installments(
      INSURANCE_ITEM,
      numberIn(body, 'installment_value'),
      numberIn(body, 'installments_number'),
    );
    const terms = { installments: item.repeat_total, installment_value: item.value };
    const hired: LeaseInsurance = { ...insurance, ...terms, source: 'migra', insurance_id, status: 'active' };
    update({
      insurances: lease.insurances.with(place, hired),
      items: [...lease.items, item],
      notification: { ...lease.notification, send_insurance_closeduedate_to_tenant: false },
    });
    tellLease(services, database, lease, 'lease_insurance_hired', user.uid, insurance_id);
    return { insurance_id, simulated: true };
  });

  api.delete('/lease/:id/insurance/:insurance', { area: 'lease_management', needs: 'read_write' }, (call) => {
    const lease = leaseWith(services, call.database, call.params['id']);
    const place = lease.insurances.findIndex(
      (one) => one.insurance_id === call.params['insurance'] && one.status === 'active',
    );
    const insurance = lease.insurances[place] ?? refuse(404, 'Insurance not found');
    // What was billed stays so. Nobody pays on for what has ended, unless the user puts the item back.
    const charge = chargeOfInsurance(lease.items, lease.insurances, insurance);
    leases.update(call.database, lease.db_id, {
      insurances: lease.insurances.with(place, { ...insurance, status: 'canceled' }),
      items: lease.items.filter((_, i) => i !== charge),
    });
    tellLease(services, call.database, lease, 'lease_insurance_canceled', call.user.uid, call.params['insurance']);
    return {};
  });
}

/** What the partners ask for their services, by the kind of calculation. */
export const partnerQuotes: Record<string, (services: Services, call: Asking) => unknown> = {
  guarantee: (services, call) => {
    const { database, body } = call;
    requireRight(call);
    requireBroker(services, database);
    const tenant = body['lease_id']
      ? tenantOf(services, database, leaseWith(services, database, body['lease_id']))
      : undefined;
    if (!digitsOf(body['tenant_document']) && !(tenant && taxNumberOf(tenant))) refuse(400, 'tenantHasNoDocument');
    return suretyBond(body);
  },
  credpago: (services, call) => {
    requireRight(call);
    if (!integrationOf(services, call.database, 'credPago')?.active) refuse(400, 'creditFirmIsOff');
    return rentGuarantee(call.body);
  },
  fire_insurance: (_, call) => {
    call.require('lease_management', 'read');
    return fireInsurance(call.body);
  },
};

/** A saved lease is the business of those who look after leases; without one it is a deal's. */
const requireRight = (call: Asking): void =>
  call.require(
    call.body['lease_id'] || call.level('lease_management') !== 'without_permission' ? 'lease_management' : 'deal',
    'read',
  );

/** What the insurer wants to know of a tenant, by its own names. */
function missingData(tenant: StoredContact | undefined, body: Asked): string[] {
  const { values = {} } = tenant ?? {};
  return [
    ['dataNascimento', tenant?.type === 'organization' || values['birthday']],
    ['cpfCnpj', tenant && taxNumberOf(tenant)],
    ['cep', values['zipcode']],
    ['cidade', values['city']],
    ['tenant_mother_name', tenant?.type === 'organization' || body['tenant_mother_name']],
  ].flatMap(([field, known]) => (known ? [] : [String(field)]));
}

/** What is hired is paid with the rent, part by part. */
const installments = (description: string, value: number, repeat_total: number): LeaseItem =>
  fillLeaseItem({
    description,
    value,
    repeat_value: value,
    repeat_total: Math.max(repeat_total, 1),
    recurrent: repeat_total > 1,
    created_at: agencyDay(),
  });
