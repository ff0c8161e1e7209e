import { fill } from '#core/utils/fill';
import type { AccessLevel } from '#core/user/user-rules';
import type { ReportTable } from '#properties/property-answers';
import type { AdvertField, PortalMediaSource } from '#settings/media-source';

/** A property in one of a portal's places. */
export interface AdvertedProperty {
  /** "not_found" when the property is gone. */
  code: string;
  address: string;
  address_complement: string;
  active: boolean;
  status: string;
  cover_photo: { url: string } | null;
}

/** So many places on a portal, and what stands there. */
export interface AdvertPlan extends AdvertField {
  quantity: number;
  /** Where properties go without being placed. */
  default: boolean;
  properties: AdvertedProperty[];
}

export type AdvertFilter = 'all' | 'rental' | 'sale' | 'vacation' | 'launch';

export interface AdvertSettings {
  /** Which properties go to the portal while places aren't counted. */
  filters: { status: AdvertFilter };
  fields: AdvertField[];
  lead_integration_active: boolean;
  /** Where the agency lets the portal in, for portals that ask for it. */
  auth_url: string | null;
  /** The agency's number at the portal. */
  real_estate_id: string | null;
}

/** How the agency publishes on one listing portal. */
export interface Advert {
  /** Null until the server knows the advert. */
  db_key: string | null;
  /** The portal's name. */
  name: string;
  /** The key of the portal's media source, as a text. */
  media_source_id: string;
  /** A deleted advert is taken up again when its portal is chosen anew. */
  status: 'active' | 'deleted';
  active: boolean;
  description: string;
  /** Places aren't counted. */
  unlimited_plan: boolean;
  all_properties: boolean;
  advert_plans: AdvertPlan[];
  settings: AdvertSettings;
  /** The portal's fields as they are now; only with a single advert. */
  media_source_settings: { fields: AdvertField[] } | null;
  /** What is to happen to the leads with this write. */
  lead_integration_action: 'enabled' | 'disabled' | null;
  /** For portals that read a feed: where it is, and where they bring their leads. */
  xml_url: string | null;
  lead_callback_url: string | null;
}

/** A partner network that the agency belongs to, as the adverts show it. */
export interface AdvertNetwork {
  name: string;
  database: string;
}

export interface AdvertList {
  adverts: Advert[];
  networks: AdvertNetwork[];
  accessLevel?: AccessLevel;
}

/** What the portal made of a write. */
export interface AdvertAnswer {
  db_key?: string;
  xml_url?: string;
  lead_callback_url?: string;
  real_estate_id?: string;
  /** In the portal's own words. */
  advert_error?: string;
}

/** One portal's advert of one property. */
export interface PropertyAdvertSummary {
  name: string;
  profile_image_url: string;
  plan_name: string;
  updated_at: string;
  /** How many contacts the portal has brought for the property. */
  views: number;
}

/** A page of what a portal did and charged for. */
export interface AdvertLogsPage {
  cursor?: string;
  /** What the whole log has cost. */
  total_value: number;
  advert_logs_report: ReportTable;
}

export function fillAdvertPlan(plan: Partial<AdvertPlan>): AdvertPlan {
  return fill<AdvertPlan>(
    { name: '', type: 'plan', value: null, required: false, position: 0, quantity: 0, default: false, properties: [] },
    plan,
  );
}

/** An advert with nothing left out and its plans in their order. */
export function fillAdvert(
  advert: Partial<Omit<Advert, 'settings' | 'advert_plans'>> & {
    settings?: Partial<AdvertSettings>;
    advert_plans?: Partial<AdvertPlan>[];
  } = {},
): Advert {
  const { settings, advert_plans = [], ...own } = advert;
  return {
    ...fill<Omit<Advert, 'settings' | 'advert_plans'>>(
      {
        db_key: null,
        name: '',
        media_source_id: '',
        status: 'active',
        active: false,
        description: '',
        unlimited_plan: false,
        all_properties: false,
        media_source_settings: null,
        lead_integration_action: null,
        xml_url: null,
        lead_callback_url: null,
      },
      own,
    ),
    advert_plans: advert_plans.map(fillAdvertPlan).sort((a, b) => a.position - b.position),
    settings: fill<AdvertSettings>(
      { filters: { status: 'all' }, fields: [], lead_integration_active: false, auth_url: null, real_estate_id: null },
      settings,
    ),
  };
}

/** A new advert for a portal: its plans, and what else it asks for. The filter that was chosen stays. */
export function advertFor(portal: PortalMediaSource, filters: AdvertSettings['filters'] = { status: 'all' }): Advert {
  const { fields, only_unlimited_plan } = portal.settings;
  return fillAdvert({
    name: portal.name,
    media_source_id: String(portal.db_id),
    unlimited_plan: only_unlimited_plan,
    advert_plans: fields.filter((field) => field.type === 'plan'),
    settings: { filters, fields: fields.filter((field) => field.type !== 'plan') },
  });
}

/** The plans that the advert's card shows: those with places, but not the one that everything goes to by itself. */
export function shownPlans({
  advert_plans,
  unlimited_plan,
  all_properties,
}: Pick<Advert, 'advert_plans' | 'unlimited_plan' | 'all_properties'>): AdvertPlan[] {
  return advert_plans.filter((plan) => plan.quantity > 0 && !(plan.default && unlimited_plan && all_properties));
}
