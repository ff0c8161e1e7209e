import { textChoice } from '#core/choices/local-choices';

/** Copies of two counters, for screens that read them without waiting. */
export const notificationsCount = textChoice('notifications_count', 'agency');
export const emailsCount = textChoice('emails_count', 'agency');
