import { addMonths, type Day, lastDayOf } from '#core/dates/day';

export interface ReferenceBounds {
  startAtMin: Day | null;
  startAtMax: Day | null;
  endAtMin: Day | null;
  endAtMax: Day | null;
  dueDateMin: Day;
  dueDateMax: Day;
}

export interface ReferenceTerms {
  /** The period when the popover opened. */
  opened: { startAt: Day | null; endAt: Day | null };
  /** The start that is now in the field. */
  startAt: Day | null;
  /** The period may start up to a month earlier. */
  free: boolean;
  today: Day;
}

/**
 * The allowed dates for an invoice: a start within a year after the original one, a period of up to a year, and a due
 * date from today on.
 */
export function referenceBounds({ opened, startAt, free, today }: ReferenceTerms): ReferenceBounds {
  const start = startAt ?? opened.startAt;
  const latest = [today, opened.startAt ?? ''].sort()[1]!;
  return {
    startAtMin: opened.startAt && (free ? addMonths(opened.startAt, -1) : opened.startAt),
    startAtMax: opened.startAt && addMonths(opened.startAt, 12),
    endAtMin: start,
    endAtMax: start && lastDayOf(start, 12),
    dueDateMin: today,
    dueDateMax: addMonths(latest, 36),
  };
}

/**
 * The end of a period after its start has changed. A partial month keeps its end if possible; otherwise the period is
 * one month.
 */
export function endAfterMove(startAt: Day, endAt: Day | null, proportional: boolean): Day {
  return proportional && endAt && endAt >= startAt ? endAt : lastDayOf(startAt, 1);
}
