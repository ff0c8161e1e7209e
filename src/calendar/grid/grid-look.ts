import type { CalendarOptions, EventInput } from 'fullcalendar';
import { addDays } from '#core/dates/day';
import type { CalendarEntry } from '../calendar-entry';

const names = (...all: (string | false)[]): string => all.filter(Boolean).join(' ');

/** Class names for our style sheet: the library's grid has no styles of its own. */
export const GRID_LOOK: CalendarOptions = {
  dayHeaderRowClass: 'grid-line',
  fillerClass: 'grid-line',
  dayHeaderAlign: 'center',
  dayHeaderClass: 'grid-line',
  dayHeaderDividerClass: 'grid-divider',
  dayCellClass: ({ isOther, isToday }) => names('grid-line', isOther && 'grid-outside', isToday && 'grid-today'),
  dayCellTopClass: 'grid-day-top',
  dayCellTopInnerClass: ({ isToday }) => names('grid-day-number', isToday && 'grid-now'),
  dayCellBottomClass: 'grid-day-bottom',
  dayLaneClass: 'grid-line',
  dayLaneInnerClass: 'grid-lane',
  slotLaneClass: ({ isMinor }) => names('grid-line', isMinor && 'grid-half-hour'),
  slotHeaderClass: 'grid-line grid-side',
  slotHeaderInnerClass: 'grid-hour',
  slotHeaderDividerClass: 'grid-side-divider',
  allDayHeaderClass: 'grid-side',
  allDayHeaderInnerClass: 'grid-hour',
  allDayDividerClass: 'grid-divider',
  nowIndicatorLineClass: 'grid-now-line',
  nowIndicatorDotClass: 'grid-now-dot',
  highlightClass: 'grid-chosen',
  rowEventClass: ({ isStart, isEnd }) => names('entry entry-row', isStart && 'entry-start', isEnd && 'entry-end'),
  columnEventClass: ({ isShort }) => names('entry entry-column entry-start entry-end', isShort && 'entry-short'),
  eventInnerClass: 'entry-text',
  rowEventTitleSticky: false,
  columnEventTitleSticky: false,
  rowMoreLinkClass: 'grid-more',
  columnMoreLinkClass: 'grid-more grid-more-column',
};

/** Passes the user's local times as if they were UTC. The grid runs in UTC, so it shifts nothing. */
export function toGridEvent(entry: CalendarEntry): EventInput {
  const { first, last, from, to, kind, settled } = entry;
  // Entries of a day or longer go to the all-day row. Otherwise they would fill whole columns of the week.
  const allDay = entry.allDay || `${last}${to}` >= `${addDays(first, 1)}${from}`;
  const end = allDay || to === '24:00' ? addDays(last, 1) : `${last}T${to}`;
  return {
    title: entry.title,
    start: allDay ? first : `${first}T${from}`,
    ...(`${first}T${from}` !== end && { end }),
    allDay,
    interactive: !!entry.key,
    className: names(`entry-${kind}`, settled && 'entry-settled'),
    extendedProps: { entry },
  };
}
