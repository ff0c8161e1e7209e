import type { PhoneEntry } from '#core/user/user-profile';
import { countries } from '#widgets/fields/phone/countries';
import { fillNetwork, type Network } from '../network';

/** A network as the wizard edits it. A period without a limit is an empty field. */
export type NetworkDraft = Omit<Network, 'phone' | 'rental_updated_days' | 'sale_updated_days'> & {
  phone: PhoneEntry[];
  rental_updated_days: number | null;
  sale_updated_days: number | null;
};

const BRAZIL = { country_code: '+55', number: '' };

/** There is always an empty phone to fill in, and for a new network also an e-mail address. */
export function toDraft(network?: Network): NetworkDraft {
  const filled = fillNetwork(network ?? { email: [''] });
  return {
    ...filled,
    phone: (filled.phone.length ? filled.phone : [BRAZIL]).map(({ country_code, number }) => ({
      country_code,
      number,
      type: '',
      alpha2Code: countries.find((country) => country.country_code === country_code)?.alpha2Code ?? '',
    })),
    rental_updated_days: filled.rental_updated_days || null,
    sale_updated_days: filled.sale_updated_days || null,
  };
}

/** The network to save: empty rows are dropped, the others stay as they were typed. */
export function checkEmptyFields(draft: NetworkDraft): Network {
  return {
    ...draft,
    phone: draft.phone.flatMap(({ country_code, number }) => (number.trim() ? { country_code, number } : [])),
    social_networks: draft.social_networks.filter(({ account }) => account.trim()),
    email: draft.email.filter((address) => address.trim()),
    rental_updated_days: draft.rental_updated_days ?? 0,
    sale_updated_days: draft.sale_updated_days ?? 0,
  };
}
