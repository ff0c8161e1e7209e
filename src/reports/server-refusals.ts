/*
 * Adds the refusal texts for reports to the shared ones.
 */
import { commonRefusals } from '#core/requests/server-refusals';

export const reportRefusals = {
  ...commonRefusals,
  recipientInvalid: 'Invalid email',
  reportNotFound: 'Report not found',
} as const;
