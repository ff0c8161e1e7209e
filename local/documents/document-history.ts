/*
 * Collects the records and people that a document points to and writes one history entry that
 * names them all as its parents.
 */
import type { Services } from '#local/services';
import { type HistoryParent, tellHistory } from '#local/timeline/history';
import { peopleOf, type StoredDocument } from './document-records.ts';

/**
 * Other types, such as the `user` type of some signers, get no entry through their link.
 */
const CONTACTS: readonly string[] = ['person', 'organization', 'lead'];

/** Writes an entry into the history of each record and contact that the document is linked to. */
export function tellDocument(
  services: Pick<Services, 'db'>,
  database: string,
  document: StoredDocument,
  title: string,
  by?: string,
  at?: string,
): void {
  const { deal, property, lease, contract } = document;
  const links: [HistoryParent, string | undefined][] = [
    ['deal', deal?.deal_key],
    ['property', property?.db_id],
    ['lease', lease?.db_id],
    ['contract', contract?.db_id],
    ...peopleOf(document)
      .filter((contact) => CONTACTS.includes(contact.contact_type))
      .map(({ contact_type, db_id }): [HistoryParent, string] => [contact_type as HistoryParent, db_id]),
  ];
  // Drops links that are null or have no id.
  const of = links.filter((link): link is [HistoryParent, string] => !!link[1]);
  // A document without links leaves no trace in the history.
  if (!of.length) return;
  // Author and time are left out, not passed as undefined, when the caller gives none.
  tellHistory(services, database, {
    of,
    type: 'document',
    details: { title, document_id: String(document.db_id), document_name: document.name, status: document.status },
    ...(by && { by }),
    ...(at && { at }),
  });
}
