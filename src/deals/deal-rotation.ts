import { fill } from '#core/utils/fill';
import type { UserSelection } from '#core/user/user-team';

/** A rotation hands out what comes in; a redistribution hands on what nobody works on. */
export const DealRotationType = { Rotation: 'rotation', Redistribution: 'redistribution' } as const;
export type DealRotationType = (typeof DealRotationType)[keyof typeof DealRotationType];

/** The pipeline group or the stage that a rule works with. */
export interface RotationPlace {
  db_id: number;
  name: string;
}

/** An agency's rule for sharing out deals among some of its users. The server applies it. */
export interface DealRotation {
  /** Null until the server knows the rule. */
  db_id: number | null;
  description: string;
  type: DealRotationType;
  active: boolean;
  /** Among rotations that fit the same lead, the lowest goes first. */
  priority: number;
  /** When a redistribution runs next; the server says it. */
  next_schedule: string | null;
  /** The time of day, "18:30", at which a redistribution takes stock. */
  end_time: string | null;
  users: UserSelection[];
  pipeline_group: RotationPlace | null;
  pipeline: RotationPlace | null;
  /** By name; none means all of them, as in the lists below. */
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

/** Which rules a list shows; an empty text means all. */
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
