/*
 * Connects properties to deals and reserves by filling the hooks that the property code calls. The
 * handlers share two record stores, read them anew on each call and reshape the result for a
 * property's statistics, its calendar or the tables of proposals. Statistics leave out deals and
 * contacts that the user may not see, whereas the tables keep the row and blank the contact's
 * name. A guard also keeps properties with reserves from being deleted.
 */
import { contactRecords } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { propertyRecords } from '#local/properties/property-records';
import { knownProperty } from '#local/properties/property-rights';
import { dealsOfProperty, occupiesProperties, proposalsOfUnits } from '#local/properties/property-hooks';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import type { PropertyCalendarItem, PropertyDealStatistics, ReportTable } from '#properties/property-answers';
import { seesClient, seesDeal } from './deal-access.ts';
import { dealRecords, type StoredDeal } from './deal-records.ts';
import { pipelineGroups, stagesOf } from './pipelines/pipeline-records.ts';
import { expireReserves } from './reserves/reserve-changes.ts';
import { HOLDING, reserveRecords, type StoredReserve } from './reserves/reserve-records.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;
type ShownTo = PropertyDealStatistics['contacts'][number];

/** Sets the hooks of properties that need deals, reserves and proposals. */
export function registerHookHandlers(services: Services): void {
  const reserves = reserveRecords(services);
  const deals = dealRecords(services);

  // Collects deals from two sides: those that presented the property, and those that have a
  // reserve on it. Only the first kind contributes contacts, because the date shown is that of the
  // presentation.
  dealsOfProperty.set(services, (call, id) => {
    const { database } = call;
    const seen = (deal: StoredDeal): boolean => seesDeal(services, call, deal);
    const presented = deals.all(database, { presented: { has: String(id) } }).filter(seen);
    // Reserves without a deal, or whose deal is no longer found, drop out here, as flatMap removes
    // the empty arrays.
    const reserved = reserves
      .all(database, { property: id })
      .flatMap(({ deal_id }) => (deal_id ? (deals.get(database, deal_id) ?? []) : []));
    // A deal can be both presented and reserved, so the map keeps one per id: presented 4 and 7
    // with reserved 7 and 9 gives 4, 7 and 9.
    const all = new Map([...presented, ...reserved.filter(seen)].map((deal) => [deal.db_id, deal]));
    // A contact may have several deals: count them once, with the latest date.
    const shown = presented.flatMap((deal) => shownTo(services, call, deal, id)).sort(byDate('date'));
    // Keeping the first match for each person gives the latest date only because `shown` is
    // already sorted. Removing duplicates before sorting could keep an older one.
    return {
      deals: [...all.values()].map((deal) => figures(services, database, deal)).sort(byDate('created_at')),
      contacts: shown.filter((contact, i) => shown.findIndex((other) => isSamePerson(contact, other)) === i),
    };
  });

  // Reserves are expired before the query, so that its status filter works on current statuses and
  // a lapsed reserve doesn't block the calendar.
  occupiesProperties(services, ({ database }, id) => {
    expireReserves(services, database);
    return reserves
      .all(database, { property: id, status: HOLDING }, ['start'])
      .map((reserve): PropertyCalendarItem => ({
        db_id: String(reserve.db_id),
        calendar_item_type: 'property_reserve',
        initial_date: reserve.start,
        final_date: reserve.end,
      }));
  });

  proposalsOfUnits.set(services, (call, ids) => {
    // Proposals of any status go into the tables, while soldFor below reads won reserves, whether
    // or not they are marked as proposals.
    const proposals = reserves.all(call.database, { property: ids, proposal: true }, ['start']);
    // Whatever isn't marked as a sale counts as a rental, so each proposal lands in exactly one of
    // the two tables.
    const rents = (reserve: StoredReserve): boolean => reserve.finality !== 'sale';
    // A sale that was given up is over. Its unit may have been sold again, at another price.
    const sold = reserves
      .all(call.database, { property: ids, status: 'deal_win' }, ['start'])
      .filter((reserve) => !reserve.over && !rents(reserve));
    // In soldFor the deal's value comes first: a reserve of 500,000 whose deal closed at 480,000
    // gives 480,000. The reserve's own value is used if the deal is not found or its value is
    // null. A price of zero leaves the unit out. If a unit has several sales, the last in the
    // order of the query wins, as later map entries replace earlier ones.
    return {
      sale: proposalTable(
        services,
        call,
        proposals.filter((reserve) => !rents(reserve)),
      ),
      rent: proposalTable(services, call, proposals.filter(rents)),
      // The deal may have been won at another value than its proposal's.
      soldFor: new Map(
        sold.flatMap(({ property_id, deal_id, value }) => {
          const price = deals.get(call.database, deal_id ?? 0)?.value ?? value;
          return price ? [[property_id, price] as const] : [];
        }),
      ),
    };
  });

  // One reserve of any status is enough to refuse the deletion. The guard returns the reason, or
  // undefined if it has no objection.
  registerDeletionGuard(services, 'property', (database, id) =>
    reserves.count(database, { property: id }) ? 'propertyHasReserves' : undefined,
  );
}

