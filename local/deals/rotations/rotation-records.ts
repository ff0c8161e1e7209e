import type { DealRotation } from '#deals/deal-rotation';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** What a rule keeps as forms send it. */
export const rotationFields = [
  'description',
  'type',
  'active',
  'priority',
  'end_time',
  'media_sources',
  'interest',
  'property_types',
  'codes',
  'buildings',
  'neighborhoods',
  'cities',
  'initial_value',
  'final_value',
  'property_features',
] as const satisfies readonly (keyof DealRotation)[];

export interface StoredRotation extends Stored, Pick<DealRotation, (typeof rotationFields)[number]> {
  group: number;
  /** Null for the group's first stage, or for all of them when deals are handed on. */
  stage: number | null;
  users: { db_id: string; created_at: string }[];
  /** The uid of who was given something last; the next one follows. */
  last: string;
  /** The administrator knows that none of its users works here anymore. */
  told_empty?: boolean;
  /** When a redistribution runs next. */
  next_schedule: string | null;
}

export const dealRotations = openOnce<StoredRotation>({
  name: 'deal_rotation',
  columns: {
    type: (rotation) => rotation.type,
    active: (rotation) => rotation.active,
    priority: (rotation) => rotation.priority,
    group: (rotation) => rotation.group,
    next: (rotation) => rotation.next_schedule ?? '~',
  },
  orders: [['type', 'priority']],
});

/** The rules that work with a pipeline group, active or not. */
export function rotationsIn(services: Pick<Services, 'db'>, database: string, group: number): StoredRotation[] {
  return dealRotations(services).all(database, { group });
}
