import { fill } from '#core/utils/fill';
import type { EntryAction } from '#contacts/contact';
import type { PropertyFeatureGroups } from '#settings/property-feature';

/** How far a property is built. */
export const constructionStages = ['none', 'pre_launch', 'launch', 'in_construction', 'ready'] as const;
type ConstructionStage = (typeof constructionStages)[number];

export const profileFinalities = ['residential', 'commercial', 'rural'] as const;
export type ProfileFinality = (typeof profileFinalities)[number];

/** What a deal's contact is looking for. Properties are matched with it. */
export interface DealSearchProfile {
  /** The name of one of the agency's property types. */
  type: string;
  finality: ProfileFinality | '';
  stage: ConstructionStage | '';
  /** At least so many; 0 for any number. */
  bedroom: number;
  suite: number;
  bathroom: number;
  garage: number;
  /** In the unit below. */
  minimum_area: number;
  /** The initials of a unit: "M²". */
  measure_type: string;
  /** Each with its city: "Pinheiros, São Paulo". */
  neighborhoods: string[];
  cities: string[];
  features: PropertyFeatureGroups;
  action?: EntryAction;
  /** The server gives the three that follow; a copy of a profile has none of them. */
  db_id?: number;
  /** The place among the deal's profiles. */
  profile_idx?: number;
  deal_id?: string;
  /** How many properties match; known once somebody has counted them. */
  propertyMatch?: number;
}

/** A stored profile comes without an action and keeps none; a new one is to be stored. */
export function fillDealSearchProfile(profile?: Partial<DealSearchProfile>): DealSearchProfile {
  const empty: DealSearchProfile = {
    type: '',
    finality: '',
    stage: '',
    bedroom: 0,
    suite: 0,
    bathroom: 0,
    garage: 0,
    minimum_area: 0,
    measure_type: '',
    neighborhoods: [],
    cities: [],
    features: {},
  };
  return profile ? fill(empty, profile) : { ...empty, action: 'POST' };
}
