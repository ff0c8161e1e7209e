/*
 * Turns a partner agency's stored property into what the viewing agency may see of it. Both public
 * methods look up the viewing agency's proposal for the property, let a PropertyView with matching
 * rules render it, and pass the result through one shared step that adds network details and
 * replaces the pictures. The whole property is then narrowed further, to open field groups and
 * media that are not private.
 */
import { covers } from '#local/properties/property-media';
import { PropertyView } from '#local/properties/property-view';
import { type StoredProperty, usersOf } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { whoIsThere } from '#local/users/user-records';
import type { ItemNetworkInfo } from '#networks/network-proposal';
import type { Property } from '#properties/property';
import type { StoredNetwork } from './network-records.ts';
import { nobody, type Partner, partnerOf } from './partners.ts';
import { proposalBy, type StoredProposal } from './proposal-records.ts';

/** The groups of custom fields that partners see. The others hold internal notes. */
const OPEN_GROUPS = ['additional_values', 'guarantee'];

/** Shows partners' properties to an agency: without owners, and without addresses until a proposal is accepted. */
export class PartnerProperties {
  readonly #services: Services;
  readonly #database: string;
  /**
   * Holds up to two entries per agency, one with addresses and one without. They live as long as
   * this object, so a later change to a partner's name or picture does not show in it.
   */
  readonly #views = new Map<string, { view: PropertyView; partner: Partner }>();

  constructor(services: Services, database: string) {
    this.#services = services;
    this.#database = database;
  }

  row(network: StoredNetwork, agency: string, stored: StoredProperty): Property {
    const proposal = proposalBy(this.#services, this.#database, 'property', stored.db_id);
    return this.#shown(network, agency, stored, proposal, this.#view(agency, proposal).view.row(stored) as Property);
  }

  whole(network: StoredNetwork, agency: string, stored: StoredProperty): Property {
    const proposal = proposalBy(this.#services, this.#database, 'property', stored.db_id);
    const property = this.#shown(network, agency, stored, proposal, this.#view(agency, proposal).view.whole(stored));
    const fields = Object.entries(property.fields ?? {}).filter(([group]) => OPEN_GROUPS.includes(group));
    // Private photos go first, then categories left empty are dropped below. A category with three
    // photos, one private, keeps two; one with only private photos disappears.
    const photos = Object.entries(property.photos).map(
      ([category, list]) => [category, list.filter((photo) => !photo.private)] as const,
    );
    // The replacements must follow the spread, or the internal values would win.
    return {
      ...property,
      // The site's description is public, the property's own one is internal.
      description: stored.site_description,
      links: [],
      fields: Object.fromEntries(fields),
      photos: Object.fromEntries(photos.filter(([, list]) => list.length)),
      multimidias: property.multimidias.filter((item) => !item.private),
    };
  }

  #shown(
    network: StoredNetwork,
    agency: string,
    stored: StoredProperty,
    proposal: StoredProposal | undefined,
    property: Property,
  ): Property {
    // The caller has just used the same agency and proposal, so this finds the cached entry.
    const { partner } = this.#view(agency, proposal);
    const info: ItemNetworkInfo = {
      ...partner,
      status: 'active',
      database: network.database,
      member_database: agency,
      user_id: whoIsThere(this.#services, agency, usersOf(stored)),
    };
    // The cover is chosen from the photos that remain, so a private one cannot become the cover.
    // With no cover, cover_photo has an empty url and the image fields are null.
    const photos = stored.photos.filter((photo) => !photo.private);
    const { cover_photo } = covers(photos, stored);
    // Here database names the network, and the agency that holds the property moves to
    // member_database.
    return {
      ...property,
      database: network.database,
      member_database: agency,
      member_register_code: stored.code,
      site_url_member: stored.site_url || null,
      cover_photo: cover_photo ?? { url: '' },
      cover_photo_private: null,
      image_url: cover_photo?.url ?? null,
      profile_image_url: cover_photo?.url ?? null,
      photos_count: photos.length,
      network: info as Property['network'],
      proposal: proposal ? { status: proposal.status } : null,
    };
  }

  #view(agency: string, proposal: StoredProposal | undefined): { view: PropertyView; partner: Partner } {
    // No proposal, or one in any other status, counts as not accepted. Agency A thus has the key
    // "A:true" after acceptance and "A:false" otherwise.
    const together = proposal?.status === 'accepted';
    const key = `${agency}:${together}`;
    let known = this.#views.get(key);
    if (!known) {
      // The owner stays hidden in both cases; only the address depends on the proposal.
      const property = { other: 'read', without_link: 'read', hide_property_owner: true } as const;
      const rules = { property: { ...property, hide_property_address: !together } };
      known = {
        view: new PropertyView(this.#services, { user: nobody, rules, database: agency }),
        partner: partnerOf(this.#services, agency),
      };
      this.#views.set(key, known);
    }
    return known;
  }
}
