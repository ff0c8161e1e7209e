/*
 * Registers the routes for property reserves and decides who may read them. Reading first expires
 * reserves that are due, so that replies show current statuses, then filters by the caller's
 * rights and converts through a view. Writing is left to the create, update and delete functions,
 * which do their own checks on the reserve after the route has found it.
 */
import { propertyRecords } from '#local/properties/property-records';
import { seesProperty } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { PropertyReserve } from '#deals/property-reserve';
import { seesDeal } from '../deal-access.ts';
import { findDeal } from '../deal-codes.ts';
import { expireReserves } from './reserve-changes.ts';
import { dealOf, reserveRecords, type StoredReserve } from './reserve-records.ts';
import { createReserve, deleteReserve, type SentReserve, updateReserve } from './reserve-saving.ts';
import { ReserveView } from './reserve-view.ts';

/**
 * Goes with the routes that write. The reading routes pass no such requirement and check each
 * reserve with seesReserve instead.
 */
const WRITERS = { area: 'reserve', needs: 'read_write' } as const;

export function registerReserves(services: Services): void {
  const { api } = services;
  // A missing or unknown id ends in 404, so the handlers can rely on having a reserve.
  const found = ({ database, params }: Pick<Call, 'database' | 'params'>): StoredReserve =>
    reserveRecords(services).get(database, params['id'] ?? '') ?? refuse(404, 'Not found');

  api.get('/property-reserves', {}, (call) => listReserves(services, call));
  api.get('/property-reserve/:id', {}, (call) => {
    expireReserves(services, call.database);
    const reserve = found(call);
    if (!seesReserve(services, call, reserve)) refuse(403, 'notPermitted');
    return new ReserveView(services, call).show(reserve);
  });
  api.post<{ reserve?: SentReserve }>('/property-reserves', WRITERS, (call) =>
    createReserve(services, call, call.body.reserve),
  );
  api.post<{ reserve?: SentReserve }>('/property-reserve/:id', WRITERS, (call) =>
    updateReserve(services, call, found(call), call.body.reserve),
  );
  api.delete('/property-reserve/:id', WRITERS, (call) => deleteReserve(services, call, found(call)));
}

function listReserves(services: Services, call: Call): PropertyReserve[] {
  const { database, query } = call;
  expireReserves(services, database);
  // An unknown deal becomes -1 instead of undefined, since undefined would drop the filter and
  // widen the list to other deals.
  const deal = query['deal_id'] ? (findDeal(services, database, query['deal_id'])?.db_id ?? -1) : undefined;
  const where = {
    ...(deal !== undefined && { deal }),
    ...(query['property_id'] && { property: Number(query['property_id']) }),
    ...(query['contact_id'] && { contact: Number(query['contact_id']) }),
  };
  // At least one filter is required, so the reserves of the whole agency can't be listed at once.
  if (!Object.keys(where).length) refuse(400, 'Invalid request');
  const view = new ReserveView(services, call);
  return reserveRecords(services)
    .all(database, where, [deal === undefined ? 'start' : 'offered'])
    .filter((reserve) => seesReserve(services, call, reserve))
    .map((reserve) => view.show(reserve));
}

/** Users see their own reserves, and those of properties and deals that they may see. */
function seesReserve(services: Services, call: Call, reserve: StoredReserve): boolean {
  // A property or deal that isn't found grants nothing, so the owner still sees the reserve but
  // others need the remaining condition.
  const property = propertyRecords(services).get(call.database, reserve.property_id);
  const deal = dealOf(services, call.database, reserve);
  return (
    reserve.user === call.user.uid ||
    (!!property && seesProperty(call, property)) ||
    (!!deal && seesDeal(services, call, deal))
  );
}
