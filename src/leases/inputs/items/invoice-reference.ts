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
  /** The period as the popover found it. */
  opened: { startAt: Day | null; endAt: Day | null };
  /** The start as it stands now. */
  startAt: Day | null;
  /** The period may also begin up to a month earlier. */
  free: boolean;
  today: Day;
}

/** Where a first invoice may be moved to: at most a year on, for at most a year, and due from today to a year after that. */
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

/** The end of a period whose start has moved: a part of a month keeps its end while it can, any other is a month long. */
export function endAfterMove(startAt: Day, endAt: Day | null, proportional: boolean): Day {
  return proportional && endAt && endAt >= startAt ? endAt : lastDayOf(startAt, 1);
}