/**
 * Both fields must agree: a person and an organization with the same code remain two contacts.
 */
const isSamePerson = (one: ShownTo, other: ShownTo): boolean =>
  one.code === other.code && one.contact_type === other.contact_type;

/** Sorts the latest first. */
const byDate =
  <K extends string>(field: K) =>
  (one: Record<K, string | null>, other: Record<K, string | null>): number =>
    (other[field] ?? '').localeCompare(one[field] ?? '');

function figures(services: Services, database: string, deal: StoredDeal): PropertyDealStatistics['deals'][number] {
  const stages = stagesOf(services, database, deal.group);
  // This is -1 if the stage is not in the group, which makes the position below 0 before its
  // minimum applies and leaves the stage's name empty.
  const place = stages.findIndex((stage) => stage.db_id === deal.stage);
  // The third of five stages gives 4 * 3 / 5 = 2.4. The minimum of 0.4 is 10 % of four stages.
  // Dividing by at least 1 covers a group without stages.
  return {
    db_key: String(deal.db_id),
    title: deal.title,
    status: deal.status,
    // The tab expects four stages, and takes off 10 %: an unknown stage is shown as 0 %.
    stage_position: Math.max(0.4, (4 * (place + 1)) / (stages.length || 1)),
    deal_pipeline_group_name: pipelineGroups(services).get(database, deal.group)?.name ?? '',
    deal_stage: stages[place]?.name ?? '',
    value: deal.value,
    created_at: deal.created_at,
  };
}

/**
 * Returns a list of one or none, so that the caller's flatMap skips deals whose contact is missing
 * or hidden from the user.
 */
function shownTo(services: Services, call: Caller, deal: StoredDeal, property: number): ShownTo[] {
  const contact = deal.contact_id ? contactRecords(services).get(call.database, deal.contact_id) : undefined;
  // Ids are compared as text, so a number and a string with the same digits match.
  const shown = deal.properties_presented.find((entry) => String(entry.property_id) === String(property));
  if (!contact || !seesContact(call, contact)) return [];
  return [
    {
      name: contact.name,
      profile_image_url: contact.profile_image_url,
      date: shown?.date ?? null,
      contact_type: contact.type,
      code: contact.code,
    },
  ];
}

/** The proposals as columns, with one cell for each proposal. */
function proposalTable(services: Services, call: Caller, proposals: readonly StoredReserve[]): ReportTable {
  const { database } = call;
  // The name needs the right to see both the contact and the client of this reserve. Otherwise the
  // cell is empty, but it must still exist to keep the columns aligned.
  const clientOf = (reserve: StoredReserve): string => {
    const contact = reserve.contact_id ? contactRecords(services).get(database, reserve.contact_id) : undefined;
    return contact && seesContact(call, contact) && seesClient(services, call, reserve) ? contact.name : '';
  };
  /** Names a unit by its address complement. The user's rules may hide it, like the street. */
  const unitOf = ({ property_id }: StoredReserve): string => {
    const unit = propertyRecords(services).get(database, property_id);
    return unit ? knownProperty(call, unit).address_complement || unit.code : '';
  };
  // Each entry holds a column's label and its reader together, so labels and values can't get out
  // of order. Statuses get a prefix, as in proposal_active, except deal_win.
  const columns: [name: string, value_type: string, read: (reserve: StoredReserve) => unknown][] = [
    ['date', 'date', (reserve) => reserve.created_at],
    ['property', 'text', unitOf],
    ['contact', 'text', clientOf],
    ['value', 'currency', (reserve) => reserve.value],
    ['status', 'text', ({ status }) => (status === 'deal_win' ? status : `proposal_${status}`)],
  ];
  // The items are columns, not rows: items[3][0] is the value of the first proposal.
  return {
    source: 'proposal',
    title: 'proposals',
    grouped: false,
    labels: columns.map(([name, value_type]) => ({ name, value_type })),
    values: { items: columns.map(([, , read]) => proposals.map(read)) },
  };
}
