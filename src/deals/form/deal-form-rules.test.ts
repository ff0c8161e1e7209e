/*
 * Checks the rules behind the deal form as plain functions, without rendering a component. The
 * first group covers commission arithmetic, the merging of two users' edits and where a
 * commission's parts come from. The second covers what blocks a save, what is sent, and how stays
 * and list entries change, and the last one covers search profiles. Expected amounts are written
 * as literals, so a change in rounding or in the order of the rules shows up as a failed row.
 */
import type { CustomField } from '#core/fields/custom-field';
import type { Clash } from '#core/utils/merged-lines';
import type { PropertyContactLink } from '#properties/property';
import {
  grossAtValue,
  grossByAmount,
  grossByPercent,
  shareByAmount,
  shareByPercent,
  withBase,
  withEntry,
  withValue,
} from '../commission-amounts';
import { type Deal, fillDeal, settledDeal } from '../deal';
import type { PipelineType } from '../deal-enums';
import { fillDealSearchProfile } from '../deal-search-profile';
import { fillPipelineGroup, type Pipeline } from '../pipelines/pipeline';
import { profileToEdit, unitAmong } from '../profile/profile-rules';
import { fillPropertyReserve, type ReserveStatus } from '../property-reserve';
import { commissionsOfLinks, getPropertyProposal, newCommission } from './commission/commission-split';
import { changesIn, dealFault, dealToSend, inGroup, stayWith, wholeDeal, withFields } from './deal-draft';
import { mergedDeal } from './deal-merging';
import { isPresent, withoutEntry } from './entries';

const contact = { db_id: '7', code: '7', type: 'person', name: 'Bia', profile_image_url: null };
/**
 * Clears the action, so a test can tell a part that the code has touched, which becomes 'PUT',
 * from one it left alone.
 */
const part = (percentage: number, value: number, more = {}) =>
  newCommission({ contact, percentage, value, action: undefined, ...more });
/**
 * Without a value the field is one that nobody has filled in yet.
 */
const field = (field_id: string, value?: unknown, typevalue = 'long'): CustomField => ({
  field_id,
  name: field_id,
  value,
  configuration: { type: 'Input', typevalue },
});

