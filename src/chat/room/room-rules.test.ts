/*
 * Checks the functions of room-rules with messages reduced to one character, which serves as both
 * date and path. Lists run oldest first but pages newest first, so the merged strings also prove
 * the sorting. The last-seen cases fix the clock, language and time zone, so the machine's own
 * settings don't matter.
 */
import { formatDate } from '#core/dates/date-format';
import { type ChatMessage, newChatMessage } from '../chat-message';
import type { ChatPage } from '../chat-room';
import { groupByDay, leavesGap, mergePage, userDateLastView } from './room-rules';

/** Named by its date. */
const said = (date: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  ...newChatMessage(),
  userFrom: 'ana',
  date,
  messagePath: date,
  ...more,
});
const list = (dates: string): ChatMessage[] => [...dates].map((date) => said(date));
const page = (dates: string, cursor?: string): ChatPage => ({
  message_list: list(dates).reverse(),
  message_count: dates.length,
  cursor,
});

// In the last row, c and d stay because they aren't before 'c'. The page covers everything older
// but brings only a, so b is removed.
it.each([
  ['a new message keeps the older pages', 'abcd', page('de', 'd'), undefined, 'abcde'],
  ['an older page is added above', 'cd', page('ab', 'a'), 'c', 'abcd'],
  ['a repeated page is added once', 'abcd', page('ab', 'a'), 'c', 'abcd'],
  ['a cancelled upload disappears, also from the newest page', 'abc', page('bc'), undefined, 'bc'],
  ['a cancelled upload disappears from an older page', 'abcd', page('a'), 'c', 'acd'],
])('%s', (_, loaded, delivered, before, merged) => {
  expect(
    mergePage(list(loaded), delivered, before)
      .map(({ date }) => date)
      .join(''),
  ).toBe(merged);
});

it('replaces only the messages that have changed, so that the others are not drawn again', () => {
  const loaded = list('ab');
  const [a, b] = mergePage(loaded, { message_list: [said('b', { seen: true }), said('a')], message_count: 2 });
  // `toBe` compares identity: the page brings an equal copy of a, yet the loaded object must
  // survive.
  expect(a).toBe(loaded[0]);
  expect(b!.seen).toBe(true);
});

it('notices when more than a page was missed', () => {
  // The newest loaded date is b. A page from d leaves a gap, one from b overlaps, and one without
  // a cursor can't leave any.
  expect([page('de', 'd'), page('bc', 'b'), page('de')].map((one) => leavesGap(list('ab'), one))).toEqual([
    true,
    false,
    false,
  ]);
});

it('keeps an unsent message in the last day, although the device is behind', () => {
  // The days run 1, 3, 3, 2. The last is earlier than the open group, so it joins day 3.
  const groups = groupByDay(list('1332'), (date) => `2026-03-0${date}`);
  expect(groups.map(({ date, messages }) => [date, messages.length])).toEqual([
    ['2026-03-01', 1],
    ['2026-03-03', 3],
  ]);
});

// The third row is exactly two days old and keeps "on"; one millisecond more drops it. 23:50 in
// São Paulo is already 1 March in UTC, so "yesterday" depends on the given zone.
it.each([
  ['2026-03-01T08:05:00-03:00', 'HH:mm', 'Seen today at 08:05'],
  ['2026-02-28T23:50:00-03:00', 'hh:mm a', 'Seen yesterday at 11:50 pm'],
  ['2026-02-27T12:00:00.000-03:00', 'HH:mm', 'Seen on 27/02/26 12:00'],
  ['2026-02-27T11:59:59.999-03:00', 'HH:mm', 'Seen 27/02/26 11:59'],
  ['never', 'HH:mm', 'offline'],
  [undefined, 'HH:mm', 'offline'],
])('last seen %s', (lastView, hourFormat, text) => {
  const say = (key: string): string => ({ chat_last_seen: 'Seen', today: 'Today' })[key] ?? key;
  const format = (date: Date, pattern: string): string =>
    formatDate(date, pattern, { language: 'en-US', timeZone: 'America/Sao_Paulo' });
  expect(userDateLastView(lastView, new Date('2026-03-01T12:00:00-03:00'), { say, format, hourFormat })).toBe(text);
});
