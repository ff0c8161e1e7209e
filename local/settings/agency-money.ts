import type { AgencyParameters } from '#core/agency/agency-parameters';
import type { RealEstate } from '#core/agency/real-estate';
import type { Services } from '#local/services';

type Needs = Pick<Services, 'documents'>;

/** Writes an amount for texts and documents: "R$ 4.200,00", or "R$4,200.00" in English. */
export type Money = (amount: number) => string;

const writers = new Map<string, Money>();

export function moneyIn(currency: string, language = 'pt-BR'): Money {
  const key = `${language} ${currency}`;
  if (!writers.has(key)) {
    const { format } = new Intl.NumberFormat(language, { style: 'currency', currency });
    // Our plain PDF files can't show non-breaking spaces.
    writers.set(key, (amount) => format(amount).replaceAll('\u00a0', ' '));
  }
  return writers.get(key)!;
}

/** Brazilian authorities and providers expect amounts in reais, whatever the agency's currency. */
export const reais = moneyIn('BRL');

export const regionalSettings = (
  { documents }: Needs,
  database: string,
): Partial<NonNullable<RealEstate['regional_settings']>> =>
  documents.get<AgencyParameters>('parameters', database)?.real_estate_data?.regional_settings ?? {};

export const agencyCurrency = (services: Needs, database: string): string =>
  regionalSettings(services, database).currency || 'BRL';

/** Writes amounts in the agency's currency, and in its language unless the text is in another one. */
export const agencyMoney = (services: Needs, database: string, language?: string): Money =>
  moneyIn(agencyCurrency(services, database), language || regionalSettings(services, database).language || undefined);
