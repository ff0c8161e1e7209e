/*
 * Tests how an opened deal saves its changes and how a win is closed, against a small server kept
 * in memory. `open` sets up the module, opens one deal and hands back the services together with
 * the mocks. A test then queues replies or swaps what a mock returns, acts, and checks the
 * requests, the notices and the deal on show. The server's copy of the deal is shared by reading
 * and updating, so an accepted change turns up in the next read. Replies and mocked answers have
 * to be in place before the action that uses them.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { firstValueFrom, type Observable, of, Subject, throwError } from 'rxjs';
import { fillContact } from '#contacts/contact';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { UserRules } from '#core/user/user-rules';
import { CurrentUserService } from '#core/user/current-user.service';
import { PropertyChanges } from '#properties/list/property-changes.service';
import { type Deal, type DealDetails, type DealParticipant, fillDeal, markedToGo, settledDeal } from '../deal';
import type { PipelineType } from '../deal-enums';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';
import type { DealChange } from '../deal-edits.service';
import { DealService } from '../deal.service';
import { fillPipeline, fillPipelineGroup } from '../pipelines/pipeline';
import { fillPropertyReserve, type PropertyReserve } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { DealClosing } from './deal-closing.service';
import { OpenedDeal } from './opened-deal.service';

/**
 * What a test may vary; whatever it leaves out falls back to the defaults in `open`. The partial
 * deal and reserves are completed there, so a case names only the fields that matter to it.
 */
interface Setting {
  deal?: Partial<Deal>;
  type?: PipelineType;
  reserves?: Partial<PropertyReserve>[];
  level?: string;
  rules?: UserRules;
  account?: string;
  database?: string;
}

const contact = fillContact({ type: 'person' });
/**
 * Enough rights for both suggestions of a win, the proposal and the lease. Tests that need fewer
 * rights pass their own rules, which replace these and are not merged with them.
 */
const everything: UserRules = { reserve: { own: 'read_write' }, lease: { lease_management: 'read_write' } };
const person = (participant_id: string): DealParticipant => ({ participant_id }) as DealParticipant;
/**
 * The change is a function of the deal, so it can be worked out again on a newer list. The
 * participant is marked and stays in the list: taking `b` out sends `b` with the action `DELETE`.
 */
const without =
  (id: string): DealChange =>
  ({ participants }) => ({ participants: markedToGo(participants, (one) => one.participant_id === id) });
/**
 * A timer runs after the promise callbacks that are already waiting, so chains on immediate
 * replies have finished by then.
 */
const settle = (): Promise<void> => new Promise((done) => setTimeout(done));
/**
 * No translations are loaded, so the texts can be compared as keys.
 */
const notices = (): string[] =>
  TestBed.inject(NoticeService)
    .notices()
    .map(({ text }) => text);

