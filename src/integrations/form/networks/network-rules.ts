import type { CodeParameters } from '#core/agency/agency-parameters';
import type { OruloDetails } from '../../integration';

export const generatesCodes = (codes: readonly CodeParameters[]): boolean =>
  codes.find(({ code_type }) => code_type === 'property')?.auto_generate ?? true;

/** If users type the codes of properties themselves, a network's properties need a prefix to keep codes unique. */
export function codePrefix(codes: readonly CodeParameters[], kept: string, usual: string): string {
  if (!codes.length) return kept;
  return generatesCodes(codes) ? '' : kept || usual;
}

/** The network's page on which a user authorizes the agency. It then redirects to our REST service. */
export function authorizationAddress(
  { client_id, token_params }: OruloDetails,
  { oruloUrl, apiUrl }: { oruloUrl: string; apiUrl: string },
  database: string | undefined,
): string {
  // The network expects the address to return to as it is, not escaped.
  const redirect = `${apiUrl}/orulo/auth${database ? `?auth_token=${token_params}` : ''}`;
  return `${oruloUrl}/oauth/authorize?client_id=${client_id}&response_type=code&redirect_uri=${redirect}`;
}
