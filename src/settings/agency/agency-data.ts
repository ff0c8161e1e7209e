import { fillRealEstate } from '#core/agency/fill-real-estate';
import { hasProperties } from '#core/agency/has-properties';
import type { FilledRealEstate, LegalEntry, RealEstate } from '#core/agency/real-estate';
import { getAccountType } from '#core/user/current-agency';
import { preparePhones, prepareSocialNetworks } from '#core/utils/contact-entries';

/** Every half hour of a day. */
export const openingTimes = Array.from(
  { length: 48 },
  (_, i) => `${String(Math.floor(i / 2)).padStart(2, '0')}:${i % 2 ? '30' : '00'}`,
);

/** Currency codes with the names that users know. */
export const currencies = Object.entries({ BRL: 'Real (R$)', USD: 'Dollar ($)', EUR: 'Euro (€)' }).map(
  ([reference, name]) => ({ name, reference }),
);

/** The legal numbers that the form offers, even if none is stored. */
const PAPERS: readonly Omit<LegalEntry, 'value'>[] = [
  { name: 'CNPJ', company_type: 'legal_entity' },
  { name: 'Inscrição Municipal', company_type: 'legal_entity' },
  { name: 'CPF', company_type: 'individual' },
  { name: 'CRECI', company_type: 'all' },
];

/** Only brokers have a CRECI. */
const offeredPapers = (): readonly Omit<LegalEntry, 'value'>[] =>
  PAPERS.filter(({ name }) => name !== 'CRECI' || hasProperties(getAccountType()));

/** The agency's data for its form. */
export function agencyToEdit(data: RealEstate): FilledRealEstate {
  const filled = fillRealEstate(data);
  const missing = offeredPapers().filter(({ name }) => !filled.legal_information.some((entry) => entry.name === name));
  return {
    ...filled,
    company_type: filled.company_type ?? 'legal_entity',
    legal_information: [...filled.legal_information, ...missing.map((paper) => ({ ...paper, value: '' }))],
  };
}

/**
 * The form's data as they are stored: without empty rows, and the site without "https://". Legal numbers that the form
 * doesn't add by itself stay without a value, or their fields would disappear.
 */
export function agencyToSave(edited: FilledRealEstate): RealEstate {
  const { company_type, latitude, longitude, regional_settings, ...data } = edited;
  const offered = offeredPapers().map(({ name }) => name);
  return {
    ...data,
    trade_mark: data.trade_mark.trim(),
    company_name: data.company_name.trim(),
    site: data.site.trim().replace(/^https?:\/\/|\/+$/gi, ''),
    email: data.email.map((address) => address.trim()).filter(Boolean),
    phone: preparePhones(data.phone),
    social_networks: prepareSocialNetworks(data.social_networks),
    legal_information: data.legal_information
      .filter(({ name, value }) => value || !offered.includes(name))
      .map(({ name, value, company_type: kind }) => ({ name, value, company_type: kind })),
    ...(company_type && { company_type }),
    ...(latitude !== null && longitude !== null && { latitude, longitude }),
    ...(regional_settings && { regional_settings }),
  };
}
