import type { PhoneEntry } from '#core/user/user-profile';
import { fillNetwork, type Network, type NetworkMember } from '../network';

/** A network as the wizard edits it. A period without a limit is an empty field. */
export type NetworkDraft = Omit<Network, 'phone' | 'rental_updated_days' | 'sale_updated_days'> & {
  phone: PhoneEntry[];
  rental_updated_days: number | null;
  sale_updated_days: number | null;
};

const BRAZIL = { country_code: '+55', number: '' };

/** There is always a phone to type in, and for a new network an e-mail address as well. */
export function toDraft(network?: Network): NetworkDraft {
  const filled = fillNetwork(network ?? { email: [''] });
  return {
    ...filled,
    phone: (filled.phone.length ? filled.phone : [BRAZIL]).map((phone) => ({
      type: '',
      alpha2Code: phone.country_code === BRAZIL.country_code ? 'br' : '',
      ...phone,
    })),
    rental_updated_days: filled.rental_updated_days || null,
    sale_updated_days: filled.sale_updated_days || null,
  };
}

/** What is saved: rows that were left blank are dropped, the others go as they were typed. */
export function checkEmptyFields(draft: NetworkDraft): Network {
  return {
    ...draft,
    phone: draft.phone.filter(({ number }) => number.trim()),
    social_networks: draft.social_networks.filter(({ account }) => account.trim()),
    email: draft.email.filter((address) => address.trim()),
    rental_updated_days: draft.rental_updated_days ?? 0,
    sale_updated_days: draft.sale_updated_days ?? 0,
  };
}

/** The colleagues that a new network may begin with. Its maker always belongs to it. */
export interface Colleagues {
  database: string;
  maker: string;
  uids: readonly string[];
}

/** To the server no members mean the whole agency, so "nobody else" has to name the maker. */
export function tickAll(all: boolean, { database, maker }: Colleagues): NetworkMember[] {
  return all ? [] : [{ database, user_id: maker }];
}

export function tickOne(members: NetworkMember[], uid: string, ticked: boolean, of: Colleagues): NetworkMember[] {
  const before = members.length ? members.map(({ user_id }) => user_id) : of.uids;
  const after = [of.maker, ...before.filter((other) => other !== uid), ...(ticked ? [uid] : [])];
  return [...new Set(after)].map((user_id) => ({ database: of.database, user_id }));
}
