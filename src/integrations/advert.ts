import { fill } from '#core/utils/fill';
import type { AccessLevel } from '#core/user/user-rules';
import type { ReportTable } from '#properties/property-answers';
import type { AdvertField, PortalMediaSource } from '#settings/media-source';

/** These portals identify the agency by a client code, and send leads to the agency that has it. */
export const BY_CLIENT_CODE = ['Wimoveis', 'Imovelweb', 'Casa Mineira - OpenNavent'];
/** The name of the advert's field for it. */
export const CLIENT_CODE = 'Código do cliente';

/** A property in one of the places that a portal offers. */
export interface AdvertedProperty {
  /** "not_found" if the property was deleted. */
  code: string;
  address: string;
  address_complement: string;
  active: boolean;
  status: string;
  cover_photo: { url: string } | null;
}

/** A number of places on a portal, and the properties in them. */
export interface AdvertPlan extends AdvertField {
  quantity: number;
  /** The plan of properties that weren't placed in another one. */
  default: boolean;
  properties: AdvertedProperty[];
}

export type AdvertFilter = 'all' | 'rental' | 'sale' | 'vacation' | 'launch';

export interface AdvertSettings {
  /** Which properties the portal gets if it doesn't limit their number. */
  filters: { status: AdvertFilter };
  fields: AdvertField[];
  lead_integration_active: boolean;
  /** The page where the agency authorizes the portal; null for portals without one. */
  auth_url: string | null;
  /** The agency's number on the portal. */
  real_estate_id: string | null;
}

/** The agency's settings for one listing portal. */
export interface Advert {
  /** Null until the advert is stored. */
  db_key: string | null;
  name: string;
  /** The key of the portal's media source, as a text. */
  media_source_id: string;
  /** A deleted advert is activated again when its portal is added again. */
  status: 'active' | 'deleted';
  active: boolean;
  description: string;
  /** The number of properties isn't limited. */
  unlimited_plan: boolean;
  all_properties: boolean;
  advert_plans: AdvertPlan[];
  settings: AdvertSettings;
  /** The portal's current fields. Only sent with a single advert. */
  media_source_settings: { fields: AdvertField[] } | null;
  /** Switches the leads on or off with this save. */
  lead_integration_action: 'enabled' | 'disabled' | null;
  /** For portals that read a feed: its address, and the address to which they send leads. */
  xml_url: string | null;
  lead_callback_url: string | null;
}

/** A partner network of the agency, as the list of adverts shows it. */
export interface AdvertNetwork {
  name: string;
  database: string;
}

export interface AdvertList {
  adverts: Advert[];
  networks: AdvertNetwork[];
  accessLevel?: AccessLevel;
}

/** The portal's answer to a save. */
export interface AdvertAnswer {
  db_key?: string;
  xml_url?: string;
  lead_callback_url?: string;
  real_estate_id?: string;
  /** The portal's own message. */
  advert_error?: string;
}

/** The advert of a property on one portal. */
export interface PropertyAdvertSummary {
  name: string;
  profile_image_url: string;
  plan_name: string;
  updated_at: string;
  /** The number of contacts who came from the portal for this property. */
  views: number;
}

/** A page of the log of what a portal did and charged. */
export interface AdvertLogsPage {
  cursor?: string;
  /** The costs of the whole log. */
  total_value: number;
  advert_logs_report: ReportTable;
}

export function fillAdvertPlan(plan: Partial<AdvertPlan>): AdvertPlan {
  return fill<AdvertPlan>(
    { name: '', type: 'plan', value: null, required: false, position: 0, quantity: 0, default: false, properties: [] },
    plan,
  );
}

/** An advert with all fields filled in and its plans in order. */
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

/** A new advert for a portal, with the plans and fields that the portal asks for. Keeps the chosen filter. */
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

/** The plans to show on the advert's card: all with places, except the one that takes all other properties. */
export function shownPlans({
  advert_plans,
  unlimited_plan,
  all_properties,
}: Pick<Advert, 'advert_plans' | 'unlimited_plan' | 'all_properties'>): AdvertPlan[] {
  return advert_plans.filter((plan) => plan.quantity > 0 && !(plan.default && unlimited_plan && all_properties));
}
