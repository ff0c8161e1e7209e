/*
 * Turns the type and id of a request into one common shape: what the record is, what it is called
 * and which access level the caller has on it. The type is first mapped to a kind, and the kind
 * decides which store is read and which rule gives the level. `parentOf` reports a missing record
 * as undefined and leaves the level for its caller to check, while `requireParent` builds on it
 * and turns both cases into refusals.
 */
import type { AccessLevel } from '#core/user/user-rules';
import { contactRecords } from '#local/contacts/contact-records';
import { levelOnContact } from '#local/contacts/contact-rights';
import { levelOnBoard } from '#local/deals/deal-access';
import { findDeal } from '#local/deals/deal-codes';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty, levelOnProperty } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows, levelOn } from '#local/rest/rights';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { addressLine } from '#properties/address-line';
import type { HistoryParent } from './history.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

/** A record that has a history. */
export interface ParentRecord {
  /**
   * May differ from the type in the request: a `duplicate` gives `property`, and contacts give
   * their stored type.
   */
  kind: HistoryParent;
  db_id: string;
  code: string;
  title: string;
  /**
   * The level of the user who makes the request, so a `ParentRecord` must not be reused for
   * another user.
   */
  level: AccessLevel;
}

/** The `parent_type` of requests. */
const KINDS = new Map<string, HistoryParent>([
  ['person', 'person'],
  ['organization', 'organization'],
  ['lead', 'lead'],
  ['property', 'property'],
  ['duplicate', 'property'],
  ['deal', 'deal'],
  ['lease', 'lease'],
  ['contract', 'contract'],
]);

/** Returns the code and title of a lease or contract. Set by the areas of these records. */
type Names = (database: string, id: string) => { code: string; title: string } | undefined;
/**
 * Until a function is set for the services, `parentOf` gives leases an empty code and title.
 */
export const namesLease = new Hook<Names>();
export const namesContract = new Hook<Names>();

/** Finds a record by the type and id of a request. Undefined for types without a history. */
export function parentOf(services: Services, call: Caller, type: string, id: string): ParentRecord | undefined {
  // Upper and lower case don't matter: `Person` finds `person`. An unlisted type such as
  // `revision` gives undefined here.
  const kind = KINDS.get(type.toLowerCase());
  const { database, rules } = call;
  if (kind === undefined) return undefined;
  if (kind === 'property') {
    // The title uses the property as this caller may know it, and falls back to the code if that
    // leaves no address line.
    const property = propertyRecords(services).get(database, id);
    return (
      property && {
        kind,
        db_id: id,
        code: property.code,
        title: addressLine(knownProperty(call, property)) || property.code,
        level: levelOnProperty(call, property),
      }
    );
  }
  if (kind === 'deal') {
    // The id in the result comes from the deal that was found and not from the request, because
    // `findDeal` does the matching.
    const deal = findDeal(services, database, id);
    return (
      deal && {
        kind,
        db_id: String(deal.db_id),
        code: String(deal.number),
        title: deal.title,
        level: levelOnBoard(services, call, deal),
      }
    );
  }
  if (kind === 'lease' || kind === 'contract') {
    // If a function is set and returns undefined, there is no such record. The level is the same
    // for all leases and contracts, since it depends on one rule and not on the record.
    const names = (kind === 'lease' ? namesLease : namesContract).get(services);
    const named = names ? names(database, id) : { code: '', title: '' };
    return named && { kind, db_id: id, ...named, level: levelOn(rules, 'lease_management') };
  }
  // People, organizations and leads share one store. A request for a `lead` that has become a
  // person therefore still finds it, with the kind `person`.
  const contact = contactRecords(services).get(database, id);
  return (
    contact && {
      kind: contact.type,
      db_id: id,
      code: contact.code,
      title: contact.name,
      level: levelOnContact(call, contact),
    }
  );
}

/** Like `parentOf`, but refuses users without this level on the record. */
export function requireParent(
  services: Services,
  call: Caller,
  type: string,
  id: string,
  needed: AccessLevel,
): ParentRecord {
  // A missing record is refused with 404 before the level is compared, so 403 means that the
  // record exists.
  const parent = parentOf(services, call, type, id) ?? refuse(404, 'Not found');
  return allows(parent.level, needed) ? parent : refuse(403, 'notPermitted');
}
