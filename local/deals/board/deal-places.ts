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

/** The pipeline group that a record names. Refuses groups that the user may not open. */
export function openGroup(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  id: number | string,
): StoredGroup {
  const group = pipelineGroups(services).get(call.database, id) ?? refuse(400, 'Pipeline group not found');
  return mayOpen(services, call, group) ? group : refuse(403, 'notPermitted');
}

/** The named stage if the group has it, else the group's first. */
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
 * The group, stage and status of a deal after an update. Forms send the whole record with the place that the deal had
 * when they were opened: if another user has moved it since, it keeps its new place.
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
  // A click on a card's star also sends the stage that the board shows, which may be outdated.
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
  // The deal stays where it is if the stage was deleted.
  const place = known ? stage : group === before.group ? before.stage : stageIn(services, database, group, null).db_id;
  const won = status === 'win' && before.status !== 'win';
  // The win has moved the deal to the last stage. If it is reopened, it returns to the one before.
  const reopened = status === 'in progress' && before.status === 'win' && moved.status === 'in progress';
  const returns =
    reopened && place === before.stage && pipelineStages(services).get(database, moved.stage)?.group === group;
  const after = {
    group,
    stage: won ? stagesOf(services, database, group).at(-1)!.db_id : returns ? moved.stage : place,
    status,
    number: group === before.group ? before.number : takeNumber(services, database, group),
    date_close: status === 'in progress' ? '' : sent.date_close || before.date_close || now,
    // Only deals in progress can be favorites.
    favorite: status === 'in progress' && group === before.group ? before.favorite : 0,
  };
  const changed = after.stage !== before.stage || status !== before.status;
  return { ...after, moved: changed ? { at: now, by: user.uid, stage: before.stage, status: before.status } : moved };
}

/** The user's board may be outdated: the stage may be deleted, or the deal closed. */
function requireMovable(services: Services, database: string, { status }: StoredDeal, stage: number): void {
  if (!pipelineStages(services).get(database, stage)) refuse(409, 'stageIsGone');
  if (status !== 'in progress') refuse(409, 'dealHasEnded');
}

/** Adds a deal to its stage's favorites, removes it, or moves it among them. */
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
  // After a drag, the board sends the stage and the deal that follows. A form only sends whether the deal is a
  // favorite.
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