/** Opens a deal. The test server accepts every change, unless `replies` has another reply. */
async function open({
  type = 'default',
  level = 'read_write',
  rules = everything,
  account = 'erp',
  ...given
}: Setting = {}) {
  // The server's copy. The test's own fields come last and may override the pipeline group too.
  let deal = fillDeal({ db_id: '7', pipeline_group: fillPipelineGroup({ pipeline_type: type }), ...given.deal });
  // A function, so that each read is built from the current copy. The pipeline has a single stage,
  // 3, which is why a win is sent with stage 3 and stage 4 counts as deleted.
  const details = (): DealDetails => ({ deal, contact, pipelines: [fillPipeline({ db_id: 3 })] });
  const sent: Partial<Deal>[] = [];
  const replies: Observable<unknown>[] = [];
  // Requests are recorded before their outcome is known, so `sent` also holds the refused ones.
  const updateDeal = (changes: Partial<Deal>): Observable<unknown> => {
    sent.push(changes);
    // The queue is looked at before `shift` empties it. While a reply is queued, the copy stays as
    // it was, whatever that reply says.
    if (!replies.length) deal = settledDeal({ ...deal, ...changes });
    return replies.shift() ?? of('deal_updated');
  };
  const getDeal = vi.fn(() => of({ deal: details(), accessLevel: level, rules: { commission: 'read' } }));
  const getReserveList = vi.fn(() => of((given.reserves ?? []).map((reserve) => fillPropertyReserve(reserve))));
  const navigation = { openModal: vi.fn(), push: vi.fn() };
  // Answers `undefined`, like a closed dialog, until a test sets something else. A win that meets
  // a question then waits.
  const ask = vi.fn();
  const changes = new Subject<void>();
  // The user's own database is `a`; a deal opened with another database name belongs to a
  // different agency.
  const profile = { database: 'a', databases_config: [{ database: 'a', account_type: account }] };
  // This has to come before the first `inject`, after which TestBed no longer accepts providers.
  // Notices and permissions keep their real services, so the tests see what those hold.
  TestBed.configureTestingModule({
    providers: [
      provideTranslateService(),
      OpenedDeal,
      DealClosing,
      { provide: DealService, useValue: { getDeal, updateDeal } },
      { provide: PropertyReserveService, useValue: { getReserveList } },
      { provide: DealLostReasonService, useValue: { getDealLostReasons: () => of({ deals_lost_reasons: [] }) } },
      { provide: Navigation, useValue: navigation },
      { provide: PropertyChanges, useValue: { changes } },
      { provide: Dialogs, useValue: { ask, during: (work: unknown) => work } },
      { provide: CurrentUserService, useValue: { user: signal({ profile }) } },
    ],
  });
  TestBed.inject(PermissionStoreService).learnRules(rules);
  const opened = TestBed.inject(OpenedDeal);
  await opened.open('VND-1', given.database);
  // Gives work that opening may have started without awaiting it time to finish before the test
  // acts.
  await settle();
  return {
    opened,
    closing: TestBed.inject(DealClosing),
    sent,
    replies,
    getDeal,
    getReserveList,
    changes,
    navigation,
    ask,
  };
}

