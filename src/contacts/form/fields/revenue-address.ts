import type { Day } from '#core/dates/day';
import { settings } from '#platform/settings';

/**
 * The page of the federal revenue service that shows the status of a CPF or CNPJ. With a birthday it answers at once.
 */
export function revenueAddress(kind: 'cpf' | 'cnpj', number: string, birthday?: Day | null): string {
  const query = `${kind}=${encodeURIComponent(number)}`;
  if (kind === 'cnpj') return `${settings.federalRevenueUrl}/Servicos/cnpjreva/cnpjreva_solicitacao.asp?${query}`;
  const born = birthday ? `&nascimento=${birthday.split('-').reverse().join('')}` : '';
  return `${settings.federalRevenueUrl}/servicos/cpf/consultasituacao/consultapublica.asp?${query}${born}`;
}
