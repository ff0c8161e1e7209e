import { addDays, toDay } from '#core/dates/day';
import type { ChatMessage } from '../chat-message';

export interface ChatDayGroup {
  day: string;
  date: string;
  messages: ChatMessage[];
}

const TWO_DAYS = 172_800_000;

/**
 * Puts a delivered page among the loaded messages, the oldest first. A page tells all about the time that it
 * spans, so an own upload that it no longer holds was cancelled. What is unchanged stays the same object.
 */
export function mergePage(
  loaded: readonly ChatMessage[],
  page: readonly ChatMessage[],
  cursor?: string,
): ChatMessage[] {
  const from = page.at(-1)?.date ?? '';
  const kept = loaded.filter(
    ({ date, status }) => status !== 'in_progress' || date < from || (!!cursor && date >= cursor),
  );
  const byPath = new Map(kept.map((message) => [message.messagePath, message]));
  for (const message of [...page].reverse())
    if (JSON.stringify(byPath.get(message.messagePath)) !== JSON.stringify(message))
      byPath.set(message.messagePath, message);
  const order = (a = '', b = ''): number => (a < b ? -1 : Number(a > b));
  return [...byPath.values()].sort((a, b) => order(a.date, b.date) || order(a.messagePath, b.messagePath));
}

export function groupByDay(messages: readonly ChatMessage[]): ChatDayGroup[] {
  const groups: ChatDayGroup[] = [];
  for (const message of messages) {
    const [day, last] = [toDay(new Date(message.date)), groups.at(-1)];
    if (last?.day === day) last.messages.push(message);
    else groups.push({ day, date: message.date, messages: [message] });
  }
  return groups;
}

export function nearDay(date: Date, now: Date): 'today' | 'yesterday' | undefined {
  if (toDay(date) === toDay(now)) return 'today';
  return toDay(date) === addDays(toDay(now), -1) ? 'yesterday' : undefined;
}

export function userDateLastView(
  lastView: string | undefined,
  now: Date,
  say: (key: string) => string,
  format: (date: Date, pattern: string) => string,
): string {
  const date = new Date(lastView ?? NaN);
  if (Number.isNaN(date.getTime())) return say('offline');
  const [day, whole] = [nearDay(date, now), format(date, 'dd/MM/yy HH:mm')];
  const recent = day ? `${say(day)} ${say('at')} ${format(date, 'HH:mm')}` : `${say('on')} ${whole}`;
  return `${say('chat_last_seen')} ${(now.getTime() - date.getTime() > TWO_DAYS ? whole : recent).toLowerCase()}`;
}
