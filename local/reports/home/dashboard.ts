/*
 * Stores the initial card settings and registers the routes that fill the dashboard. Billing,
 * birthdays and media sources are worked out in the neighboring modules; the property matches,
 * site figures and training access are worked out here. The call that a route receives also serves
 * as the reader, so the same user and rules decide what each answer may contain.
 */
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { readDay } from '#core/dates/day';
import { agencyDay } from '#local/settings/agency-day';
import { dealRecords } from '#local/deals/deal-records';
import { onlyOwn } from '#local/deals/deal-rights';
import { DealView } from '#local/deals/deal-view';
import { fitsWish } from '#local/deals/matching';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { siteViews } from '#local/properties/property-figures';
import { knownProperty, seesProperty } from '#local/properties/property-rights';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { addressLine } from '#properties/address-line';
import type { PropertyMatch, SeenProperty, SiteAnalytics, TrainingAccess } from '#reports/dashboard-answers';
import { cardNames } from '#reports/home/dashboard-items';
import { billingsOf } from './billing.ts';
import { birthdaysOn, mediaSourceShares } from './contact-figures.ts';
import type { Reader } from '../sources/report-source.ts';

const DAY = 86_400_000;
/** The radar card shows properties for this many days. */
const NEWS = 30;
const MOST_MATCHES = 50;
const MOST_SEEN = 5;
const WEEKS = 12;

/**
 * The address is built from what knownProperty returns for this reader, not from the raw record.
 */
function toSeen(reader: Reader, property: StoredProperty): SeenProperty {
  const { db_id, code, sale_value, rental_value, cover_photo } = property;
  return {
    db_id: String(db_id),
    code,
    address: addressLine(knownProperty(reader, property)),
    sale_value,
    rental_value,
    cover_photo,
  };
}

/** New properties, each with the contacts who may be looking for it. The newest come first. */
function matches(services: Services, reader: Reader): PropertyMatch[] {
  const { database } = reader;
  // A user without the right to read deals gets an empty list, not an error.
  if (!allows(reader.rules.admin ? 'admin' : reader.rules.deal?.own, 'read')) return [];
  const view = new DealView(services, reader);
  // Only deals whose current stage has radar_enabled remain; a deal whose stage isn't found drops
  // out too.
  const deals = dealRecords(services)
    .all(database, { status: 'in progress', wants: { from: 1 }, ...onlyOwn(reader) }, ['moved'])
    .filter((deal) => view.stages(deal.group).find((stage) => stage.db_id === deal.stage)?.radar_enabled);
  // The bound is negative, so age has to hold negated times, which also puts the newest first. If
  // today is day 20000, the bound is -19970 days: a property of day 19980 (-19980) passes, one of
  // day 19960 (-19960) doesn't.
  const news = propertyRecords(services)
    .all(database, { active: true, building: false, status: 'available', age: { to: NEWS * DAY - Date.now() } }, [
      'age',
    ])
    .filter((property) => seesProperty(reader, property));
  // Each profile of a deal becomes a wish of its own, with the price range of the deal's group.
  // This is prepared once per deal, not once per property.
  const seekers = deals.map((deal) => {
    const range = view.group(deal.group)!.range_value;
    return { deal, wishes: deal.profile.map((profile) => ({ ...deal, range, profile })) };
  });
  const found: PropertyMatch[] = [];
  // Properties form the outer loop, so the newest ones fill the list first when the limit cuts it
  // short.
  for (const property of news)
    for (const { deal, wishes } of seekers) {
      // One fitting wish is enough, so a deal appears at most once per property.
      if (!wishes.some((wish) => fitsWish(property, wish))) continue;
      const contact = view.contactCard(deal.contact_id);
      // Contacts without a name are skipped and don't count toward the limit.
      if (!contact?.name) continue;
      const { db_id, code = '', contact_type: type, name, image_url: profile_image_url = null } = contact;
      found.push({
        property: { ...toSeen(reader, property), neighborhood: property.neighborhood },
        contact: { db_id, code, type, name, profile_image_url },
        deal: { db_id: String(deal.db_id), code: String(deal.number), title: deal.title },
      });
      // Leaves both loops at once.
      if (found.length === MOST_MATCHES) return found;
    }
  return found;
}

