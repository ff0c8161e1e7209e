export const twoDigits = (figure: number): string => String(figure).padStart(2, '0');

/** Reads a typed time: "9:30", "930", "9h30" and "9:30 am" are all "09:30". Null for other texts. */
export function readTypedTime(text: string): string | null {
  const [, hourText, minuteText = '0', half = ''] =
    /^(\d{1,2})\s*[:.h]?\s*(\d{2})?(?::\d{2})?\s*(?:([ap])\.?m?\.?)?$/i.exec(text.trim()) ?? [];
  const [hour, minute] = [Number(hourText), Number(minuteText)];
  if (!(hour < 24 && minute < 60)) return null;
  const isAfternoon = half ? half.toLowerCase() === 'p' : hour >= 12;
  return `${twoDigits((hour % 12) + (isAfternoon ? 12 : 0))}:${twoDigits(minute)}`;
}

/** "21:30", or "09:30 PM" on a 12-hour clock. */
export function writeTime(time: string, hasHalves: boolean): string {
  const [hour, minute] = [Number(time.slice(0, 2)), time.slice(3, 5)];
  return hasHalves
    ? `${twoDigits(hour % 12 || 12)}:${minute} ${hour < 12 ? 'AM' : 'PM'}`
    : `${twoDigits(hour)}:${minute}`;
}
