import { monthNames } from '#core/dates/date-format';
import { type Day, partsOf } from '#core/dates/day';
import { ReportSegmentEnum } from '../../../report-segment';
import { countedFigures, type CountedFigure, type UserPerformanceReport } from '../../../user-performance';

/** The ranking service expects the year, and the month by its English name. */
export function rankingPeriod(period: ReportSegmentEnum, today: Day): [year: string, month: string] {
  const { year, month } = partsOf(today);
  if (period === ReportSegmentEnum.General) return ['', ''];
  return [String(year), period === ReportSegmentEnum.Month ? monthNames('en-US')[month - 1]! : ''];
}

/** Numbers the places without gaps. Of several users with the same total, only the first gets the number. */
export function setUserRankingPosition<T extends { total: number }>(list: readonly T[]): (T & { position?: number })[] {
  let [last, position] = [0, 1];
  return list.map((entry) => {
    if (entry.total === last) return entry;
    if (entry.total < last) position++;
    last = entry.total;
    return { ...entry, position };
  });
}

/** A user's figures of a period. Figures without a count are 0. */
export function performanceIn(
  report: UserPerformanceReport,
  period: ReportSegmentEnum,
  today: Day,
): Record<CountedFigure, number> {
  const { year, month } = partsOf(today);
  const count = (figure: CountedFigure): number | undefined => {
    const months = report[figure]?.[year] ?? {};
    if (period === ReportSegmentEnum.General) return report.general[figure];
    return period === ReportSegmentEnum.Month ? months[month] : Object.values(months).reduce((sum, n) => sum + n, 0);
  };
  return Object.fromEntries(countedFigures.map((name) => [name, count(name) ?? 0])) as Record<CountedFigure, number>;
}

export function getPercentage(value: number | undefined, total: number, locale: string): string {
  const share = value && value > 0 ? (100 * value) / total : 0;
  return `${share.toLocaleString(locale, { maximumFractionDigits: 1 })}%`;
}
