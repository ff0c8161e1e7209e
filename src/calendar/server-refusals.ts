/*
 * Extends the common refusal texts; a key repeated below the spread would replace the common one.
 */
import { commonRefusals } from '#core/requests/server-refusals';

export const calendarRefusals = {
  ...commonRefusals,
  calendarItemNotFound: 'Calendar item not found',
  visitIsCanceled: 'Visit was called off',
  visitIsDone: 'Visit was done',
} as const;
