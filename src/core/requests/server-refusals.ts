/**
 * Why the services turn requests down, by name, in the words that they send. Agencies' own services send the same
 * words, so they never change. Each area has its own list, which `findRefusal` reads and local/refusal.ts gathers.
 */
export const commonRefusals = {
  notPermitted: 'User has no permission',
  notReadable: 'Not Permitted!',
  taxNumberMissing: 'CPF/CNPJ is required',
} as const;
