import { fill } from '#core/utils/fill';
import type { EntryAction } from '#contacts/contact';
import type { PropertyFeatureGroups } from '#settings/property-feature';
import type { PropertyFinality } from '#settings/property-type';

/** The construction stage of a property. */
export const constructionStages = ['none', 'pre_launch', 'launch', 'in_construction', 'ready'] as const;
type ConstructionStage = (typeof constructionStages)[number];

/** What a deal's contact is looking for. Matching properties are found by it. */
export interface DealSearchProfile {
  /** The name of one of the agency's property types. */
  type: string;
  /** Missing if the contact is looking for all kinds. */
  finality?: PropertyFinality | '';
  stage: ConstructionStage | '';
  /** Minimum numbers; 0 for any number. */
  bedroom: number;
  suite: number;
  bathroom: number;
  garage: number;
  /** In the unit of `measure_type`. */
  minimum_area: number;
  /** The symbol of an area unit, such as "M²". */
  measure_type: string;
  /** With the city: "Pinheiros, São Paulo". */
  neighborhoods: string[];
  cities: string[];
  features: PropertyFeatureGroups;
  action?: EntryAction;
  /** Set by the server, like the next two fields. Copies of a profile have none of them. */
  db_id?: number;
  /** The index among the deal's profiles. */
  profile_idx?: number;
  deal_id?: string;
  /** The number of matching properties, once it has been counted. */
  propertyMatch?: number;
}

/** Fills missing fields, except for the finality. Without an argument, returns a new profile that is marked to be stored. */
export function fillDealSearchProfile(profile?: Partial<DealSearchProfile>): DealSearchProfile {
  const empty: DealSearchProfile = {
    type: '',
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
  return profile ? fill(empty, profile) : { ...empty, finality: '', action: 'POST' };
}
