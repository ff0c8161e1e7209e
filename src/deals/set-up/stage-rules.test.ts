/*
 * Checks the rules for stages on plain objects, without rendering a component. Five stages with
 * the keys 1 to 5 serve as the common start, and the order after a step is compared as a string of
 * keys. The rules return new lists, so the tests can share this start.
 */
import { fillPipeline, fillPipelineGroup } from '../pipelines/pipeline';
import {
  choiceOf,
  deletionQuery,
  type DraftStage,
  groupOver,
  limitedPercentage,
  markDeleted,
  placeAt,
  restored,
  targetGroups,
} from './stage-rules';

const stages: DraftStage[] = [1, 2, 3, 4, 5].map((n) => ({ ...fillPipeline({ db_id: n, position: n }), key: `${n}` }));
const order = (list: readonly DraftStage[]): string => list.map(({ key }) => key).join('');
/**
 * Only stages with an action are sent, so unmarked ones give no query.
 */
const queries = (list: readonly DraftStage[]): string[] =>
  list.filter(({ action }) => action).map((stage) => deletionQuery(choiceOf(stage)));

// Positions outside the list are limited: 9 puts a stage last and 0 puts it first. The numbers run
// from 1 to 5 again after each move.
it.each([
  ['5', 2, '15234'],
  ['2', 4, '13425'],
  ['1', 9, '23451'],
  ['3', 0, '31245'],
])('moves stage %s to position %i: %s', (key, position, after) => {
  const placed = placeAt(stages, key, position);
  expect([order(placed), placed.map((stage) => stage.position)]).toEqual([after, [1, 2, 3, 4, 5]]);
});

describe('a stage marked for deletion', () => {
  const marked = markDeleted(stages, '1', { option: 'move', stageToMove: 2 })!;

  it('comes last, takes no deals, and is sent with the last choice only', () => {
    // Stage 2 is sent to position 9 but stops before stage 1, which is marked and keeps the last
    // place.
    expect(order(placeAt(marked, '2', 9))).toBe('34521');
    // Stage 1 is marked, stage 3 is the excluded id and the added stage has no db_id, so 2, 4 and
    // 5 remain.
    const [group] = targetGroups([{ ...fillPipelineGroup(), pipelines: [...marked, fillPipeline()] }], 'default', 3);
    expect(group!.pipelines.map(({ db_id }) => db_id)).toEqual([2, 4, 5]);
    expect(queries(markDeleted(marked, '1', { option: 'delete' })!)).toEqual([
      'pipeline_to_id=&exclude_all_deals=true',
    ]);
    // The restored stage equals the original except for its position, so no trace of the mark is
    // left.
    expect(restored(marked, '1').at(-1)).toEqual({ ...stages[0], position: 5 });
  });

  it('passes on deals that were to move into it, and never deletes them with its own', () => {
    // Stage 1 was to move into 2. When 2 moves into 4, both must name 4, as 2 will be gone.
    const both = markDeleted(marked, '2', { option: 'move', stageToMove: 4 })!;
    expect(queries(both)).toEqual(Array(2).fill('pipeline_to_id=4&exclude_all_deals='));
    expect(markDeleted(marked, '2', { option: 'delete' })).toBeUndefined();
  });
});

it('keeps changes of another user in an edited group', () => {
  const [first, second, third] = stages as [DraftStage, DraftStage, DraftStage];
  const before = fillPipelineGroup({ db_id: 1, name: 'Vendas', pipelines: [first, second, third] });
  const edited = { ...before, code: 7, pipelines: placeAt([{ ...first, stagnant_after: 3 }, second, third], '2', 1) };
  // Against before, the user changed the code, one limit and the order, while the other user
  // changed names, code and limit and removed the third stage. The user's own changes win, the
  // rest comes from now, and the removed stage stays away.
  const now = {
    ...before,
    name: 'Compras',
    code: 9,
    pipelines: [{ ...first, name: 'Novo', stagnant_after: 9 }, second],
  };
  const merged = groupOver(edited, before, now);
  expect(merged).toMatchObject({ name: 'Compras', code: 7 });
  expect(merged.pipelines).toMatchObject([
    { db_id: 2, position: 1 },
    { db_id: 1, position: 2, name: 'Novo', stagnant_after: 3 },
  ]);
});

it("limits the radar's percentages to 1 to 30", () => {
  // An empty value becomes 1, and fractions within the range are not rounded.
  expect([45, 0, null, 12.5].map(limitedPercentage)).toEqual([30, 1, 1, 12.5]);
});
