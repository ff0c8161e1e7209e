const MINUTE = 60_000;

/**
 * "30m" within an hour and "2h" within a day, both rounded up. Empty for older conversations, which show their date.
 */
export function checkConversationDate(updated: Date, now: Date): string {
  const minutes = Math.ceil(Math.abs(now.getTime() - updated.getTime()) / MINUTE);
  if (minutes <= 60) return `${minutes}m`;
  return minutes <= 24 * 60 ? `${Math.ceil(minutes / 60)}h` : '';
}
