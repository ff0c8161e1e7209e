import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { Services } from '#local/services';

type Needs = Pick<Services, 'documents'>;

/** Writes an amount for texts and documents: "R$ 4.200,00". */
export type Money = (amount: number) => string;

const writers = new Map<string, Money>();

function moneyIn(currency: string): Money {
  if (!writers.has(currency)) {
    const { format } = new Intl.NumberFormat('pt-BR', { style: 'currency', currency });
    // Our plain PDF files can't show non-breaking spaces.
    writers.set(currency, (amount) => format(amount).replaceAll('\u00a0', ' '));
  }
  return writers.get(currency)!;
}

/** Brazilian authorities and providers expect amounts in reais, whatever the agency's currency. */
export const reais = moneyIn('BRL');

export function agencyCurrency({ documents }: Needs, database: string): string {
  return (
    documents.get<AgencyParameters>('parameters', database)?.real_estate_data?.regional_settings?.currency || 'BRL'
  );
}

export const agencyMoney = (services: Needs, database: string): Money => moneyIn(agencyCurrency(services, database));
