import { randomBytes } from 'node:crypto';
import {
  type Advert,
  type AdvertAnswer,
  type AdvertedProperty,
  type AdvertFilter,
  type AdvertNetwork,
  type AdvertPlan,
  fillAdvert,
  type PropertyAdvertSummary,
} from '#integrations/advert';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { portalAnswer } from './portals.ts';

type Reader = Pick<Call, 'database' | 'user' | 'rules'>;

type StoredPlan = Omit<AdvertPlan, 'properties'> & {
  /** The keys of the placed properties. Their codes may change. */
  places: number[];
};

export interface StoredAdvert
  extends Stored, Omit<Advert, 'db_key' | 'advert_plans' | 'media_source_settings' | 'lead_integration_action'> {
  advert_plans: StoredPlan[];
  updated_at: string;
  /** The code that the portal's authorization page must send back. Empty for portals without such a page. */
  auth_code: string;
}

export const adverts = openOnce<StoredAdvert>({
  name: 'advert',
  columns: {
    name: (advert) => advert.name,
    source: (advert) => advert.media_source_id,
    status: (advert) => advert.status,
    auth_code: (advert) => advert.auth_code,
  },
  orders: [['name']],
});

/**
 * Reads a placed property, and the advert filters that include it. With a reader, it only has details that they may
 * see. Set by the properties area.
 */
export const advertedProperties = new Hook<
  (
    database: string,
    by: { code: string } | { db_id: number },
    reader?: Reader,
  ) => { db_id: number; shown: AdvertedProperty; passes: readonly AdvertFilter[] } | undefined
>();
/** Reads the networks that an agency belongs to. Set by the networks area. */
export const advertNetworks = new Hook<(database: string) => AdvertNetwork[]>();

/** The advert as it is stored. Clients name the placed properties by their codes. */
function advertToStore(
  services: Pick<Services, 'db'>,
  database: string,
  advert: Advert,
  before?: StoredAdvert,
): Omit<StoredAdvert, keyof Stored> {
  const find = advertedProperties.get(services);
  const {
    db_key: _key,
    media_source_settings: _fields,
    lead_integration_action: action,
    advert_plans,
    settings,
    ...own
  } = advert;
  // Deleting an advert switches its leads off. They stay off when the advert is activated again.
  const hadLeads = before?.status === 'active' && before.settings.lead_integration_active;
  const lead_integration_active = own.status === 'active' && (action ? action === 'enabled' : hadLeads);
  return {
    ...own,
    active: own.status === 'active',
    settings: { ...settings, lead_integration_active, auth_url: null },
    advert_plans: advert_plans.map(({ properties, ...plan }, i) => ({
      ...plan,
      // The first plan of a portal is the basic one.
      default: i === 0,
      places: properties.flatMap(({ code }) => find?.(database, { code })?.db_id ?? []),
    })),
    updated_at: new Date().toISOString(),
    auth_code: before?.auth_code ?? (advert.name === 'Mercado Livre' ? randomBytes(12).toString('base64url') : ''),
  };
}

/** Stores an advert with the portal's answer. If the portal refuses, nothing is stored. */
export function storeAdvert(
  services: Pick<Services, 'db'>,
  database: string,
  advert: Advert,
  integrationType: string,
  before?: StoredAdvert,
): AdvertAnswer {
  const records = adverts(services);
  return services.db.transaction(() => {
    const stored = advertToStore(services, database, advert, before);
    const { db_id } = before ? records.update(database, before.db_id, stored)! : records.insert(database, stored);
    const answer = portalAnswer(advert, String(db_id), integrationType);
    const {
      xml_url = stored.xml_url,
      lead_callback_url = stored.lead_callback_url,
      real_estate_id = stored.settings.real_estate_id,
    } = answer;
    records.update(database, db_id, { xml_url, lead_callback_url, settings: { ...stored.settings, real_estate_id } });
    return { ...answer, db_key: String(db_id) };
  });
}

/** The advert for clients, with those details of each placed property that the reader may see. */
export function advertToShow(services: Services, reader: Reader, stored: StoredAdvert): Advert {
  const { db_id, code: _code, advert_plans, auth_code: _auth, updated_at: _at, ...own } = stored;
  const find = advertedProperties.get(services);
  const nobody: Omit<AdvertedProperty, 'code'> = {
    address: '',
    address_complement: '',
    active: true,
    status: 'available',
    cover_photo: null,
  };
  const place = (key: number): AdvertedProperty =>
    find?.(reader.database, { db_id: key }, reader)?.shown ?? { ...nobody, code: 'not_found' };
  return fillAdvert({
    ...own,
    db_key: String(db_id),
    advert_plans: advert_plans.map(({ places, ...plan }) => ({ ...plan, properties: places.map(place) })),
  });
}

/** The portals that show a property, with its views on each. A property that isn't offered is on none. */
export function advertsOfProperty(
  services: Pick<Services, 'db'>,
  database: string,
  db_id: number,
): PropertyAdvertSummary[] {
  const property = advertedProperties.get(services)?.(database, { db_id });
  if (!property?.passes.length) return [];
  const { code, active } = property.shown;
  return adverts(services)
    .all(database, { status: 'active' }, ['name'])
    .flatMap(({ name, advert_plans, all_properties, unlimited_plan, settings, updated_at }) => {
      const plan = advert_plans.find((one) => one.places.includes(db_id));
      const isSent = active && all_properties && (!unlimited_plan || property.passes.includes(settings.filters.status));
      if (!plan && !isSent) return [];
      const views = [...`${name}${code}`].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 47, 7);
      return [{ name, profile_image_url: '', plan_name: plan?.name ?? '', updated_at, views }];
    });
}

/** Adds properties to a plan of a portal. */
export function placeInAdvert(
  services: Pick<Services, 'db'>,
  database: string,
  portal: string,
  plan: string,
  properties: readonly number[],
): void {
  const records = adverts(services);
  const advert = records.all(database, { name: portal })[0];
  if (!advert) return;
  const advert_plans = advert.advert_plans.map((one) =>
    one.name === plan ? { ...one, places: [...new Set([...one.places, ...properties])] } : one,
  );
  records.update(database, advert.db_id, { advert_plans });
}
