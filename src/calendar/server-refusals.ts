export const calendarRefusals = {
  calendarItemNotFound: 'Calendar item not found',
  visitIsCanceled: 'Visit was called off',
  visitIsDone: 'Visit was done',
} as const;
