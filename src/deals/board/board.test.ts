/*
 * Tests the board's deals against a fake deal service that records each request and leaves its
 * reply open. The tests answer these requests through two helpers, so they decide in which order
 * reads and saves end. Before each test the board is set up anew and its first read is answered.
 * Results are compared as one string of card keys, in which upper-case letters stand for
 * favorites.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, Subject } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import { type Deal, fillDeal } from '../deal';
import type { DealsGroup, StageDeals } from '../deal-board';
import { DealService } from '../deal.service';
import { fillPipeline, fillPipelineGroup } from '../pipelines/pipeline';
import { BoardDeals } from './board-deals';

/** Upper-case keys are favorites. */
const stageOf = (stage: number, keys: string, more: Partial<StageDeals> = {}): StageDeals => ({
  deals: [...keys].map((key) => fillDeal({ db_id: key, db_key: key, stage, value: 0.1, favorite: key < 'a' })),
  cursor: '',
  count: keys.length,
  total: keys.length / 10,
  ...more,
});
const group = fillPipelineGroup({ db_id: 7, pipelines: [1, 2, 3].map((db_id) => fillPipeline({ db_id })) });
/**
 * The timer fires after the pending promise callbacks have run, so requests made in them have been
 * recorded and their replies handled.
 */
const settled = (): Promise<void> => new Promise((done) => setTimeout(done));

let board: BoardDeals;
let reads: { cursor: string; criteria: object; reply: Subject<{ dealsGroup: DealsGroup }> }[];
let saves: { sent: Partial<Deal>; reply: Subject<unknown> }[];

/**
 * Joins the keys of a column and puts a space between columns: "ABCab Dc " means five cards, two
 * cards and an empty third stage.
 */
const shown = (): string =>
  board
    .columns()
    .map(({ list }) =>
      list
        .rows()
        .map((deal) => deal.db_key)
        .join(''),
    )
    .join(' ');
/**
 * Stages count from 1 here. The move isn't awaited, so a test can look at the board before the
 * server has replied.
 */
const move = (key: string, stage: number, before?: string): void =>
  void board.moveDeal(key, board.stages()[stage - 1]!, before);

/**
 * Answers the latest read by default; 1 means the second read since the start and -2 the one
 * before the latest.
 */
async function answer(dealsGroup: DealsGroup, read = -1): Promise<void> {
  await settled();
  reads.at(read)!.reply.next({ dealsGroup });
  await settled();
}

async function endSave(accepted: boolean, status = 0): Promise<void> {
  await settled();
  if (accepted) saves.at(-1)!.reply.next('');
  else saves.at(-1)!.reply.error(new RequestError(status, 'refused'));
  await settled();
}

beforeEach(async () => {
  [reads, saves] = [[], []];
  const service = {
    // push returns the new length, so the index less 1 is the request just recorded.
    getDeals: (cursor: string, criteria: object) =>
      reads[reads.push({ cursor, criteria, reply: new Subject() }) - 1]!.reply,
    updateDeal: (sent: Partial<Deal>) => saves[saves.push({ sent, reply: new Subject() }) - 1]!.reply,
  };
  TestBed.configureTestingModule({ providers: [BoardDeals, { provide: DealService, useValue: service }] });
  board = TestBed.inject(BoardDeals);
  board.show(group, { user_id: 'all' });
  // Stage 2 has two of its 30 deals loaded and a cursor for more. The board's figures are thus 5 +
  // 30 = 35 deals and 0.5 + 3 = 3.5 in total.
  await answer({ 1: stageOf(1, 'ABCab'), 2: stageOf(2, 'Dc', { cursor: 'on', count: 30, total: 3 }) });
});

