/**
 * Messages with which the server refuses requests, by name. Agencies' own servers send the same messages, so they must
 * not change. Each area has its own list. `findRefusal` reads these lists, and local/refusal.ts collects them.
 */
export const commonRefusals = {
  notPermitted: 'User has no permission',
  notReadable: 'Not Permitted!',
  taxNumberMissing: 'CPF/CNPJ is required',
  contactNotFound: 'Contact not found',
} as const;