describe('the opened deal', () => {
  it('reverts a refused change, and keeps it out of the next one', async () => {
    const { opened, sent, replies } = await open({
      type: 'cards',
      deal: { participants: ['a', 'b', 'c'].map(person) },
    });
    // This reply stays open until the test ends it, so the second change is made while the first
    // is still on its way.
    const slow = new Subject();
    replies.push(slow);
    const saves = [opened.save(without('a')), opened.save(without('b'))];
    // Both changes show at once, before the server has answered either.
    expect(opened.deal().participants).toEqual([person('c')]);
    await settle();
    // Only the first save fails. The queue is empty by then, so the second is accepted.
    slow.error(new Error('refused'));
    expect(await Promise.all(saves)).toEqual([false, true]);
    // The rest of the deal goes along, as it is now.
    expect(sent[1]).toMatchObject({
      db_id: '7',
      interest: 'buy',
      participants: [person('a'), { ...person('b'), action: 'DELETE' }, person('c')],
    });
    // The refused removal of `a` is undone and the accepted one of `b` holds, which leaves `a` and
    // `c`.
    expect(opened.deal().participants).toEqual(['a', 'c'].map(person));
    expect(notices()).toEqual(['card_updated_error', 'card_updated']);
  });

  it('sends a new entry once', async () => {
    const { opened, sent } = await open();
    // The action `POST` marks an entry that the server doesn't have yet.
    const add = (id: string): Promise<boolean> =>
      opened.save(({ participants }) => ({ participants: [...participants, { ...person(id), action: 'POST' }] }));
    await Promise.all([add('a'), add('b')]);
    await settle();
    // The second request carries `a` without its mark, because the first has already stored it.
    // With the mark still there, `a` would be sent as new twice.
    expect(sent[1]!.participants!.map(({ action }) => action)).toEqual([undefined, 'POST']);
    expect(opened.deal().participants).toEqual(['a', 'b'].map(person));
  });

  // The columns are the case, what the server's deal has turned into, the change to save and the
  // reason in the notice. In the second case the deal is the same, but the change asks for a stage
  // that the pipeline lacks.
  it.each([
    ['the deal was closed meanwhile', { status: 'win' }, { status: 'lost' }, 'deal_ended_meanwhile'],
    ['its stage was deleted', {}, { stage: 4 }, 'deal_stage_gone'],
  ] as const)('sends nothing if %s', async (_, now, change, told) => {
    const { opened, sent, getDeal } = await open();
    const { deal: details, ...reply } = await firstValueFrom(getDeal());
    // Only later reads get this answer, while the opened deal still holds the old state. The save
    // can notice the difference only by reading again before it sends.
    getDeal.mockReturnValue(of({ ...reply, deal: { ...details, deal: { ...details.deal, ...now } } }));
    expect(await opened.save(change)).toBe(false);
    expect([sent, notices()]).toEqual([[], [`deal_not_saved ${told}`]]);
  });

  it('reads the reserves again after a change of status', async () => {
    const { opened, getReserveList } = await open({ reserves: [{ db_id: 1, status: 'active' }] });
    // The list changes on the server alone, so `canceled` can show up only through another read.
    getReserveList.mockReturnValue(of([fillPropertyReserve({ db_id: 1, status: 'canceled' })]));
    await opened.save({ status: 'lost' });
    await settle();
    expect(opened.reserves().map(({ status }) => status)).toEqual(['canceled']);
  });

  it('finds out that a reserve was deleted in its history, and keeps the rest when the connection goes', async () => {
    const { opened, getReserveList, changes } = await open({ reserves: [{ db_id: 1 }, { db_id: 2 }] });
    // The answers come one after the other. The first drops reserve 1; the second fails, and
    // reserve 2 has to stay without an error state or a notice.
    for (const answer of [of([fillPropertyReserve({ db_id: 2 })]), throwError(() => new Error('offline'))]) {
      getReserveList.mockReturnValue(answer);
      changes.next();
      await settle();
      expect([opened.reserves().map(({ db_id }) => db_id), opened.reservesState(), notices()]).toEqual([
        [2],
        'read',
        [],
      ]);
    }
  });

  // The server's rule for commissions is `read` in both cases, so the access level alone decides.
  it.each([
    ['read_write', true],
    ['admin', false],
  ])('tells the form at every section whether %s may only read commissions', async (level, blockCommission) => {
    const { opened, navigation } = await open({ level });
    await opened.edit({ add_participants: true });
    expect(navigation.openModal.mock.calls[0]![1]).toMatchObject({ blockCommission, add_participants: true });
  });

  it.each([
    ['a colleague', 'b', [], true],
    ['the same user', 'a', ['deal_get_error'], false],
  ])('can be unreadable after the form has given it to %s', async (_, db_id, told, isGivenAway) => {
    const user = { db_id: 'a', name: 'Ana', image_url: null };
    const { opened, navigation, getDeal } = await open({ deal: { user } });
    navigation.openModal.mockResolvedValue(fillDeal({ user: { ...user, db_id } }));
    // Set after the deal was opened, so the first read works and the one after the form is
    // refused. That is expected if the deal went from user `a` to `b`, but an error if `a` still
    // has it.
    getDeal.mockReturnValue(throwError(() => new Error('refused')) as never);
    await opened.edit();
    expect([notices(), opened.isGivenAway()]).toEqual([told, isGivenAway]);
  });

  it.each<[string, Setting]>([
    ['that the user may only read', { level: 'read' }],
    ['of a partner', { level: 'admin', deal: { network: { name: 'Rede' } } }],
    ['of another agency, whose key means another deal here', { level: 'admin', database: 'elsewhere' }],
  ])('saves nothing on a deal %s', async (_, setting) => {
    const { opened, closing, sent, navigation } = await open(setting);
    // Tries each way to change the deal. `favorite` has to stay false too, so the change may not
    // even show for a moment.
    await Promise.all([opened.save({ favorite: true }), opened.edit(), closing.win()]);
    expect([sent, navigation.openModal.mock.calls, opened.deal().favorite]).toEqual([[], [], false]);
  });
});

