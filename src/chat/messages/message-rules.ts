import type { Contact } from '#contacts/contact';
import { LinkTargetType } from '#core/utils/enumerations';
import type { ChatMessageItem } from '../chat-message';

/** A text in pieces; every second one is a match of the search. */
export function highlightText(content: string, search: string): string[] {
  const wanted = search.replace(/[|/\\[\]{}()]/g, '').replace(/[.*+?^$]/g, '\\$&');
  return wanted ? content.split(new RegExp(`(${wanted})`, 'i')) : [content];
}

/** The other member wrote the address: only what lies in our file store is loaded or opened. */
export function storedFile(address: string | undefined, filesUrl: string, base: string): string {
  if (!address || !URL.canParse(address, base)) return '';
  const [file, store] = [new URL(address, base), new URL(filesUrl, base)];
  return file.origin === store.origin && file.pathname.startsWith(store.pathname) ? file.href : '';
}

/** Of a contact that the other member sent, who it is and how to reach it; never keys, owners or shares. */
export function readSharedContact(object: string | undefined): Partial<Contact> | undefined {
  try {
    const sent = JSON.parse(object ?? '') as Record<string, unknown>;
    const texts = (from: unknown, fields: string[]): object =>
      Object.fromEntries(
        Object.entries(from ?? {}).filter(([field, value]) => fields.includes(field) && typeof value === 'string'),
      );
    const entries = (list: unknown, fields: string[]): object[] =>
      Array.isArray(list) ? list.map((one) => texts(one, fields)) : [];
    return {
      ...texts(sent, ['name', 'fullname', 'firstname', 'lastname', 'profile_image_url']),
      phones: entries(sent['phones'], ['number', 'type', 'country_code', 'alpha2Code']),
      emails: Array.isArray(sent['emails']) ? sent['emails'].filter((one) => typeof one === 'string') : [],
    } as Partial<Contact>;
  } catch {
    return undefined;
  }
}

export const getProposalMemberType = ({ type }: ChatMessageItem): LinkTargetType =>
  type === 'deal' ? LinkTargetType.Deal : LinkTargetType.Property;