describe('the commission', () => {
  // The three numbers agree, as 3% of 300,000 is 9000, so a row shows just the effect of its own
  // change.
  const deal = { value: 300_000, commission: 9000, commission_percent: 3 };

  // Percentages stop at 100, so 150 gives the full 300,000. A percentage of 0 keeps the 9000 as a
  // fixed amount, and an amount of 0 keeps the 3%. If the deal has no value, the percentage is 0
  // instead of a division by zero. A new value moves the amount, 3% of 100,000 being 3000, unless
  // there is no percentage: then the 9000 stays and becomes 10% of 90,000.
  it.each([
    ['a percentage', grossByPercent(deal, 6), 18_000, 6],
    ['too high a percentage', grossByPercent(deal, 150), 300_000, 100],
    ['no percentage', grossByPercent(deal, 0), 9000, 0],
    ['an amount', grossByAmount(deal, 15_000), 15_000, 5],
    ['no amount', grossByAmount(deal, 0), 0, 3],
    ['an amount of no value', grossByAmount({ ...deal, value: 0 }, 500), 500, 0],
    ['another value', grossAtValue(deal, 100_000), 3000, 3],
    ['another value without a percentage', grossAtValue({ ...deal, commission_percent: 0 }, 90_000), 9000, 10],
  ])('follows %s', (_, gross, commission, commission_percent) => {
    expect(gross).toEqual({ commission, commission_percent });
  });

  // Percentages have four decimals and amounts two: 33.3333% of 3000 is 999.999, which becomes
  // 1000, and 1000 of 3000 becomes 33.3333%. An amount above the whole is cut to it, so 4000 of
  // 3000 gives 100% and 3000. With nothing to share, any 50 typed ends as 0.
  it.each([
    [shareByPercent(10_000, 30), 30, 3000],
    [shareByPercent(10_000, 150), 100, 10_000],
    [shareByPercent(3000, 33.3333), 33.3333, 1000],
    [shareByAmount(3000, 1000), 33.3333, 1000],
    [shareByAmount(3000, 4000), 100, 3000],
    [shareByAmount(0, 50), 100, 0],
  ])('gives the share %o', (share, percentage, value) => expect(share).toEqual({ percentage, value }));

  it('lets parts keep their amount if they become percentages of the price', () => {
    const commissions = [part(30, 3000), part(20, 2000, { has_transaction: true }), part(10, 1000)];
    // The entry at index 2 is marked, not taken out, and its 1000 no longer counts: 10,000 less
    // 3000 and 2000 leaves 5000.
    const split = withEntry(fillDeal({ value: 500_000, commission: 10_000, commissions }), 2, { action: 'DELETE' });
    expect(split.net_commission).toBe(5000);
    // Here the parts are shares of the commission, so a new price alone must hand back the very
    // same array.
    expect(withBase(split, { value: 600_000 }).commissions).toBe(split.commissions);
    // The base is now the price of 500,000. The 3000 stays and becomes 0.6%, and 500,000 less 3000
    // and 2000 leaves 495,000. The part with a transaction gets no action, so it isn't sent as
    // changed.
    const ofPrice = withBase(split, { commission_mode_calc: 'incorporators' });
    expect(ofPrice).toMatchObject({
      commissions: [
        { percentage: 0.6, value: 3000, action: 'PUT' },
        { value: 2000, action: undefined },
        { action: 'DELETE' },
      ],
      net_commission: 495_000,
    });
    // On the way back the 3000 is measured against the commission of 10,000 again, which restores
    // the 30%.
    expect(withBase(ofPrice, { commission_mode_calc: 'agency_commission' }).commissions[0]).toMatchObject({
      percentage: 30,
      value: 3000,
    });
    // The commission isn't known yet, and the user means a percentage of the price.
    const early = fillDeal({ value: 500_000, commission: 0, commissions: [part(2, 0)] });
    // With a commission of 0 there is no amount worth keeping, so the 2% is kept instead and gives
    // 10,000 of 500,000.
    expect(withBase(early, { commission_mode_calc: 'incorporators' }).commissions[0]!.value).toBe(10_000);
  });

  // Half of 100.01 is 50.005. Rounding both halves up would give 100.02, so the last part takes
  // the remaining 50. In the second row it takes 33.35 for the same reason. Parts that total less
  // than 100% leave the rest as the net commission, and parts above 100% make it negative, which
  // dealFault then refuses.
  it.each([
    ['the halves of an odd amount', 100.01, [50, 50], [50.01, 50], 0],
    ['parts of a whole', 100.01, [33.33, 33.33, 33.34], [33.33, 33.33, 33.35], 0],
    ['parts that leave something', 100.01, [33.33, 33.33], [33.33, 33.33], 33.35],
    ['more than there is', 100.01, [50, 50.01], [50.01, 50.02], -0.02],
  ])('counts %s to the cent', (_, commission, percentages, values, net_commission) => {
    // The parts start with an amount of 0, so the expected amounts can come only from withBase.
    const deal = fillDeal({ value: 500_000, commissions: percentages.map((percentage) => part(percentage, 0)) });
    const split = withBase(deal, { commission });
    expect([split.commissions.map(({ value }) => value), split.net_commission]).toEqual([values, net_commission]);
  });

  // The common starting point of the merges: a value of 1000, 6% or 60 as commission, and one
  // stored part of 50%, which is 30.
  const opened = withBase(fillDeal({ value: 1000, commission_percent: 6, commissions: [part(50, 0, { db_id: 1 })] }), {
    commission: 60,
  });
  // Appends a new part and then gives it 20%, which is 12 of the 60 at this point.
  const add = (deal: Deal): Deal => {
    const longer = { ...deal, commissions: [...deal.commissions, part(0, 0, { description: 'Nova', action: 'POST' })] };
    return withEntry(longer, 1, shareByPercent(deal.commission, 20));
  };
  const sell =
    (value: number) =>
    (deal: Deal): Deal =>
      withValue(deal, value);
  const remove = (deal: Deal): Deal => withEntry(deal, 0, { action: 'DELETE' });
  const raise = (deal: Deal): Deal => withBase(deal, grossByPercent(deal, 8));

  // Each row has the user's edit, the change saved meanwhile, the expected value, commission,
  // amounts of the parts and net commission, and then the clashes. In the first row the user adds
  // 20% while the value doubles, so the parts are worked out again from 120: 60 and 24, leaving
  // 36. In the last two rows both sides changed the same number. The user's own edit wins there,
  // and the member is reported.
  it.each([
    ['a part for a new value', add, sell(2000), [2000, 120, [60, 24], 36], []],
    ['a new value over a part', sell(2000), add, [2000, 120, [60, 24], 36], []],
    ['a new value over a removed part', sell(2000), remove, [2000, 120, [], 120], []],
    ['a removed part for a new value', remove, sell(2000), [2000, 120, [], 120], []],
    ['another percentage of a new value', raise, sell(2000), [2000, 160, [80], 80], ['commission']],
    ['two new values', sell(500), sell(2000), [500, 30, [15], 15], ['value']],
  ])('merges %s', (_, edit, meanwhile, expected, names) => {
    // mergedDeal adds the clashes to this array instead of returning them.
    const clashes: Clash[] = [];
    const now = settledDeal(meanwhile(opened));
    const merged = mergedDeal(changesIn(edit(opened), opened), opened, now, clashes);
    const parts = merged.commissions!.filter(isPresent).map(({ value }) => value);
    expect([merged.value, merged.commission, parts, merged.net_commission]).toEqual(expected);
    expect(clashes).toEqual(names.map((member) => ({ member })));
  });

  // 499,999.99 of a million is 49.999999%, which rounds to 50%. Working the amount out again from
  // that percentage would give 500,000 and lose the cent, so the typed amount has to survive.
  it('keeps typed amounts', () => {
    const commissions = [part(50, 500_000), part(0, 0)];
    const split = withEntry(fillDeal({ commission: 1e6, commissions }), 1, shareByAmount(1e6, 499_999.99));
    expect([split.commissions[1]!.value, split.net_commission]).toEqual([499_999.99, 0.01]);
  });

  it('comes from the first active proposal, else the one that ends last', () => {
    const proposal = (status: ReserveStatus, end: string) => fillPropertyReserve({ proposal: true, status, end });
    const past = [
      proposal('expired', '2026-03-10'),
      proposal('pending', '2026-05-20'),
      proposal('canceled', '2027-01-01'),
    ];
    const active = [proposal('active', '2026-01-01'), proposal('active', '2026-12-01')];
    // The canceled proposal ends later than the pending one but doesn't count, and neither does a
    // reserve that isn't a proposal, although it ends last of all.
    expect(getPropertyProposal([...past, fillPropertyReserve({ end: '2028-01-01' })])).toBe(past[1]);
    // Among active proposals the order of the list decides, even if a later one ends after the
    // first.
    expect(getPropertyProposal([...past, ...active])).toBe(active[0]);
  });

  it("is split among the property's users who earn from it", () => {
    // The index serves as the contact's key, so the photographer is 0. The result holds just 1 and
    // 2, as strings, which shows that this link earns no part.
    const links = (['photographer', 'realtor', 'indicator'] as const).map((link_type, id): PropertyContactLink => ({
      contact_id: id,
      contact_type: 'person',
      name: link_type,
      link_type,
    }));
    expect(commissionsOfLinks(links, (key) => key.toUpperCase())).toMatchObject([
      { contact: { db_id: '1' }, function: 'REALTOR', action: 'POST' },
      { contact: { db_id: '2' }, function: 'INDICATOR', action: 'POST' },
    ]);
  });
});