describe('a move', () => {
  // Plain cards stay below the favorites: "a" dropped before "D" lands behind it, as "Dac". The
  // favorite "A" dropped at the end of stage 2 stops after "D", and as its follower "c" is no
  // favorite, no deal_before_id is sent. The last three cases send nothing: a new order of plain
  // cards, a favorite that is already in place, and an unknown key.
  it.each([
    ['a', 2, 'c', 'ABCb Dac ', { db_id: 'a', stage: 2 }],
    ['a', 2, 'D', 'ABCb Dac ', { db_id: 'a', stage: 2 }],
    ['a', 3, undefined, 'ABCb Dc a', { db_id: 'a', stage: 3 }],
    ['A', 2, 'D', 'BCab ADc ', { db_id: 'A', stage: 2, deal_before_id: 'D' }],
    ['A', 2, undefined, 'BCab DAc ', { db_id: 'A', stage: 2 }],
    ['C', 1, 'A', 'CABab Dc ', { db_id: 'C', stage: 1, deal_before_id: 'A' }],
    ['b', 1, 'a', 'ABCba Dc ', undefined],
    ['A', 1, 'B', 'ABCab Dc ', undefined],
    ['x', 2, 'c', 'ABCab Dc ', undefined],
  ])('of %s to stage %i before %s shows %s', async (key, stage, before, after, sent) => {
    move(key, stage, before);
    expect(shown()).toBe(after);
    await settled();
    expect(saves[0]?.sent).toEqual(sent);
    // A move shifts figures between stages but leaves the sum of the board as it was.
    expect(board.figures()).toEqual({ count: 35, total: 3.5 });
  });

  it('is reverted with its figures if refused, and the next move is kept', async () => {
    move('a', 2);
    move('b', 3);
    // Both moves count before any reply: 5 - 2 = 3 deals are left in stage 1.
    expect(board.stages()[0]!.figures()).toEqual({ count: 3, total: 0.3 });
    // This refuses the move of "a". The save of "b" has to wait for it, since the helper answers
    // the latest save.
    await endSave(false);
    await endSave(true);
    expect(shown()).toBe('ABCa Dc b');
    expect(board.stages().map((column) => column.figures()?.count)).toEqual([4, 30, 1]);
    expect(board.stages()[0]!.find('a')?.stage).toBe(1);
    expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'deal_move_error' }]);
  });

  it('reads the board again if another user has changed it', async () => {
    // Subscribed before the move, so that the signal to read again can't be missed.
    const outdated = firstValueFrom(board.outdated);
    move('a', 2);
    await endSave(false, 409);
    await outdated;
    expect(TestBed.inject(NoticeService).notices()).toMatchObject([{ text: 'deal_move_outdated' }]);
  });

  it.each([
    [true, false, 'ABCb Dca '],
    [false, true, 'ABCb Dc a'],
    [false, false, 'ABCab Dc '],
  ])('made twice (taken: %s, %s) ends where the server has the deal', async (first, second, after) => {
    // If the second save is refused, the deal goes back to stage 2, where the first one put it; if
    // both are refused, it returns to its old place in stage 1.
    move('a', 2);
    move('a', 3);
    await endSave(first);
    await endSave(second);
    expect(shown()).toBe(after);
  });

  it('is saved before the board is read again', async () => {
    move('a', 2);
    board.show(group, { user_id: 'all' });
    await settled();
    // The second read waits for the open save, as its reply might not contain the move yet.
    expect(reads).toHaveLength(1);
    await endSave(true);
    expect(reads).toHaveLength(2);
  });

  it('is kept if an earlier read ends after it', async () => {
    board.show(group, { user_id: 'all' });
    await settled();
    move('a', 2);
    await endSave(true);
    // This reply belongs to the read begun before the move and still has "a" in stage 1. It must
    // be dropped, and the board reads once more.
    await answer({ 1: stageOf(1, 'ABCab'), 2: stageOf(2, 'Dc') }, 1);
    expect(shown()).toBe('ABCb Dca ');
    await answer({ 1: stageOf(1, 'ABCb'), 2: stageOf(2, 'Dac') });
    expect([shown(), board.loading()]).toEqual(['ABCb Dac ', false]);
  });
});

it('places new deals and deals with a changed star after the favorites', () => {
  // Without its star, "A" goes behind "B" and "C"; with a new star, "b" goes behind them too,
  // before "A".
  const first = board.stages()[0]!;
  for (const [key, favorite, after] of [
    ['A', false, 'BCAab'],
    ['b', true, 'BCbAa'],
  ] as const) {
    first.list.replace(key, { ...first.find(key)!, favorite });
    first.orderDeals(key);
    expect(shown()).toBe(`${after} Dc `);
  }
  board.add(fillDeal({ db_key: 'n', stage: 2, value: 1 }));
  expect([shown(), board.figures()]).toEqual(['BCbAa Dnc ', { count: 36, total: 4.5 }]);
});

it('adds the next page of a stage to that stage only, with the same criteria', async () => {
  board.stages()[1]!.list.more();
  // The count of 30 in the reply replaces the old one instead of being added, so the board stays
  // at 35.
  await answer({ 2: stageOf(2, 'de', { count: 30 }) });
  expect(reads[1]).toMatchObject({ cursor: 'on', criteria: { user_id: 'all', pipeline_group_id: '7' } });
  expect([shown(), board.figures()?.count]).toEqual(['ABCab Dcde ', 35]);
});

it('shows the reply to the last search, with deals of other groups apart', async () => {
  board.show(group, { search_text: 'one' });
  await settled();
  board.show(group, { search_text: 'two' });
  await answer({ 3: stageOf(3, 'y'), other_deals: stageOf(9, 'z') });
  // The reply to the first search comes last and must change nothing.
  await answer({ 1: stageOf(1, 'x') }, -2);
  // Deals of other groups come in a column before the stages and are left out of the board's
  // count.
  expect([shown(), board.figures()?.count]).toEqual(['z   y', 1]);
  expect([board.stageToShow('1'), board.stageToShow('3')]).toEqual(['other_deals', '3']);
});
