import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { SentDeal } from '../deal-changes.ts';
import { takeNumber } from '../deal-codes.ts';
import { dealRecords, type StoredDeal } from '../deal-records.ts';
import {
  mayOpen,
  pipelineGroups,
  pipelineStages,
  stagesOf,
  type StoredGroup,
  type StoredStage,
} from '../pipelines/pipeline-records.ts';

const MOST_FAVORITES = 10;

export type Placement = Pick<StoredDeal, 'group' | 'stage' | 'number' | 'status' | 'date_close' | 'moved' | 'favorite'>;

/** The group that a record names, as far as the user may open it. */
export function openGroup(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  id: number | string,
): StoredGroup {
  const group = pipelineGroups(services).get(call.database, id) ?? refuse(400, 'Pipeline group not found');
  return mayOpen(services, call, group) ? group : refuse(403, 'notPermitted');
}

/** The named stage where the group has it, else the group's first. */
export function stageIn(
  services: Services,
  database: string,
  group: number,
  id: number | string | null | undefined,
): StoredStage {
  const stages = stagesOf(services, database, group);
  return (
    stages.find((stage) => stage.db_id === Number(id)) ?? stages[0] ?? refuse(400, 'Pipeline group has no pipelines')
  );
}

/**
 * Where a sent record puts a deal. Forms send the whole record, also the place that the deal had when
 * they were opened: if somebody else has moved it meanwhile, it stays where it is.
 */
export function placementOf(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  before: StoredDeal,
  sent: SentDeal,
  now: string,
): Placement {
  const { database, user } = call;
  const { moved } = before;
  const outdated = moved.by !== user.uid && !!sent.updated_at && sent.updated_at < moved.at;
  // A card's star names the stage that it stood in, which may be an older one.
  const isStar = sent.favorite !== undefined && sent.updated_at === undefined;
  const isPlace = !!sent.stage && !isStar && !(outdated && Number(sent.stage) === moved.stage);
  const stage = isPlace ? Number(sent.stage) : before.stage;
  const isMove = stage !== before.stage && sent.updated_at === undefined && sent.status === undefined;
  if (isMove) requireMovable(services, database, before, stage);
  const status = !sent.status || (outdated && sent.status === moved.status) ? before.status : sent.status;

  const asked = sent.pipeline_group_id ?? pipelineStages(services).get(database, stage)?.group ?? before.group;
  const stays = asked === before.group || (outdated && stage === before.stage);
  const group = stays ? before.group : openGroup(services, call, asked).db_id;
  const known = pipelineStages(services).get(database, stage)?.group === group;
  // A stage that is gone moves nothing.
  const place = known ? stage : group === before.group ? before.stage : stageIn(services, database, group, null).db_id;
  const won = status === 'win' && before.status !== 'win';
  const after = {
    group,
    stage: won ? stagesOf(services, database, group).at(-1)!.db_id : place,
    status,
    number: group === before.group ? before.number : takeNumber(services, database, group),
    date_close: status === 'in progress' ? '' : sent.date_close || before.date_close || now,
    // Only what is under way is pinned.
    favorite: status === 'in progress' && group === before.group ? before.favorite : 0,
  };
  const changed = after.stage !== before.stage || status !== before.status;
  return { ...after, moved: changed ? { at: now, by: user.uid, stage: before.stage, status: before.status } : moved };
}

/** A board that was read a while ago may still show the stage, or the deal as open. */
function requireMovable(services: Services, database: string, { status }: StoredDeal, stage: number): void {
  if (!pipelineStages(services).get(database, stage)) refuse(409, 'stageIsGone');
  if (status !== 'in progress') refuse(409, 'dealHasEnded');
}

/** Pins a deal, lets go of it, or gives it another place among its stage's favourites. */
export function placeFavorite(
  services: Services,
  database: string,
  before: StoredDeal,
  after: StoredDeal,
  sent: SentDeal,
): void {
  const records = dealRecords(services);
  const wanted = after.status === 'in progress' && (sent.favorite ?? before.favorite > 0);
  if (!wanted) {
    if (after.favorite) records.update(database, after.db_id, { favorite: 0 });
    return;
  }
  const pinned = { rank: { to: MOST_FAVORITES + 1 } };
  if (!before.favorite && records.count(database, { group: after.group, ...pinned }) >= MOST_FAVORITES)
    refuse(400, 'tooManyFavorites');
  // A board that drops a favourite names its stage and who follows it; a form says that it is one, and no more.
  const dropped = sent.stage !== undefined && sent.favorite === undefined;
  if (before.favorite && after.stage === before.stage && !dropped) return;
  const others = records
    .all(database, { stage: after.stage, ...pinned }, ['rank'])
    .filter((deal) => deal.db_id !== after.db_id);
  const next = others.findIndex((deal) => String(deal.db_id) === String(sent.deal_before_id));
  const order = others.toSpliced(next < 0 ? others.length : next, 0, after);
  order.forEach((deal, i) => {
    if (deal.favorite !== i + 1) records.update(database, deal.db_id, { favorite: i + 1 });
  });
}