/** Simulates the visitor figures that an analytics service would count on the agency's site. */
function siteAnalytics(services: Services, reader: Reader): SiteAnalytics {
  const published = propertyRecords(services).all(reader.database, { active: true, published: true, building: false });
  // With nothing published, analytics is null, which differs from a site with zero views.
  if (!published.length) return { analytics: null, properties_most_seen: [] };
  const seen = published
    .map((property) => ({ property, views: siteViews(property).weekly }))
    .sort((one, other) => other.views - one.views);
  // Counts every published property, including those that this reader may not see; only the list
  // of most seen ones is filtered, before it is cut to five.
  const weekly = seen.reduce((sum, { views }) => sum + views, 0);
  const site = services.documents.get<AgencyParameters>('parameters', reader.database)?.real_estate_data?.site;
  // 100 weekly views give 1200 page views over the twelve weeks and 20 contacts. The site's key is
  // left out when the agency has none.
  return {
    ...(site && { site }),
    analytics: {
      weeks: WEEKS,
      page_views: Math.round(weekly * WEEKS),
      contacts: Math.round(weekly / 5),
      simulated: true,
    },
    properties_most_seen: seen
      .filter(({ property }) => seesProperty(reader, property))
      .slice(0, MOST_SEEN)
      .map(({ property }) => toSeen(reader, property)),
  };
}

interface StoredAccess extends Stored, TrainingAccess {
  uid: string;
}
/**
 * uid is a column so that a user's access can be looked up by it.
 */
const trainingAccess = openOnce<StoredAccess>({
  name: 'training_access',
  columns: { uid: (access) => access.uid },
  orders: [['uid']],
});
/** Simulates that the training service needs a minute to register a user. */
const REGISTERING = 60_000;

const EVERYBODY = { show_all: true };
/** The initial settings of the cards. */
const CONFIGS: Record<string, object> = {
  billing: EVERYBODY,
  birthdays: EVERYBODY,
  listing_properties: EVERYBODY,
  properties: EVERYBODY,
  sales_pipeline: EVERYBODY,
  ranking: { segment: 0 },
};

export function registerDashboard(services: Services): void {
  const { api, documents } = services;
  // Every card gets a document, an empty one if it has no initial settings.
  for (const name of cardNames) documents.set('dashboard', name, CONFIGS[name] ? { config: CONFIGS[name] } : {});

  api.get('/user-billing', { area: 'deal' }, (call) => {
    call.answerRules(call.rules.deal ?? {});
    return billingsOf(services, call, call.query);
  });
  api.get('/reports/birthdays', { area: 'contact' }, (call) => {
    const { rules, query } = call;
    // The client offers the switch for all contacts only to users who may see those of others.
    call.answerLevel(rules.admin ? 'admin' : (rules.contact?.other ?? 'without_permission'));
    // Without a readable day in the query, the agency's current day is used.
    return birthdaysOn(services, call, readDay(query['day']) ?? agencyDay(), query['all_contacts'] === 'true');
  });
  api.get('/reports/media-sources', { area: 'contact' }, (call) => mediaSourceShares(services, call));
  api.get('/property/match-reports', {}, (call) => matches(services, call));
  api.get('/reports/site-analytics', {}, (call) => siteAnalytics(services, call));
  api.post('/trainova/access', {}, ({ database, user: { uid } }): TrainingAccess => {
    const records = trainingAccess(services);
    const fresh = { uid, ready_at: new Date(Date.now() + REGISTERING).toISOString(), simulated: true };
    // The fresh record is stored only if the user has none, so asking again returns the first
    // ready_at and doesn't restart the wait.
    const { ready_at, simulated } = records.all(database, { uid })[0] ?? records.insert(database, fresh);
    return { ready_at, simulated };
  });
}
