export const integrationRefusals = {
  apiKeyInvalid: 'Invalid api key',
  contactHasNoEmail: 'Contact has no email',
} as const;
