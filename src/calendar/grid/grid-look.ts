import type { CalendarOptions, EventInput } from 'fullcalendar';
import { addDays } from '#core/dates/day';
import type { CalendarEntry } from '../calendar-entry';

const names = (...all: (string | false)[]): string => all.filter(Boolean).join(' ');

/** The grid comes without a look. These are the names by which our style sheet knows its parts. */
export const GRID_LOOK: CalendarOptions = {
  dayHeaderRowClass: 'grid-line',
  dayRowClass: 'grid-line',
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

/** The grid keeps UTC and is given what the user's clock shows, so that no time zone moves anything. */
export function toGridEvent(entry: CalendarEntry): EventInput {
  const { first, last, from, to, kind, settled } = entry;
  // What lasts a day or longer would fill the columns of a week.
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
