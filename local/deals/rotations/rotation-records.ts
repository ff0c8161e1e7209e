import type { DealRotation } from '#deals/deal-rotation';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

/** Fields that are stored as forms send them. */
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
  /** Null means the group's first stage; for a redistribution, all stages. */
  stage: number | null;
  users: { db_id: string; created_at: string }[];
  /** The uid of the user who had the last turn. */
  last: string;
  /** Whether the administrator was notified that no user of the rule works here anymore. */
  told_empty?: boolean;
  /** The next run of a redistribution. */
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

/** All rules of a pipeline group, active or not. */
export function rotationsIn(services: Pick<Services, 'db'>, database: string, group: number): StoredRotation[] {
  return dealRotations(services).all(database, { group });
}
