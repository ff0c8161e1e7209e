import { fill } from '#core/utils/fill';
import type { UserSelection } from '#core/user/user-team';

/** A rotation assigns new leads to users. A redistribution assigns deals that nobody works on to another user. */
export const DealRotationType = { Rotation: 'rotation', Redistribution: 'redistribution' } as const;
export type DealRotationType = (typeof DealRotationType)[keyof typeof DealRotationType];

/** The pipeline group or stage of a rule. */
export interface RotationPlace {
  db_id: number;
  name: string;
}

/** A rule that assigns deals to some of the agency's users in turn. The server applies it. */
export interface DealRotation {
  /** Null until the server knows the rule. */
  db_id: number | null;
  description: string;
  type: DealRotationType;
  active: boolean;
  /** If several rotations match a lead, the one with the lowest number gets it. */
  priority: number;
  /** The next run of a redistribution, set by the server. */
  next_schedule: string | null;
  /** The time of day at which a redistribution runs, such as "18:30". */
  end_time: string | null;
  users: UserSelection[];
  pipeline_group: RotationPlace | null;
  pipeline: RotationPlace | null;
  /** Names of media sources. Here and in the lists below, an empty list means no limit. */
  media_sources: string[];
  interest: string[];
  property_types: string[];
  codes: string[];
  buildings: string[];
  neighborhoods: string[];
  cities: string[];
  initial_value: number | null;
  final_value: number | null;
  property_features: { db_id: number; name: string }[];
}

/** The filter of the rule list. An empty text means all. */
export interface DealRotationFilter {
  type: '' | DealRotationType;
  active: '' | 'true' | 'false';
}

export function fillDealRotation(rotation: Partial<DealRotation> = {}): DealRotation {
  return fill<DealRotation>(
    {
      db_id: null,
      description: '',
      type: DealRotationType.Rotation,
      active: true,
      priority: 1,
      next_schedule: null,
      end_time: null,
      users: [],
      pipeline_group: null,
      pipeline: null,
      media_sources: [],
      interest: [],
      property_types: [],
      codes: [],
      buildings: [],
      neighborhoods: [],
      cities: [],
      initial_value: null,
      final_value: null,
      property_features: [],
    },
    rotation,
  );
}
