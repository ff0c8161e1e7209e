import { requireLinkable } from '#local/contacts/contact-rights';
import { foldAccents } from '#core/texts/fold-accents';
import { differ } from '#core/utils/differ';
import { applyHomeState, markHome, tellOfInactivation } from '#local/homes/home-state';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import { listNeighborhood } from '#local/settings/neighborhoods';
import { agencyParameters, sayFor } from '#local/settings/parameters';
import { whyNotDeleted } from '#local/store/deletion-guards';
import { tellHistory } from '#local/timeline/history';
import { keepRevision } from '#local/timeline/revisions';
import { withCode, withoutCode } from '#properties/site-url';
import { newProperty } from './new-property.ts';
import { type AnyProperty, changesOf } from './property-changes.ts';
import { countPending } from './property-lists.ts';
import { listedBy, plainAddress, propertyRecords, type StoredProperty, usersOf } from './property-records.ts';
import { requireOnProperty, withoutHidden } from './property-rights.ts';
import { letOthersFollowOwners, tellsVisitors } from './property-hooks.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/** The states' names in history entries, which are in Portuguese. */
const STATUS_WORDS: Record<string, string> = {
  available: 'Disponível',
  solded: 'Vendido',
  rented: 'Alugado',
  reserved: 'Reservado',
  with_proposal: 'Com proposta',
  pending: 'Pendente',
};

const peopleOf = ({ owners = [], links = [] }: Partial<StoredProperty>): (string | number)[] => [
  ...owners.map((owner) => owner.id),
  ...links.map((link) => link.contact_id),
];

export function createProperty(services: Services, call: Caller, sent: AnyProperty): StoredProperty {
  const { database, user, rules } = call;
  const records = propertyRecords(services);
  const mayWrite = rules.admin || allows(rules.property?.own, 'read_write');
  if (!mayWrite && !rules.property?.pending) refuse(403, 'notPermitted');
  // A device that got no reply sends the same record again.
  const clientId = sent._id && `${user.uid}:${sent._id}`;
  const [known] = clientId ? records.all(database, { client_id: clientId }) : [];
  if (known) return known;

  return services.db.transaction(() => {
    const changes = changesOf(services, database, sent);
    requireLinkable(services, call, peopleOf(changes));
    const links = changes.links ?? [];
    const property = newProperty({
      ...changes,
      links: usersOf({ links }).length ? links : [listedBy(user.uid), ...links],
      ...(!mayWrite && { status: 'pending' }),
      set_status: mayWrite ? (changes.status ?? 'available') : 'pending',
      ...(clientId && { client_id: clientId }),
    });
    const { db_id, code } = records.insert(database, { ...property, ...codeOf(services, database, sent) });
    // The address on the site ends in the code, which the form didn't know.
    const stored = records.update(database, db_id, { site_url: withCode(property.site_url, code) })!;
    letUnitsFollow(services, database, stored);
    listPlace(services, database, stored);
    tellCreated(services, database, db_id, user.uid);
    countPending(services, database, stored);
    keepRevision(services, database, { kind: 'property', id: stored.db_id, after: stored, by: user.uid });
    return stored;
  });
}

export function tellCreated(services: Services, database: string, id: number, by: string): void {
  tellHistory(services, database, {
    of: [['property', id]],
    type: 'system',
    details: { title: 'property_created' },
    by,
  });
}

export function changeProperty(
  services: Services,
  call: Caller,
  before: StoredProperty,
  sent: AnyProperty,
): StoredProperty {
  const { database, user } = call;
  const records = propertyRecords(services);
  requireOnProperty(call, before, 'read_write');
  return services.db.transaction(() => {
    const { code } = codeOf(services, database, sent, before);
    if (code) propertyRecords(services).recode(database, before.db_id, code);
    const { status, ...changes } = changesOf(services, database, withoutHidden(call, before, sent), before);
    requireLinkable(services, call, peopleOf(changes), peopleOf(before));
    if (code) changes.site_url = withCode(withoutCode(changes.site_url ?? before.site_url, before.code), code);
    records.update(database, before.db_id, { ...changes, owner_changes: false, updated_at: new Date().toISOString() });
    if (status && status !== before.status) markHome(services, call, before, status);
    else applyHomeState(services, database, before.db_id);
    const stored = records.get(database, before.db_id)!;
    const units = letUnitsFollow(services, database, stored, before);
    listPlace(services, database, stored);
    letOthersFollowOwners(services, database, stored, before.owners, user.uid);
    tellsVisitors.get(services)?.(database, [before, ...units], user.uid);
    tellChanges(services, database, before, stored, user.uid);
    if (before.active && !stored.active) tellOfInactivation(services, call, stored);
    countPending(services, database, before, stored);
    keepRevision(services, database, { kind: 'property', id: stored.db_id, before, after: stored, by: user.uid });
    return stored;
  });
}

