/*
 * Checks how a draft is started, changed and turned into what is sent, together with the time
 * functions it builds on. The helpers fix the current moment at 14:10 on one day in one zone and
 * use text keys as texts, so the expected times and titles can be written out. The cases that need
 * a draft get it from the same helper and then apply the function under test.
 */
import { type CalendarItem, fillCalendarItem } from '../calendar-item';
import type { ItemFormParams } from '../names';
import {
  changesOf,
  defaultChannels,
  type Draft,
  resendReason,
  startDraft,
  toSent,
  withContact,
  withGuest,
} from './item-draft';
import { type Times, wholeDays, withEnd, withHours, withStart } from './item-times';

const zone = 'America/Sao_Paulo';
/**
 * Gives back the key and ignores parameters, so an expected title shows which text was asked for.
 */
const text = (key: string): string => key;
/**
 * The written offset makes the moments independent of the zone of the machine that runs the tests.
 */
const at = (time: string, day = '10'): Date => new Date(`2026-03-${day}T${time}-03:00`);
const start = (params: ItemFormParams, inZone = zone): Draft =>
  startDraft(params, { user: { uid: 'ana', fullname: 'Ana' }, now: at('14:10'), zone: inZone, text });
/**
 * Dates are compared as moments, whatever way the strings are written.
 */
const times = ({ initial_date, final_date }: Times): Date[] => [new Date(initial_date), new Date(final_date)];

describe('times', () => {
  // In the Kathmandu case, 14:10 at -03:00 is 17:10 UTC and 22:55 local time at +05:45. Rounded
  // down to 22:30 there, it is 16:45 UTC, which is 13:45 at -03:00.
  it.each<[string, () => Times, Date[]]>([
    ['14:10 gives the full hour', () => start({}), [at('14:00'), at('15:00')]],
    ['14:40 gives the half hour', () => start({ initialDate: at('14:40') }), [at('14:30'), at('15:30')]],
    ['a quarter-hour zone has its own half hours', () => start({}, 'Asia/Kathmandu'), [at('13:45'), at('14:45')]],
    ['what has happened keeps its time', () => start({ callEnded: true }), [at('14:10'), at('14:10')]],
    [
      'the end moves with the start',
      () => withStart(start({}), at('18:00', '12'), zone),
      [at('18:00', '12'), at('19:00', '12')],
    ],
    [
      'an earlier end takes a past call along',
      () => withEnd(start({ callEnded: true }), at('09:00'), zone, true),
      [at('09:00'), at('09:00')],
    ],
    ['a whole day', () => wholeDays(start({ initialDate: at('23:20') }), zone), [at('00:00'), at('23:59')]],
    [
      'a whole day moves',
      () => withStart(wholeDays(start({}), zone), at('00:00', '20'), zone),
      [at('00:00', '20'), at('23:59', '20')],
    ],
    ['the hours come back', () => withHours(wholeDays(start({}), zone), start({}), zone), [at('14:00'), at('15:00')]],
  ])('%s', (_, make, expected) => expect(times(make())).toEqual(expected));
});

it('fills a new item from the opener, and sends an entry for each type of link', () => {
  // The property comes twice, as the number 3 in `id` and as the text "3" in `db_id`. Both give
  // the same key, so the first stays, with its code 30.
  const draft = start({
    itemType: 0,
    id: 5,
    name: 'Bia',
    type: 'lead',
    deal: { db_key: '9', title: 'Casa' },
    properties: [{ id: 3, code: '30' }],
    property: { db_id: '3' },
  });
  // The links go out in the order Deal, Contract, Lease, with an empty id where there is none. The
  // title is the key for an item whose contact has a name.
  expect(toSent(draft, text)).toMatchObject({
    type: 'whatsapp',
    title: 'calendar_title_whatsapp',
    timezone: -3,
    done: false,
    parent: { db_id: '5', type: 'lead', name: 'Bia' },
    properties: [{ db_id: '3', code: '30' }],
    links_timeline: [{ link_id: '9', title: 'Casa' }, { link_id: '' }, { link_id: '' }],
  });
});

it('keeps a done item done, and its title, when it is edited', () => {
  const calendarItem = fillCalendarItem({ ...start({}), db_id: 4, title: 'Chaves', done: true });
  expect(toSent(start({ calendarItem }), text)).toMatchObject({ done: true, title: 'Chaves' });
});

it('sends only the changed fields of an item, and a start only together with its end', () => {
  const calendarItem = fillCalendarItem({ ...start({}), db_id: 4, title: 'Chaves' });
  const before = start({ calendarItem });
  // The sent form adds `links_timeline`, which the base lacks, so the empty result for no changes
  // also shows that this addition alone doesn't count as one.
  const after = (changes: Partial<Draft>): object => changesOf(toSent({ ...before, ...changes }, text), before);
  expect(after({})).toEqual({});
  expect(after({ title: 'Portas' })).toEqual({ title: 'Portas' });
  const { final_date, all_day, timezone } = before;
  const initial_date = at('13:00').toISOString();
  // Only the start differs, yet all four time fields are expected.
  expect(after({ initial_date })).toEqual({ initial_date, final_date, all_day, timezone });
  expect(after({ links: [{ type: 'Deal', link_id: '9', title: 'Casa' }] })).toMatchObject({
    links_timeline: [{ link_id: '9' }, { link_id: '' }, { link_id: '' }],
  });
});

it('adds no guest twice, and not the contact', () => {
  const people = ['1', '2', '2', '3'].map((db_id) => ({ db_id, type: 'lead', name: db_id }));
  // Person 1 is the contact already and is turned away as a guest, and 2 is added once. 3 becomes
  // a guest and is removed again on becoming the contact, which leaves only 2.
  const draft = withContact(people.reduce(withGuest, start({ contact: people[0]! })), people[3]!);
  expect(draft.guests).toEqual([{ action: 'CREATE', contact_id: '2', name: '2', type: 'Lead' }]);
});

// The switch matters for calls: a new one presets email, a switched one nothing. Visits keep their
// channels and tasks have none either way.
it.each([
  ['visit', true, false, ['email', 'whatsapp']],
  ['call', false, false, ['email']],
  ['task', true, false, []],
  ['task', true, true, []],
  ['visit', true, true, ['email', 'whatsapp']],
  ['call', true, true, []],
] as const)('presets the channels of a %s (WhatsApp: %s, switched: %s)', (kind, allowed, isSwitched, channels) => {
  expect(defaultChannels(kind, allowed, isSwitched)).toEqual(channels);
});

// The first reason that applies wins: a new end together with a new description gives "date", and
// a new property with a new description gives "place". With no channel selected, nothing is asked.
it.each<[Partial<CalendarItem>, string | undefined]>([
  [{ title: 'x' }, undefined],
  [{ final_date: at('16:00').toISOString(), description: 'x' }, 'date'],
  [{ description: 'x' }, 'description'],
  [{ properties: [{ db_id: '7', code: '', address: '' }], description: 'x' }, 'place'],
  [{ description: 'x', notification_by: [] }, undefined],
  [{ notification_by: ['email', 'whatsapp'] }, 'notification'],
  [{ guests: [{ contact_id: '1', name: '', type: 'Lead' }] }, 'guests'],
])('after %j asks to tell people again for: %s', (changes, reason) => {
  // One channel has to be set, because an empty list ends the check before any field is compared.
  const before = { ...start({}), notification_by: ['email'] };
  expect(resendReason({ ...before, ...changes }, before)).toBe(reason);
});
