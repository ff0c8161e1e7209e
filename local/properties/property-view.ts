import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
import { knownContact } from '#local/contacts/contact-rights';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { propertyFeatures } from '#local/settings/property-catalogue';
import { readsOnce } from '#local/store/reads-once';
import { nameOrCode } from '#local/timeline/known-text';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { UserProfile } from '#core/user/user-profile';
import type {
  ListingBroker,
  OwnerShare,
  Property,
  PropertyContactLink,
  PropertyMeasure,
  PropertyPhoto,
  UnitCounts,
} from '#properties/property';
import type { BuildingUnit } from '#properties/property-answers';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { photosByCategory } from './property-media.ts';
import { propertyRecords, type StoredProperty } from './property-records.ts';
import { hiddenFrom, knownProperty, levelOnProperty } from './property-rights.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

const MEASURES: readonly PropertyMeasure[] = [
  'area',
  'useful_area',
  'lot_area',
  'bedroom',
  'suite',
  'bathroom',
  'garage',
];
const HEAVY = [
  'description',
  'site_description',
  'site_meta_description',
  'house_rules',
  'property_calendar',
  'nearby',
] as const;

/** Builds the replies with properties for one user. Records that several rows name are read once. */
export class PropertyView {
  readonly #services: Services;
  readonly #call: Caller;
  readonly #once = readsOnce();

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
  }

  row(stored: StoredProperty): Partial<Property> {
    const row: Partial<Property> = this.#shown(stored);
    for (const field of HEAVY) delete row[field];
    return row;
  }

  whole(stored: StoredProperty): Property {
    const { database } = this.#call;
    return {
      ...this.#shown(stored),
      links: stored.links.map((link) => this.#link(link)),
      features: this.#features(stored),
      fields: fieldDefinitions(this.#services).grouped(database, 'properties', { values: stored.values }),
      photos: photosByCategory<PropertyPhoto>(stored.photos),
      multimidias: stored.multimidias,
    };
  }

  /** A building's unit, only with the fields that the sales mirror and the units table need: there may be a thousand. */
  unit(stored: StoredProperty): BuildingUnit {
    const left = { links: [], fields: null, photos: {}, multimidias: [] };
    const access_level = levelOnProperty(this.#call, stored);
    return { ...this.#shown(stored), ...left, features: this.#features(stored), access_level };
  }

  #shown(stored: StoredProperty): Omit<Property, 'links' | 'features' | 'fields' | 'photos' | 'multimidias'> {
    const {
      values: _values,
      owner_changes: _changes,
      last_media: _media,
      client_id: _client,
      photos,
      links,
      features: _features,
      multimidias: _videos,
      owners,
      ...own
    } = knownProperty(this.#call, stored);
    const { database } = this.#call;
    const withheld = hiddenFrom(this.#call, stored);
    const building = stored.building_id
      ? this.#once(`building:${stored.building_id}`, () =>
          propertyRecords(this.#services).get(database, stored.building_id!),
        )
      : null;
    return {
      ...own,
      db_id: String(stored.db_id),
      new_code: stored.code,
      key_id: String(stored.db_id),
      database,
      member_database: null,
      building_code: building?.code ?? null,
      ...(stored.building ? this.#unitsOf(stored) : { building_details: null, building_parameters: null }),
      ...((withheld.address || withheld.owners) && { withheld }),
      url_share: `https://${this.#site()}/compartilhado/${stored.code}`,
      site_url_member: null,
      member_register_code: null,
      building_site_url: building?.site_url || null,
      owners: owners.map((owner) => this.#owner(owner)),
      cover_photo: stored.cover_photo ?? { url: '' },
      cover_photo_private: stored.cover_photo_private ?? { url: '' },
      image_url: stored.cover_photo?.url ?? null,
      profile_image_url: stored.cover_photo?.url ?? null,
      photos_count: photos.length,
      listing_brokers: links
        .filter((link) => link.link_type === 'listing broker' && link.contact_type === 'user')
        .map((link) => this.#broker(link.contact_id)),
      network: null,
      proposal: null,
    };
  }

  #site(): string {
    return this.#once(
      'site',
      () =>
        this.#services.documents.get<AgencyParameters>('parameters', this.#call.database)?.real_estate_data?.site ||
        'site.exemplo',
    );
  }

  #owner({ id, percentage }: StoredProperty['owners'][number]): OwnerShare {
    const contact = this.#contact(id);
    return {
      id: String(id),
      type: contact?.type ?? 'person',
      code: contact?.code ?? '',
      name: contact?.name ?? 'contact_not_found',
      db_key: String(id),
      rate: '0',
      percentage,
      profile_image_url: contact?.profile_image_url ?? null,
      ...(contact && { email: emailsOf(contact)[0] ?? '', phone: phonesOf(contact)[0] ?? null }),
    };
  }

  #link({ contact_id, contact_type, link_type }: StoredProperty['links'][number]): PropertyContactLink {
    if (contact_type === 'user') {
      const { name, profile_image_url, email } = this.#broker(contact_id);
      return { contact_id, contact_type, contact_code: '', name, profile_image_url, link_type, email };
    }
    const found = this.#contact(contact_id);
    const contact = found && knownContact(this.#call, found);
    return {
      contact_id,
      contact_type,
      contact_code: contact?.code ?? '',
      name: contact ? nameOrCode(this.#services, this.#call.database, contact) : 'contact_not_found',
      profile_image_url: contact?.profile_image_url ?? null,
      link_type,
    };
  }

  #broker(uid: string): ListingBroker & { email: string } {
    const profile = this.#once(`user:${uid}`, () => this.#services.documents.get<UserProfile>('usersProfile', uid));
    return {
      db_id: uid,
      type: 'user',
      name: profile?.fullname ?? 'user_not_found',
      profile_image_url: profile?.profile_image_url ?? null,
      email: profile?.email ?? '',
    };
  }

  #contact(id: number | string): ReturnType<ReturnType<typeof contactRecords>['get']> {
    return this.#once(`contact:${id}`, () => contactRecords(this.#services).get(this.#call.database, id));
  }

  #features({ features }: StoredProperty): PropertyFeatureGroups {
    const catalogue = this.#once(
      'features',
      () =>
        new Map(
          propertyFeatures(this.#services)
            .all(this.#call.database)
            .map((feature) => [feature.db_id, feature]),
        ),
    );
    const groups: PropertyFeatureGroups = Object.create(null);
    for (const { db_id, name } of features) {
      const {
        category = 'Outros',
        code: _,
        ...known
      } = catalogue.get(db_id) ?? { type_residential: true, type_commercial: true, type_rural: true, code: '' };
      (groups[category] ??= []).push({ active: true, ...known, db_id, name });
    }
    return groups;
  }

  #unitsOf({ db_id }: StoredProperty): Pick<Property, 'building_details' | 'building_parameters'> {
    const units = propertyRecords(this.#services).all(this.#call.database, { building_id: db_id });
    const ranges = MEASURES.flatMap((measure) => {
      const sizes = units.flatMap((unit) => unit[measure] || []);
      return sizes.length ? [[measure, { min: Math.min(...sizes), max: Math.max(...sizes) }]] : [];
    });
    return {
      building_details: Object.fromEntries(ranges) as Property['building_details'],
      building_parameters: countUnits(units),
    };
  }
}

/** Counts a building's units by state. Inactive ones count only as inactive. */
export function countUnits(units: readonly Pick<StoredProperty, 'status' | 'active'>[]): UnitCounts {
  const counts: UnitCounts = {
    available: 0,
    solded: 0,
    rented: 0,
    pending: 0,
    reserved: 0,
    with_proposal: 0,
    inactive: 0,
    total: units.length,
  };
  for (const { status, active } of units) counts[active ? status : 'inactive']++;
  return counts;
}
