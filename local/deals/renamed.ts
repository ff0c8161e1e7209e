/*
 * Carries the new name of a renamed list entry into the deal data that stores the old one. The
 * registered callback goes through deals, then saved filters, then rotations, all in the database
 * of the renaming. For deals and rotations, helpers work out partial changes from the kind of
 * list, and a record is written only if merging them makes a difference. The helpers return new
 * values and leave the stored objects as they are, which the comparison relies on.
 */
import { differ } from '#core/utils/differ';
import type { DealFilterCondition } from '#deals/deal-filter';
import type { Services } from '#local/services';
import { cityOf } from '#local/properties/renamed';
import { registerRenames, type Renaming } from '#local/settings/renames';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import { dealFilters } from './board/deal-filters.ts';
import { dealRecords, type StoredDeal, type StoredProfile } from './deal-records.ts';
import { dealRotations, type StoredRotation } from './rotations/rotation-records.ts';

/** Saved filters store names of these lists in these fields. */
const FILTERED: Record<string, string> = {
  media_source: 'media_source',
  deals_lost_reason: 'lost_reason',
  contact_tag: 'contact_tags',
};

/** The changes of a deal after an entry of a list was renamed. */
export function renamedInDeal({ lost_reason, profile }: StoredDeal, renaming: Renaming): Partial<StoredDeal> {
  // The lost reason is included only if it matches, since spreading false adds nothing. The
  // profile is included even if nothing in it was renamed, so a caller has to compare before
  // saving.
  return {
    ...(renaming.kind === 'deals_lost_reason' && lost_reason === renaming.from && { lost_reason: renaming.to }),
    profile: profile.map((one) => ({ ...one, ...inProfile(one, renaming) })),
  };
}

/** Deals, search profiles, saved filters and rotations store names, so they are updated when an entry is renamed. */
export function registerDealRenames(services: Services): void {
  registerRenames(services, (renaming) => {
    const { database, kind, from, to } = renaming;
    const deals = dealRecords(services);
    for (const deal of deals.all(database, {}, [], { either: [{ status: 'lost' }, { wants: { from: 1 } }] })) {
      const changes = renamedInDeal(deal, renaming);
      if (differ({ ...deal, ...changes }, deal)) deals.update(database, deal.db_id, changes);
    }
    // A kind that FILTERED lacks gives undefined here and so matches no named field. For
    // 'deals_lost_reason', a condition matches if its field is 'lost_reason' and its value is
    // exactly the old name.
    const isNamed = ({ field, value }: DealFilterCondition): boolean => field === FILTERED[kind] && value === from;
    for (const { db_id, filters } of dealFilters(services).all(database))
      if (filters.some(isNamed))
        dealFilters(services).update(database, db_id, {
          filters: filters.map((condition) => (isNamed(condition) ? { ...condition, value: to } : condition)),
        });
    const rotations = dealRotations(services);
    for (const rotation of rotations.all(database)) {
      const changes = inRotation(rotation, renaming);
      if (differ({ ...rotation, ...changes }, rotation)) rotations.update(database, rotation.db_id, changes);
    }
  });
}

function inProfile(profile: StoredProfile, renaming: Renaming): Partial<StoredProfile> {
  const { kind, from, to, entry } = renaming;
  // A type is matched by name and finality together, so a profile with the same type name but
  // another finality keeps its value.
  if (kind === 'property_type' && 'finality' in entry)
    return profile.type === from && profile.finality === entry.finality ? { type: to } : {};
  if (kind === 'neighborhood') return { neighborhoods: places(profile.neighborhoods, renaming) };
  if (kind !== 'property_feature') return {};
  // Features are grouped by category. The categories keep their keys, and only the lists under
  // them are mapped.
  const groups = Object.entries(profile.features).map(([category, all]) => [category, features(all, renaming)]);
  return { features: Object.fromEntries(groups) as PropertyFeatureGroups };
}

/**
 * Returns the one list that belongs to the kind of renaming, or an empty object for other kinds,
 * which leaves the rotation equal to the stored one.
 */
function inRotation(rotation: StoredRotation, renaming: Renaming): Partial<StoredRotation> {
  const { kind, from, to } = renaming;
  const named = (names: string[]): string[] => names.map((name) => (name === from ? to : name));
  if (kind === 'media_source') return { media_sources: named(rotation.media_sources) };
  if (kind === 'property_type') return { property_types: named(rotation.property_types) };
  if (kind === 'neighborhood') return { neighborhoods: places(rotation.neighborhoods, renaming) };
  return kind === 'property_feature' ? { property_features: features(rotation.property_features, renaming) } : {};
}

/** Neighborhoods are stored with their city: "Pinheiros, São Paulo". */
function places(names: string[], renaming: Renaming): string[] {
  const { from, to } = renaming;
  const city = cityOf(renaming);
  // The whole text has to match, so renaming Centro in Santos changes "Centro, Santos" but leaves
  // "Centro, Campinas" alone.
  return names.map((name) => (name === `${from}, ${city}` ? `${to}, ${city}` : name));
}

/**
 * Features are matched by key, not by their old name, so one that happens to share the name is
 * left alone. Other fields of a feature are kept.
 */
export function features<T extends { db_id: number | null; name: string }>(
  all: readonly T[],
  { to, entry }: Renaming,
): T[] {
  return all.map((feature) => (feature.db_id === entry.db_id ? { ...feature, name: to } : feature));
}
