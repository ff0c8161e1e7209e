import type { PropertyType } from '#settings/property-type';
import { type DealSearchProfile, fillDealSearchProfile } from '../deal-search-profile';

const USUAL_UNITS = ['M²', 'Sqft'];

/** Copies a profile for the form. A stored one is marked as changed. */
export function profileToEdit(given?: DealSearchProfile): DealSearchProfile {
  const profile = fillDealSearchProfile(given && structuredClone(given));
  return {
    ...profile,
    ...(profile.finality === '' && { finality: 'residential' }),
    stage: profile.stage || 'none',
    action: profile.action ?? 'PUT',
  };
}

export function typesOf(types: readonly PropertyType[], finality?: string): string[] {
  return types
    .filter((type) => type.finality === finality)
    .map(({ type }) => type)
    .sort((a, b) => a.localeCompare(b));
}

/** The profile's area unit if the agency has it, else the default. */
export function unitAmong(units: readonly string[], own: string): string {
  return units.includes(own) ? own : (units.findLast((unit) => USUAL_UNITS.includes(unit)) ?? own);
}
