const GREETINGS = ['good_night', 'good_morning', 'good_afternoon', 'good_evening'] as const;

/** The translation key of the greeting for the time of day. */
export function greetingAt(now: number): string {
  return GREETINGS[Math.floor(new Date(now).getHours() / 6)]!;
}
