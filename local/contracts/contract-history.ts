/*
 * Writes one history entry that several parents share: the contract, its contacts and, if set, its
 * property. The entry links back to the contract by key and code.
 */
import { contactRecords } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { type HistoryParent, tellHistory } from '#local/timeline/history';
import type { StoredContract } from './contract-records.ts';

/** Writes an entry into the histories of the contract, its customers and its property. */
export function tellContract(
  services: Pick<Services, 'db'>,
  database: string,
  contract: StoredContract,
  title: string,
  more: { by?: string; at?: string; content?: string } = {},
): void {
  // `content` belongs inside the details; `by` and `at` go beside them.
  const { content, ...rest } = more;
  // A contact that isn't found is skipped. The type of the others selects the kind of history.
  const customers = contract.contacts.flatMap(({ id }): [HistoryParent, number][] => {
    const contact = contactRecords(services).get(database, id);
    return contact ? [[contact.type, id]] : [];
  });
  tellHistory(services, database, {
    of: [
      ['contract', contract.db_id],
      ...customers,
      ...(contract.property_id ? [['property', contract.property_id] as [HistoryParent, number]] : []),
    ],
    type: 'system',
    details: { title, ...(content && { content }) },
    links: { type: 'Contract', link_id: String(contract.db_id), link_code: contract.code },
    ...rest,
  });
}