describe('a deal in the form', () => {
  // Enough to pass in a default group. The rows take away or add what they are about.
  const sound: Partial<Deal> = { pipeline_group_id: 1, contact_id: '7', value: 100 };

  // An empty string is a fault too: a new deal lacks its contact, which the form marks at the
  // field instead of naming it in a message. Only undefined means that the deal can be saved. The
  // rows also fix the order: the contact comes before the value, and a part without a contact
  // comes before a part without a value, even if it stands later in the list.
  it.each<[Partial<Deal>, PipelineType, string | undefined]>([
    [{ pipeline_group_id: null }, 'default', 'deal_creating_pipeline_error'],
    [{ contact_id: null, value: 0 }, 'default', ''],
    [{ contact_id: null, db_id: '3' }, 'default', undefined],
    [{ value: 0 }, 'others', 'deal_creating_value_error'],
    [{ value: 0, contact_id: null }, 'cards', undefined],
    [{ net_commission: -0.01 }, 'default', 'message_deal_net_commission'],
    [{ contact_id: null, generate_financial_income: true }, 'others', 'message_deal_contact'],
    [{ commissions: [part(0, 0), newCommission()] }, 'default', 'deal_creating_commission_contact_error'],
    [{ commissions: [part(0, 0)] }, 'default', 'deal_creating_commission_value_error'],
    [{ commissions: [newCommission({ action: 'DELETE' })] }, 'default', undefined],
  ])('%j in a group of type %s: %s', (changes, type, fault) => {
    expect(dealFault(fillDeal({ ...sound, ...changes }), type, true)).toBe(fault);
  });

  it('keeps its stage in a group that has it, and else takes the first one', () => {
    const group = fillPipelineGroup({ db_id: 2, pipelines: [{ db_id: 8 }, { db_id: 9 }] as Pipeline[] });
    // The stage '9' is in the group and stays, while 3 isn't and gives way to the first one. The
    // group's keys are numbers here, but the deal gets a string.
    expect(['9', 3].map((stage) => inGroup(fillDeal({ stage }), group).stage)).toEqual(['9', '8']);
  });

  it('keeps typed fields when the group changes, and sends no hidden ones', () => {
    const typed = fillDeal({
      ...{ interest: 'rent', commission: 5, commissions: [newCommission()], profile: [fillDealSearchProfile()] },
      fields: { other_information: [[field('both', 3e9)], [field('old', 1)]] },
    });
    // The new group has 'both' as well, so its typed 3e9 is carried over, although the field now
    // takes an int. 'old' goes, and 'new' starts empty.
    const moved = withFields(typed, { other_information: [[field('both', undefined, 'int')], [field('new')]] });
    // Sent as a card and without splits, so the typed commission, parts and profiles don't go out.
    // The 3e9 is cut to the largest signed 32-bit integer, and an empty field goes as null.
    expect(dealToSend(moved, fillDeal(), 'cards', false)).toMatchObject({
      ...{ interest: 'buy', commission: 0, commissions: [], profile: [] },
      fields: { other_information: [[{ value: 2_147_483_647 }], [{ field_id: 'new', value: null }]] },
    });
  });

  it('goes whole, with the edits over the latest one', () => {
    const rows = (one: unknown, other: unknown) => ({
      other_information: [[field('one', one)], [field('other', other)]],
    });
    const opened = fillDeal({ title: 'Casa', value: 1000, commission: 60, commission_percent: 6, fields: rows(1, 2) });
    const edited = { ...opened, description: 'Com quintal', fields: rows(1, 3) };
    // Only what differs is listed, down to the single custom field: 'one' is the same on both
    // sides and is left out.
    expect(changesIn(edited, opened)).toEqual({
      description: 'Com quintal',
      fields: { other_information: [[field('other', 3)]] },
    });
    // Another user has changed the title and 'one' meanwhile. Both changes must survive beside the
    // edited description and 'other'.
    const now = { ...opened, title: 'Sobrado', fields: rows(4, 2) };
    expect(wholeDeal(now, changesIn(edited, opened), edited)).toEqual({
      ...{ ...now, description: 'Com quintal' },
      fields: rows(4, 3),
    });
    // The value and the percentage come along unchanged, because a commission can be merged only
    // together with the numbers it depends on.
    expect(changesIn({ ...opened, commission: 50 }, opened)).toMatchObject({ value: 1000, commission_percent: 6 });
  });

  // The stay runs from 10 to 15 March. A start on the 20th pulls the end along, an end on the 5th
  // pulls the start back, and a start on the 1st needs no correction. Clearing one side clears
  // both.
  it.each([
    ['vacation_start', '2026-03-20', ['2026-03-20', '2026-03-20']],
    ['vacation_start', '2026-03-01', ['2026-03-01', '2026-03-15']],
    ['vacation_end', '2026-03-05', ['2026-03-05', '2026-03-05']],
    ['vacation_end', null, [undefined, undefined]],
  ] as const)('has a stay in order after %s %s', (side, day, days) => {
    const stay = { vacation_start: '2026-03-10T15:00:00Z', vacation_end: '2026-03-15T15:00:00Z' };
    const { vacation_start, vacation_end } = stayWith(stay, side, day, 'America/Sao_Paulo');
    expect([vacation_start?.slice(0, 10), vacation_end?.slice(0, 10)]).toEqual(days);
  });

  it('removes new entries and marks stored ones', () => {
    const entries = [fillDealSearchProfile(), fillDealSearchProfile(), fillDealSearchProfile({ db_id: 1 })];
    // The first two entries look alike, so removing the first shows that entries are matched by
    // identity: just one of them goes. The stored one stays in the list as 'DELETE', since saving
    // has to report it.
    const actions = (index: number) => withoutEntry(entries, entries[index]!).map(({ action }) => action);
    expect(actions(0)).toEqual(['POST', undefined]);
    expect(actions(2)).toEqual(['POST', 'POST', 'DELETE']);
  });
});

describe('a search profile in its form', () => {
  it('is marked as new or changed', () => {
    expect(profileToEdit()).toMatchObject({ finality: 'residential', stage: 'none', action: 'POST' });
    expect(profileToEdit(fillDealSearchProfile({ db_id: 1 })).action).toBe('PUT');
  });

  it("keeps the agency's own units, else takes the last default", () => {
    // 'ha' is kept both when the list has it and when the list is empty. Without a unit to keep,
    // the last of the list is taken, here 'Sqft'.
    expect([unitAmong(['ha', 'M²'], 'ha'), unitAmong(['M²', 'Sqft'], ''), unitAmong([], 'ha')]).toEqual([
      'ha',
      'Sqft',
      'ha',
    ]);
  });
});