describe('a win', () => {
  const [PROPOSAL, LEASE] = ['attention_with_exclamation', 'create_lease_sugestion_title'];
  const rent = { interest: 'rent' } as const;
  const proposed = [{ proposal: true }];

  // The questions are listed in the order they are asked, the proposal before the lease. A
  // canceled reserve doesn't count as a proposal, and the default deal is a purchase, which gets
  // no lease question.
  it.each<[string, Setting, string[]]>([
    ['a purchase without a proposal', {}, [PROPOSAL]],
    ['a purchase with one', { reserves: proposed }, []],
    [
      'a rental with a canceled one',
      { deal: rent, reserves: [{ proposal: true, status: 'canceled' }] },
      [PROPOSAL, LEASE],
    ],
    [
      'a rental of somebody who may not write leases',
      { deal: rent, reserves: proposed, rules: { reserve: everything.reserve! } },
      [],
    ],
    ['a stay', { deal: { interest: 'vacation_rental' } }, [LEASE]],
    ['another kind of deal', { deal: rent, type: 'others' }, [LEASE]],
    ['a card', { deal: rent, type: 'cards' }, []],
    ['a deal of an agency without properties', { deal: rent, account: 'saas' }, []],
  ])('of %s is saved after its suggestions are declined', async (_, setting, questions) => {
    const { closing, ask, sent, navigation } = await open(setting);
    ask.mockResolvedValue(false);
    // Two presses at once must act as one: each question comes once and a single request goes out.
    await Promise.all([closing.win(), closing.win()]);
    expect(ask.mock.calls.map(([{ title }]) => title)).toEqual(questions);
    expect(sent).toMatchObject([{ status: 'win', stage: 3 }]);
    expect(navigation.push).not.toHaveBeenCalled();
  });

  // `undefined` is not a refusal. Only `false` declines a suggestion and lets the win go on,
  // whereas `true` for the proposal puts the win off until it is pressed again.
  it.each<[string, Setting, boolean | undefined]>([
    ['the proposal is made first', {}, true],
    ['the proposal gets no answer', {}, undefined],
    ['the lease gets no answer', { deal: rent, reserves: proposed }, undefined],
  ])('waits when %s', async (_, setting, answer) => {
    const { closing, ask, sent } = await open(setting);
    ask.mockResolvedValue(answer);
    await closing.win();
    expect(sent).toEqual([]);
  });

  it('finds at the next press the proposal that the last one has added', async () => {
    const { closing, ask, sent, navigation, getReserveList } = await open();
    ask.mockResolvedValue(true);
    // Stands for a form that stores a proposal: from then on the reserve list contains one, so the
    // second press has nothing to ask and saves.
    navigation.openModal.mockImplementation(() => {
      getReserveList.mockReturnValue(of([fillPropertyReserve({ db_id: 1, proposal: true })]));
      return Promise.resolve({ db_id: 1 });
    });
    await closing.win();
    expect(sent).toEqual([]);
    await closing.win();
    expect(sent).toMatchObject([{ status: 'win' }]);
    expect(ask).toHaveBeenCalledTimes(1);
  });

  it('suggests no proposal to users who may not create one', async () => {
    const { closing, ask, sent } = await open({ rules: { reserve: { own: 'read' } } });
    await closing.win();
    expect([ask.mock.calls.length, sent.length]).toEqual([0, 1]);
  });

  // The deal has no reserves, so accepting the lease gives nothing to open it with. The win itself
  // is still saved.
  it('stays on the page if there is no property for the lease', async () => {
    const { closing, ask, sent, navigation } = await open({ deal: { interest: 'vacation_rental' } });
    ask.mockResolvedValue(true);
    await closing.win();
    expect([sent.length, navigation.push.mock.calls.length]).toEqual([1, 0]);
  });

  it('opens the lease only after the win was saved', async () => {
    const { closing, ask, replies, navigation } = await open({ deal: { ...rent, value: 2950 }, reserves: proposed });
    ask.mockResolvedValue(true);
    // Meant for the first press alone. The second finds the queue empty, is accepted, and passes
    // the deal's value and the proposed reserve to the lease page.
    replies.push(throwError(() => new Error('refused')));
    await closing.win();
    expect(navigation.push).not.toHaveBeenCalled();
    await closing.win();
    expect(navigation.push.mock.calls).toMatchObject([
      ['leases-page', { dealValue: 2950, propertyReserve: proposed[0] }],
    ]);
  });
});
