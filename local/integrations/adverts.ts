/*
 * Serves the routes that list, read and save an agency's portal adverts and show their logs, and a
 * public one that switches on leads. Handlers check the request and leave the change between
 * stored and shown forms to `storeAdvert` and `advertToShow`. `refuse` never returns, so the code
 * after it can count on the checked value. `readAdvert` gives managers an address with the
 * advert's code, and `authorizeLeads` finds the advert by that same code.
 */
import { sumMoney } from '#core/money/money';
import { type Advert, type AdvertAnswer, type AdvertNetwork, fillAdvert } from '#integrations/advert';
import { refuse } from '#local/refusal';
import type { Call, PublicCall } from '#local/rest/api';
import type { Services } from '#local/services';
import { mediaSources } from '#local/settings/media-sources';
import { logUser } from '#local/timeline/user-logs';
import type { PortalSettings } from '#settings/media-source';
import {
  advertedProperties,
  advertNetworks,
  adverts,
  advertToShow,
  storeAdvert,
  type StoredAdvert,
} from './advert-records.ts';
import { portalLog } from './portals.ts';

interface Sent {
  advert?: Advert;
}

/**
 * Both the size of a log page and the step of its cursor.
 */
const LOG_PAGE = 20;

export function registerAdverts(services: Services): void {
  const { api } = services;
  api.get('/adverts', {}, (call) => listAdverts(services, call));
  api.get('/advert/:key', {}, (call) => readAdvert(services, call));
  api.post<Sent>('/adverts', {}, (call) => save(services, call));
  // `requestedAdvert` runs before `save`, so an unknown key answers 404 before permission or body
  // are looked at.
  api.post<Sent>('/advert/:key', {}, (call) => save(services, call, requestedAdvert(services, call)));
  api.get('/advert/:key/logs', {}, (call) => readLog(services, call));
  // The portal redirects users to this address with a code that only its own page knows.
  api.public('GET', '/adverts/:database/auth-mercado-livre', (call) => authorizeLeads(services, call));
}

/**
 * Admins pass without a rule. For others only `true` counts, not just any value that is set.
 */
const manages = ({ agency, rules }: Call): boolean => agency.admin || rules.adverts === true;

const requestedAdvert = (services: Services, { database, params }: Call): StoredAdvert =>
  adverts(services).get(database, params['key'] ?? '') ?? refuse(404, 'Not found');

/**
 * Null if the agency has no such source. `save` refuses then, while `readAdvert` passes the null
 * on.
 */
const portalOf = (services: Services, database: string, id: string): PortalSettings | null =>
  mediaSources(services).get(database, id)?.settings ?? null;

function listAdverts(services: Services, call: Call): { adverts: Advert[]; networks: AdvertNetwork[] } {
  const { database, agency, query } = call;
  call.answerLevel(agency.admin ? 'admin' : manages(call) ? 'true' : 'without_permission');
  const stored = adverts(services).all(database, {}, ['name']);
  // Networks are only read when the client asks for them, and the list is empty if no area has set
  // the hook.
  return {
    adverts: stored.map((advert) => advertToShow(services, call, advert)),
    networks: query['with_networks'] === 'true' ? (advertNetworks.get(services)?.(database) ?? []) : [],
  };
}

function readAdvert(services: Services, call: Call): Advert {
  const stored = requestedAdvert(services, call);
  const advert = advertToShow(services, call, stored);
  const portal = portalOf(services, call.database, advert.media_source_id);
  // Simulates the portal's authorization page: its address leads straight back to the client with a code.
  const auth_url =
    stored.auth_code && manages(call)
      ? `${call.request.protocol}://${call.request.host}/?code=${stored.auth_code}`
      : null;
  return {
    ...advert,
    settings: { ...advert.settings, auth_url },
    media_source_settings: portal && { fields: portal.fields },
  };
}

/**
 * Creates an advert, or updates `before` if it's given. The checks run from permission to body,
 * source, plan sizes and duplicates, and nothing is written until they have passed.
 */
function save(services: Services, call: Call<Sent>, before?: StoredAdvert): AdvertAnswer {
  if (!manages(call)) refuse(403, 'notPermitted');
  const { database, body } = call;
  const advert = fillAdvert(body.advert ?? refuse(400, 'Invalid request'));
  const portal = portalOf(services, database, advert.media_source_id) ?? refuse(400, 'Invalid media source');
  // A plan may be exactly full: 2 properties pass with a quantity of 2, and 3 are refused.
  // Unlimited plans skip the check.
  if (!advert.unlimited_plan && advert.advert_plans.some((plan) => plan.properties.length > plan.quantity))
    refuse(400, 'advertPlanIsFull');
  // Each media source has one advert. An update finds itself here and may go on; for a new advert
  // `before` is undefined, so any match is a conflict. Deleted adverts count too, since the query
  // doesn't ask for a status.
  const others = adverts(services).all(database, { source: advert.media_source_id });
  if (others.some((other) => other.db_id !== before?.db_id)) refuse(409, 'advertExists');
  // Must come before the log entry, so that an advert that the portal refuses leaves no trace
  // there.
  const answer = storeAdvert(services, database, advert, portal.integration_type, before);
  const action = before ? 'update' : 'create';
  logUser(services, database, call.user.uid, { log_type: 'advert', action, details: { title: advert.name } });
  return answer;
}

/**
 * The cursor is the offset of the next page. With 45 rows, the answers carry the cursors 20, 40
 * and then an empty one, because 40 + 20 isn't below 45.
 */
function readLog(services: Services, call: Call): object {
  const rows = portalLog(requestedAdvert(services, call));
  // A missing or unreadable cursor starts at the first row.
  const from = Number(call.query['cursor']) || 0;
  // Looks up the code at reading time, because codes may change while the row keeps the property's
  // key.
  const codeOf = (db_id: number): string =>
    advertedProperties.get(services)?.(call.database, { db_id })?.shown.code ?? 'not_found';
  const page = rows.slice(from, from + LOG_PAGE).map((row) => ({ ...row, code: codeOf(row.property) }));
  const labels = [
    { name: 'date', value_type: 'date' },
    { name: 'property', value_type: 'text' },
    { name: 'plan', value_type: 'text' },
    { name: 'description', value_type: 'text' },
    { name: 'value', value_type: 'currency' },
  ];
  // Turns rows into columns: five lists, each with one value per row. Their order must match
  // `labels`.
  const items = (['at', 'code', 'plan', 'event', 'charge'] as const).map((column) => page.map((row) => row[column]));
  return {
    cursor: from + LOG_PAGE < rows.length ? String(from + LOG_PAGE) : '',
    total_value: sumMoney(rows.map((row) => row.charge)),
    advert_logs_report: {
      source: 'advert_log',
      title: 'advert_log_title',
      grouped: false,
      labels,
      values: { items },
      simulated: true,
    },
  };
}

function authorizeLeads(services: Services, { params, query, reply }: PublicCall): string {
  const records = adverts(services);
  const database = params['database']!;
  // The code is tested before the query because adverts without an authorization page store an
  // empty one, which an empty code would match. Only active adverts can be authorized.
  const advert =
    (query['code'] && records.all(database, { auth_code: query['code'], status: 'active' })[0]) ||
    refuse(403, 'Invalid code');
  // The other settings are spread in again, since `settings` is replaced as a whole.
  records.update(database, advert.db_id, { settings: { ...advert.settings, lead_integration_active: true } });
  reply.type('text/html; charset=utf-8');
  return '<!doctype html><title>Kavori</title><p>Autorizado (simulação). Você já pode fechar esta janela.</p>';
}
