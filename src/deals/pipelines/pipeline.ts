import { recordChoice } from '#core/choices/local-choices';
import type { UserTeam } from '#core/user/user-team';
import { fill } from '#core/utils/fill';
import type { PipelineType } from '../deal-enums';

/** What becomes of the deals of a stage or group that is deleted. */
interface Deletion {
  /** Marks what the form will delete; it is never stored. */
  action?: 'DELETE';
  /** The stage that takes over the deals. */
  pipeline_to_id?: number;
  /** The deals are deleted as well. */
  exclude_all_deals?: boolean;
}

/** One stage: a column of the board. */
export interface Pipeline extends Deletion {
  /** Null until the server knows the stage. */
  db_id: number | null;
  name: string;
  /** Its place in the group, from 1. */
  position: number;
  pipeline_group: { db_id: number } | null;
  /** A lease that is released online puts its deal on the first stage with this mark. */
  digital_real_estate_allow_lease_create: boolean;
  /** New properties are matched with the deals of this stage. */
  radar_enabled: boolean;
  /** Partner networks see the deals of this stage. */
  network_sync: boolean;
  /** The reserves of these deals hold beyond their end. */
  not_expires_reserves: boolean;
  /** After so many days without a move a deal counts as stagnant; 0 for never. */
  stagnant_after: number;
}

/** How far from a deal's value a property's price may lie, in percent. */
export interface RadarRange {
  sale_max: number;
  sale_min: number;
  rent_max: number;
  rent_min: number;
}

/** One board of the agency: deals move through its stages. */
export interface PipelineGroup extends Deletion {
  /** Null until the server knows the group. */
  db_id: number | null;
  name: string;
  /** Stands before the numbers of its deals: "VND" for VND-12. */
  description_key: string;
  /** The number of the next deal. */
  code: number;
  /** Only for a save that changes the number. */
  new_code?: number;
  pipeline_type: PipelineType;
  /** The group that shows while nobody has chosen one. */
  default: boolean;
  /** Whether the user may open it. */
  has_permission: boolean;
  /** Only their members may open it; none means everybody. */
  teams: UserTeam[];
  range_value: RadarRange;
  /** In their order; only a read that asks for them gives them. */
  pipelines: Pipeline[];
}

/** The group as people choose it. */
export const groupTitle = ({ name, description_key }: PipelineGroup): string => `${name} (${description_key})`;

export const usualRadarRange: RadarRange = { rent_max: 5, rent_min: 10, sale_max: 5, sale_min: 10 };

/** The group that the board is to show next; screens that save, delete or leave a group say so here. */
export const pipelineGroupSelected = recordChoice<PipelineGroup>('pipelineGroupSelected', 'agency');

export function fillPipeline(stage: Partial<Pipeline> = {}): Pipeline {
  return fill<Pipeline>(
    {
      db_id: null,
      name: '',
      position: 1,
      pipeline_group: null,
      digital_real_estate_allow_lease_create: false,
      radar_enabled: true,
      network_sync: false,
      not_expires_reserves: false,
      stagnant_after: 15,
    },
    stage,
  );
}

export function fillPipelineGroup(group: Partial<PipelineGroup> = {}): PipelineGroup {
  const filled = fill<PipelineGroup>(
    {
      db_id: null,
      name: '',
      description_key: '',
      code: 1,
      pipeline_type: 'default',
      default: false,
      has_permission: true,
      teams: [],
      range_value: usualRadarRange,
      pipelines: [],
    },
    group,
  );
  return {
    ...filled,
    range_value: { ...usualRadarRange, ...filled.range_value },
    pipelines: filled.pipelines.map(fillPipeline),
  };
}
