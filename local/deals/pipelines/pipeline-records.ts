import type { Pipeline, PipelineGroup } from '#deals/pipelines/pipeline';
import type { UserTeam } from '#core/user/user-team';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { userTeams } from '#local/users/teams';

/** `next` is the number of the group's next deal. */
export interface StoredGroup
  extends Stored, Pick<PipelineGroup, 'name' | 'description_key' | 'pipeline_type' | 'default' | 'range_value'> {
  next: number;
  /** Keys of the teams that may open the group; all users may if it is empty. */
  teams: number[];
}

export interface StoredStage
  extends Stored, Omit<Pipeline, 'db_id' | 'pipeline_group' | 'action' | 'pipeline_to_id' | 'exclude_all_deals'> {
  group: number;
}

export const pipelineGroups = openOnce<StoredGroup>({
  name: 'pipeline_group',
  columns: { key: (group) => group.description_key.toLowerCase() },
  orders: [['key']],
});

export const pipelineStages = openOnce<StoredStage>({
  name: 'pipeline_stage',
  columns: { group: (stage) => stage.group, position: (stage) => stage.position },
  orders: [['group', 'position']],
});

export function stagesOf(services: Pick<Services, 'db'>, database: string, group: number): StoredStage[] {
  return pipelineStages(services).all(database, { group }, ['position']);
}

export function toStage({ group, code: _, ...stage }: StoredStage): Pipeline {
  return { ...stage, pipeline_group: { db_id: group } };
}

/** Keys of the groups whose deals count as sales. Groups of cards don't, for example properties to be listed. */
export const businessGroups = (services: Pick<Services, 'db'>, database: string): number[] =>
  pipelineGroups(services)
    .all(database)
    .flatMap(({ db_id, pipeline_type }) => (pipeline_type === 'cards' ? [] : db_id));

/** Whether the user may open the group, by their teams. */
export function mayOpen(
  services: Pick<Services, 'db'>,
  { database, user, rules }: Pick<Call, 'database' | 'user' | 'rules'>,
  { teams }: StoredGroup,
): boolean {
  return (
    rules.admin === true ||
    !teams.length ||
    teams.some((team) => userTeams(services).get(database, team)?.members.includes(user.uid))
  );
}

/** Keys of the groups that the user may open. */
export function openGroups(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
): Set<number> {
  const groups = pipelineGroups(services).all(call.database);
  return new Set(groups.filter((group) => mayOpen(services, call, group)).map((group) => group.db_id));
}

export function toGroup(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  group: StoredGroup,
): Omit<PipelineGroup, 'pipelines'> {
  const { next, teams, ...own } = group;
  const named = teams.flatMap((id): UserTeam[] => {
    const team = userTeams(services).get(call.database, id);
    return team ? [{ db_id: String(id), name: team.name, users: [] }] : [];
  });
  return { ...own, code: next, teams: named, has_permission: mayOpen(services, call, group) };
}

/** The group shown until the user chooses one. */
export function usualGroup(services: Pick<Services, 'db'>, database: string): StoredGroup | undefined {
  const groups = pipelineGroups(services).all(database);
  return groups.find((group) => group.default) ?? groups[0];
}
