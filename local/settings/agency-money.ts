import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { Services } from '#local/services';

type Needs = Pick<Services, 'documents'>;

/** Writes an amount as the services' texts and papers have it: "R$ 4.200,00". */
export type Money = (amount: number) => string;

const writers = new Map<string, Money>();

function moneyIn(currency: string): Money {
  if (!writers.has(currency)) {
    const { format } = new Intl.NumberFormat('pt-BR', { style: 'currency', currency });
    // The plain papers have no blank that holds words together.
    writers.set(currency, (amount) => format(amount).replaceAll('\u00a0', ' '));
  }
  return writers.get(currency)!;
}

/** What Brazil's authorities and providers are told is in reais, whatever the agency counts in. */
export const reais = moneyIn('BRL');

export function agencyCurrency({ documents }: Needs, database: string): string {
  return (
    documents.get<AgencyParameters>('parameters', database)?.real_estate_data?.regional_settings?.currency || 'BRL'
  );
}

export const agencyMoney = (services: Needs, database: string): Money => moneyIn(agencyCurrency(services, database));
