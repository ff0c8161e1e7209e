import { isSettled, type PropertyReserve } from '#deals/property-reserve';
import { contactRecords } from '#local/contacts/contact-records';
import { requireLinkable } from '#local/contacts/contact-rights';
import type { Claim } from '#local/homes/claims';
import { claimOfReserve } from '#local/homes/home-claims';
import { applyHomeState, requireFree } from '#local/homes/home-state';
import { propertyRecords } from '#local/properties/property-records';
import { requireLinkableProperties, seesProperty } from '#local/properties/property-rights';
import { type Reason, refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { requireDeal, seesClient, seesDeal } from '../deal-access.ts';
import { findDeal } from '../deal-codes.ts';
import { dealRecords, type StoredDeal } from '../deal-records.ts';
import { clientOf } from '../deal-rights.ts';
import { DealView } from '../deal-view.ts';
import { expireReserves, letReservesFollow, removeReserve } from './reserve-changes.ts';
import { letHistoriesFollow, tellOfReserve } from './reserve-histories.ts';
import { HOLDING, reserveRecords, type StoredReserve } from './reserve-records.ts';
import { keepLimits, limitsOf } from './reserve-rules.ts';

type Sent = Partial<Omit<PropertyReserve, 'db_id'>>;

export function registerReserves(services: Services): void {
  const { api } = services;
  const records = reserveRecords(services);
  const found = (call: Pick<Call, 'database' | 'params'>): StoredReserve =>
    records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'Not found');
  /** Users see their own reserves, and those of properties and deals that they may see. */
  const sees = (call: Call, { user, property_id, deal_id }: StoredReserve): boolean => {
    const property = propertyRecords(services).get(call.database, property_id);
    const deal = dealOf(services, call.database, deal_id);
    return (
      user === call.user.uid ||
      (!!property && seesProperty(call, property)) ||
      (!!deal && seesDeal(services, call, deal))
    );
  };

  api.get('/property-reserves', {}, (call) => {
    const { database, query } = call;
    expireReserves(services, database);
    const deal = query['deal_id'] ? (findDeal(services, database, query['deal_id'])?.db_id ?? -1) : undefined;
    const where = {
      ...(deal !== undefined && { deal }),
      ...(query['property_id'] && { property: Number(query['property_id']) }),
      ...(query['contact_id'] && { contact: Number(query['contact_id']) }),
    };
    if (!Object.keys(where).length) refuse(400, 'Invalid request');
    const view = new ReserveView(services, call);
    return records
      .all(database, where, ['start'])
      .filter((reserve) => sees(call, reserve))
      .map((reserve) => view.show(reserve));
  });
  api.get('/property-reserve/:id', {}, (call) => {
    expireReserves(services, call.database);
    const reserve = found(call);
    if (!sees(call, reserve)) refuse(403, 'notPermitted');
    return new ReserveView(services, call).show(reserve);
  });
  api.post<{ reserve?: Sent }>('/property-reserves', { area: 'reserve', needs: 'read_write' }, (call) => {
    const reserve = services.db.transaction(() => {
      expireReserves(services, call.database);
      const stored = records.insert(call.database, {
        ...checked(services, call, call.body.reserve),
        status: 'active',
        created_at: new Date().toISOString(),
      });
      tellOfReserve(services, call.database, stored, call.user.uid);
      // If the deal is already won, it takes the property now.
      const deal = dealOf(services, call.database, stored.deal_id);
      if (deal?.status === 'win') letReservesFollow(services, call, deal);
      else applyHomeState(services, call.database, stored.property_id);
      return stored;
    });
    return { db_id: reserve.db_id, code: reserve.code };
  });
  api.post<{ reserve?: Sent }>('/property-reserve/:id', { area: 'reserve', needs: 'read_write' }, (call) => {
    const before = found(call);
    requireOnReserve(call, before);
    if (isSettled(before)) refuse(409, 'reserveHasEnded');
    services.db.transaction(() => {
      const after = checked(services, call, call.body.reserve, before);
      // Extending an expired reserve activates it again.
      const status = before.status === 'expired' && Date.parse(after.end) > Date.now() ? 'active' : before.status;
      const stored = records.update(call.database, before.db_id, { ...after, status })!;
      letHistoriesFollow(services, call.database, before, stored);
      for (const id of new Set([before.property_id, after.property_id])) applyHomeState(services, call.database, id);
    });
    return { db_id: before.db_id, code: before.code };
  });
  api.delete('/property-reserve/:id', { area: 'reserve', needs: 'read_write' }, (call) => {
    const reserve = found(call);
    requireOnReserve(call, reserve);
    // Without this reserve, the property of a won deal would be offered again.
    if (reserve.status === 'deal_win' && dealOf(services, call.database, reserve.deal_id)?.status === 'win')
      refuse(409, 'dealIsWon');
    services.db.transaction(() => removeReserve(services, call.database, reserve));
    return {};
  });
}

/** Brokers may change their own reserves, users with full access to reserves all. */
function requireOnReserve({ user, rules }: Pick<Call, 'user' | 'rules'>, { user: owner }: StoredReserve): void {
  if (owner !== user.uid && !rules.admin && !allows(rules.reserve?.own, 'read_write_delete'))
    refuse(403, 'notPermitted');
}

const KEPT = ['property_id', 'contact_id', 'start', 'end', 'proposal'] as const;

