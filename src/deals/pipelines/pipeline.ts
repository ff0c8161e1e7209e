import { recordChoice } from '#core/choices/local-choices';
import type { UserTeam } from '#core/user/user-team';
import { fill } from '#core/utils/fill';
import type { PipelineType } from '../deal-enums';

/** How to delete a stage or group, and what to do with its deals. */
interface Deletion {
  /** Marks a record that the form will delete. It is never stored. */
  action?: 'DELETE';
  /** The stage to which the deals are moved. */
  pipeline_to_id?: number;
  /** Whether to delete the deals. */
  exclude_all_deals?: boolean;
}

/** A stage of a pipeline group, which is a column of the board. */
export interface Pipeline extends Deletion {
  /** Null until the server knows the stage. */
  db_id: number | null;
  name: string;
  /** The position in the group, from 1. */
  position: number;
  pipeline_group: { db_id: number } | null;
  /** Releasing a rental online moves the deal to the first stage with this mark. */
  digital_real_estate_allow_lease_create: boolean;
  /** Whether new properties are matched with the deals of this stage. */
  radar_enabled: boolean;
  /** Whether partner networks see the deals of this stage. */
  network_sync: boolean;
  /** Whether reserves of deals in this stage never expire. */
  not_expires_reserves: boolean;
  /** Days without a move after which a deal counts as stagnant; 0 for never. */
  stagnant_after: number;
}

/** The allowed difference between a deal's value and a property's price, in percent. */
export interface RadarRange {
  sale_max: number;
  sale_min: number;
  rent_max: number;
  rent_min: number;
}

/** A pipeline group has its own board. Its deals move through the stages. */
export interface PipelineGroup extends Deletion {
  /** Null until the server knows the group. */
  db_id: number | null;
  name: string;
  /** The beginning of its deals' codes: "VND" in "VND-12". */
  description_key: string;
  /** The number of the next deal. */
  code: number;
  /** Only sent to change that number. */
  new_code?: number;
  pipeline_type: PipelineType;
  /** Whether the board shows this group until the user chooses one. */
  default: boolean;
  /** Whether the user may open it. */
  has_permission: boolean;
  /** Teams whose members may open the group; all users may if the list is empty. */
  teams: UserTeam[];
  range_value: RadarRange;
  /** The stages, in their order. Only some requests include them. */
  pipelines: Pipeline[];
}

/** The name shown where a group is chosen. */
export const groupTitle = ({ name, description_key }: PipelineGroup): string => `${name} (${description_key})`;

export const usualRadarRange: RadarRange = { rent_max: 5, rent_min: 10, sale_max: 5, sale_min: 10 };

/** The group that the board will show. Screens that save, delete or leave a group set it. */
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
