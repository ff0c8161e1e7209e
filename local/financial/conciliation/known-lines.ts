import { type Day, daysBetween } from '#core/dates/day';
import { foldAccents } from '#core/texts/fold-accents';
import type { OfxLine } from './ofx.ts';
import type { StatementFile, StatementLine } from './statement-records.ts';

type Same = (known: StatementLine, line: OfxLine) => boolean;

/** The most days by which a bank moves a line to the next workday: a weekend and a holiday. */
const MOVED = 5;

/**
 * The lines of a file that aren't stored yet, and the stored lines that it lacks. Each stored line stands for only one
 * line of the file. Banks give lines new numbers, add words to them, and move them from Saturday to Monday, so look for
 * exact matches first. Some number the lines of each file anew, so equal words say more than equal numbers.
 */
export function compareLines(
  stored: readonly StatementLine[],
  read: readonly OfxLine[],
  files: readonly StatementFile[],
): { unknown: OfxLine[]; missing: StatementLine[] } {
  const [start = ''] = daysOf(read);
  const starts = new Map(files.map(({ id, from }) => [id, from]));
  const sameDay: Same = (known, line) => known.day === line.day;
  const sameNumber: Same = (known, line) => numberOf(line) !== '' && numberOf(known) === numberOf(line);
  const sameWords: Same = (known, line) => wordsOf(known) === wordsOf(line);
  const moreWords: Same = (known, line) =>
    wordsOf(known).includes(wordsOf(line)) || wordsOf(line).includes(wordsOf(known));
  // Numbers may begin anew every day. So the file with the later day must include the earlier day, too, without the line.
  const hasMoved: Same = (known, line) => {
    const from = known.day < line.day ? start : (starts.get(known.file ?? 0) ?? known.day);
    return from <= known.day && from <= line.day && Math.abs(daysBetween(known.day, line.day)) <= MOVED;
  };
  const ways = [
    [sameDay, sameNumber, sameWords],
    [sameDay, sameWords],
    [sameDay, sameNumber, moreWords],
    [sameDay, moreWords],
    [sameDay, sameNumber],
    [sameNumber, hasMoved],
  ];
  const left = Map.groupBy(stored, ({ value }) => value);
  let unknown = [...read];
  for (const way of ways) {
    unknown = unknown.filter((line) => {
      const equal = left.get(line.value) ?? [];
      const found = equal.findIndex((known) => way.every((isSame) => isSame(known, line)));
      if (found >= 0) equal.splice(found, 1);
      return found < 0;
    });
  }
  return { unknown, missing: [...left.values()].flat() };
}

/** The days of a file's lines, earliest first. */
export const daysOf = (lines: readonly OfxLine[]): Day[] => lines.map(({ day }) => day).sort();

/** The bank's number within the stored key, before the day. */
const numberOf = ({ key }: Pick<OfxLine, 'key'>): string => /^(.*?)\|\d{4}-\d\d-\d\d\|/.exec(key)?.[1] ?? key;

const wordsOf = ({ description }: Pick<OfxLine, 'description'>): string => foldAccents(description);
