/*
 * Turns a stored contact, property, lease, contract or agency into one small `TextRecord` shape:
 * type, id as text, code, name and whether the caller may edit it. Each function gets the caller's
 * rights and a record that is already loaded, except that the agency's name comes from its
 * parameters. Nothing here is stored or refused; a missing right only makes `editable` false.
 */
import { levelOnContact } from '#local/contacts/contact-rights';
import type { StoredContact } from '#local/contacts/contact-records';
import type { StoredContract } from '#local/contracts/contract-records';
import type { StoredLease } from '#local/leases/lease-records';
import type { StoredProperty } from '#local/properties/property-records';
import { levelOnProperty } from '#local/properties/property-rights';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import type { TextRecord } from '#mail/text-template';

type Caller = Pick<Call, 'user' | 'rules'>;

// Records that fill in a text, so that the client can open those with missing values.

export const contactRecord = (call: Caller, contact: StoredContact): TextRecord => {
  const { type, db_id, code, name } = contact;
  return { type, db_id: String(db_id), code, name, editable: allows(levelOnContact(call, contact), 'read_write') };
};

/**
 * A property has no separate name here, so its code serves as both `code` and `name`.
 */
export const propertyRecord = (call: Caller, property: StoredProperty): TextRecord => {
  const { db_id, code } = property;
  const editable = allows(levelOnProperty(call, property), 'read_write');
  return { type: 'property', db_id: String(db_id), code, name: code, editable };
};

/**
 * Leases and contracts both depend on the `lease_management` right, so a caller can edit both or
 * neither.
 */
const agreementRecord =
  (type: 'lease' | 'contract') =>
  ({ rules }: Caller, { db_id, code }: StoredLease | StoredContract): TextRecord => {
    const editable = allows(levelOn(rules, 'lease_management'), 'read_write');
    return { type, db_id: String(db_id), code, name: code, editable };
  };
export const leaseRecord = agreementRecord('lease');
export const contractRecord = agreementRecord('contract');

/**
 * The database name is the id. Without a trade mark the name is empty.
 */
export const agencyRecord = (services: Services, { database, rules }: Caller & Pick<Call, 'database'>): TextRecord => {
  const name = agencyParameters(services, database).real_estate_data?.trade_mark ?? '';
  return { type: 'real_estate', db_id: database, code: '', name, editable: rules.admin === true };
};