/** Users check the neighborhood of a pending property before they approve it. */
function listPlace(services: Services, database: string, property: StoredProperty): void {
  if (property.status !== 'pending') listNeighborhood(services, database, property);
}

const PLACE = ['address', 'neighborhood', 'city', 'state', 'country', 'zipcode', 'latitude', 'longitude'] as const;

/**
 * Gives a building's name and corrected address to its units, and links units that named the building before it was
 * created or restored. Units with an entrance in another street keep their address. Returns the changed units as they
 * were.
 */
export function letUnitsFollow(
  services: Services,
  database: string,
  building: StoredProperty,
  before: StoredProperty = building,
): StoredProperty[] {
  const { db_id, building_name } = building;
  if (!building.building) return [];
  const records = propertyRecords(services);
  const changed: StoredProperty[] = [];
  const corrected = PLACE.filter((field) => building[field] !== before[field]);
  for (const unit of records.all(database, { building_id: db_id })) {
    const isThere = plainAddress(unit.address) === plainAddress(before.address);
    const place = corrected.filter((field) => isThere && (field === 'address' || unit[field] === before[field]));
    const changes = { building_name, ...Object.fromEntries(place.map((field) => [field, building[field]])) };
    if (!differ({ ...unit, ...changes }, unit)) continue;
    records.update(database, unit.db_id, changes);
    changed.push(unit);
  }
  if (!building_name) return changed;
  for (const unit of records.all(database, { building: false, building_name: foldAccents(building_name.trim()) }))
    if (!unit.building_id) records.update(database, unit.db_id, { building_id: db_id });
  return changed;
}

/** Deletes a property but not its pictures, so that it can be restored. */
export function removeProperty(services: Services, call: Caller, property: StoredProperty): void {
  const { database, user } = call;
  const records = propertyRecords(services);
  requireOnProperty(call, property, 'read_write_delete');
  const reason = whyNotDeleted(services, 'property', database, property.db_id);
  if (reason) refuse(400, reason);
  services.db.transaction(() => {
    for (const unit of records.all(database, { building_id: property.db_id }))
      records.update(database, unit.db_id, { building_id: null });
    records.remove(database, property.db_id);
    countPending(services, database, property);
    keepRevision(services, database, { kind: 'property', id: property.db_id, before: property, by: user.uid });
  });
}

/** The code that the user typed. Empty where the agency's codes are automatic. */
function codeOf(
  services: Services,
  database: string,
  { new_code }: AnyProperty,
  before?: StoredProperty,
): { code?: string } {
  const code = new_code?.trim();
  if (!code || code === '0' || code === before?.code) return {};
  const { codes = [] } = agencyParameters(services, database);
  if (codes.some((rule) => rule.code_type === 'property' && rule.auto_generate)) return {};
  return propertyRecords(services).byCode(database, code) ? refuse(409, 'propertyCodeTaken') : { code };
}

function tellChanges(
  services: Services,
  database: string,
  before: StoredProperty,
  after: StoredProperty,
  by: string,
): void {
  const tell = (title: string, from: string, to: string): void => {
    if (from !== to)
      tellHistory(services, database, {
        of: [['property', after.db_id]],
        type: 'system',
        details: { title, content: `${from} → <b>${to}</b>` },
        by,
      });
  };
  const say = sayFor(services, database);
  tell('property_status_changed', say(STATUS_WORDS[before.status]!), say(STATUS_WORDS[after.status]!));
  const activity = ({ active }: StoredProperty): string => say(active ? 'Ativo' : 'Inativo');
  tell('property_status_changed', activity(before), activity(after));
  const money = agencyMoney(services, database);
  const priceOf = (value: number | null): string => (value ? money(value) : '–');
  tell('property_sale_value_changed', priceOf(before.sale_value), priceOf(after.sale_value));
  tell('property_rental_value_changed', priceOf(before.rental_value), priceOf(after.rental_value));
}
