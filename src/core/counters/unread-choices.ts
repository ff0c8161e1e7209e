import { textChoice } from '#core/choices/local-choices';

/** Copies of two counts for screens that read them from local storage. */
export const notificationsCount = textChoice('notifications_count', 'agency');
export const emailsCount = textChoice('emails_count', 'agency');
