import { addDays, type Day } from '#core/dates/day';
import { differ } from '#core/utils/differ';
import type { ChatMessage } from '../chat-message';
import type { ChatPage } from '../chat-room';

export interface ChatDayGroup {
  date: Day;
  messages: ChatMessage[];
}

const TWO_DAYS = 172_800_000;

const order = (a = '', b = ''): number => (a < b ? -1 : Number(a > b));

/**
 * Adds a page to the loaded messages and sorts them, the oldest first. `before` is the date for which the page was
 * requested. A loaded message in the page's time span that is missing in the page was a cancelled upload and is
 * removed. Unchanged messages stay the same objects, so that they aren't rendered again.
 */
export function mergePage(
  loaded: readonly ChatMessage[],
  { message_list, cursor = '' }: ChatPage,
  before?: string,
): ChatMessage[] {
  const outside = loaded.filter(({ date }) => date < cursor || (!!before && date >= before));
  const known = new Map(loaded.map((message) => [message.messagePath, message]));
  const inside = message_list.map((message) => {
    const was = known.get(message.messagePath);
    return was && !differ(was, message) ? was : message;
  });
  return [...outside, ...inside].sort((a, b) => order(a.date, b.date) || order(a.messagePath, b.messagePath));
}

/** Whether messages are missing between the loaded ones and the newest page, as after a long time offline. */
export function leavesGap(loaded: readonly ChatMessage[], { cursor }: ChatPage): boolean {
  return !!cursor && !!loaded.length && loaded.at(-1)!.date < cursor;
}

export function groupByDay(messages: readonly ChatMessage[], dayOf: (date: string) => Day): ChatDayGroup[] {
  const groups: ChatDayGroup[] = [];
  for (const message of messages) {
    const [date, last] = [dayOf(message.date), groups.at(-1)];
    // Unsent messages have the device's date, which may be earlier than the server's.
    if (last && last.date >= date) last.messages.push(message);
    else groups.push({ date, messages: [message] });
  }
  return groups;
}

export function nearDay(day: Day, today: Day): 'today' | 'yesterday' | undefined {
  if (day === today) return 'today';
  return day === addDays(today, -1) ? 'yesterday' : undefined;
}

export interface Wording {
  say: (key: string) => string;
  format: (date: Date, pattern: string) => string;
  hourFormat: string;
}

export function userDateLastView(
  lastView: string | undefined,
  now: Date,
  { say, format, hourFormat }: Wording,
): string {
  const date = new Date(lastView ?? NaN);
  if (Number.isNaN(date.getTime())) return say('offline');
  const day = nearDay(format(date, 'yyyy-MM-dd'), format(now, 'yyyy-MM-dd'));
  const whole = format(date, `dd/MM/yy ${hourFormat}`);
  const recent = day ? `${say(day)} ${say('at')} ${format(date, hourFormat)}` : `${say('on')} ${whole}`;
  return `${say('chat_last_seen')} ${(now.getTime() - date.getTime() > TWO_DAYS ? whole : recent).toLowerCase()}`;
}
