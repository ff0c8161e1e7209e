/**
 * Refusal texts under short keys, kept as exact literal types.
 */
export const integrationRefusals = {
  apiKeyInvalid: 'Invalid api key',
  advertExists: 'Advert already exists',
  advertPlanIsFull: 'Advert plan is full',
  contactHasNoEmail: 'Contact has no email',
} as const;