function refusalOf(holder: Claim['by'], proposal: boolean): [status: number, reason: Reason] {
  if (holder === 'proposal' && proposal) return [422, 'Property has an active proposal'];
  return [409, holder === 'proposal' || holder === 'reserve' ? 'Property is reserved in this period' : 'homeIsHeld'];
}

type Content = Omit<StoredReserve, 'db_id' | 'code' | 'status' | 'created_at'>;

/**
 * Checks a sent reserve and returns it as it is stored. Refuses it if it conflicts with other claims or with the
 * agency's limits.
 */
function checked(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  sent: Sent | undefined,
  before?: StoredReserve,
): Content {
  const { database, user, rules } = call;
  const records = reserveRecords(services);
  if (!sent) refuse(400, 'Invalid request');
  const property =
    propertyRecords(services).get(database, sent.property_id ?? before?.property_id ?? '') ??
    refuse(404, 'propertyNotFound');
  const deal =
    sent.deal_id === undefined
      ? dealOf(services, database, before?.deal_id)
      : findDeal(services, database, sent.deal_id);
  const contact = contactRecords(services).get(
    database,
    (sent.contact_id === undefined ? before?.contact_id : sent.contact_id) ?? '',
  );
  if (deal && deal.db_id !== before?.deal_id) requireDeal(services, call, deal, 'read');
  requireLinkable(services, call, [contact?.db_id], [before?.contact_id, clientOf(call, deal)]);
  requireLinkableProperties(services, call, [property.db_id], [before?.property_id]);
  const reserve: Content = {
    proposal: sent.proposal ?? before?.proposal ?? false,
    finality: sent.finality ?? before?.finality ?? '',
    start: instant(sent.start ?? before?.start),
    end: instant(sent.end ?? before?.end),
    value: Number(sent.value ?? before?.value ?? 0),
    guarantee: sent.guarantee ?? before?.guarantee ?? {},
    description: sent.description ?? before?.description ?? '',
    property_id: property.db_id,
    contact_id: contact?.db_id ?? null,
    deal_id: deal?.db_id ?? null,
    user: sent.user_id ?? before?.user ?? user.uid,
  };
  if (reserve.proposal && !reserve.deal_id) refuse(400, 'Deal is required');
  if (reserve.proposal && !(reserve.value > 0)) refuse(400, 'valueMissing');
  if (reserve.end < reserve.start) refuse(400, 'Invalid period');

  const isSame = before?.status !== 'expired' && KEPT.every((field) => before?.[field] === reserve[field]);
  if (!isSame) {
    const claim = claimOfReserve(services, database, property, { ...reserve, status: 'active', db_id: before?.db_id });
    requireFree(services, call, property, claim, { refusal: ({ by }) => refusalOf(by, reserve.proposal) });
  }
  const limits = limitsOf(rules);
  if (limits && !reserve.proposal) {
    const own = records
      .all(database, { user: reserve.user, proposal: false })
      .filter((other) => other.db_id !== before?.db_id);
    const last = own
      .filter((other) => other.property_id === property.db_id && other.status !== 'canceled')
      .sort((a, b) => (a.end < b.end ? 1 : -1))[0];
    keepLimits(limits, reserve, {
      before,
      last,
      holding: own.filter((other) => HOLDING.includes(other.status)).length,
    });
  }
  return reserve;
}

function dealOf(services: Services, database: string, id: number | null | undefined): StoredDeal | undefined {
  return id ? dealRecords(services).get(database, id) : undefined;
}

function instant(text: string | undefined): string {
  const time = Date.parse(text ?? '');
  return Number.isNaN(time) ? refuse(400, 'Invalid period') : new Date(time).toISOString();
}

/** Converts reserves for replies, with the names of their people and properties. */
class ReserveView {
  readonly #services: Services;
  readonly #call: Pick<Call, 'database' | 'user' | 'rules'>;
  readonly #names: DealView;

  constructor(services: Services, call: Pick<Call, 'database' | 'user' | 'rules'>) {
    this.#services = services;
    this.#call = call;
    this.#names = new DealView(services, call);
  }

  show(stored: StoredReserve): PropertyReserve {
    const { property_id, contact_id, deal_id, user, created_at: _created, ended: _ended, ...reserve } = stored;
    const property = this.#names.property(property_id);
    const contact = this.#names.contactCard(contact_id);
    const deal = dealOf(this.#services, this.#call.database, deal_id);
    const client = seesClient(this.#services, this.#call, stored) ? contact : undefined;
    const broker = this.#names.user(user);
    return {
      ...reserve,
      property_id,
      property: property
        ? {
            db_id: String(property_id),
            code: property.code,
            address: property.address,
            address_complement: property.address_complement,
            neighborhood: property.neighborhood,
            city: property.city,
            image_url: property.cover_photo?.url ?? '',
            available_digital_real_estate: property.available_digital_real_estate,
            status: property.status,
            property_situation: property.property_situation,
          }
        : null,
      contact_id: contact?.db_id ?? null,
      contact_type: contact?.contact_type ?? '',
      contact_name: client?.name ?? '',
      contact_image_url: client?.image_url ?? null,
      deal_id: deal ? String(deal.db_id) : '',
      deal_title: deal && seesDeal(this.#services, this.#call, deal) ? deal.title : '',
      user_id: user,
      user_name: broker?.name ?? '',
      user_image_url: broker?.image_url ?? null,
    };
  }
}
