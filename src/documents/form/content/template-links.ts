import type { TextTemplateTransformLink } from '#mail/text-template';
import type { Document } from '../../document';

/** The records that fill in a template. The document's name is included because the document may not be stored yet. */
export function transformLinkOf(document: Document): TextTemplateTransformLink {
  const { db_id, contacts, deal, lease, contract, property, visit } = document;
  const [name, place] = [document.name.trim(), property ?? visit?.properties[0]];
  return {
    contacts: contacts
      .filter(({ contact_type }) => contact_type !== 'user')
      .map((contact) => ({ type: contact.contact_type, db_id: contact.db_id })),
    ...(name && { document: { db_id: db_id ?? '', name } }),
    ...(place?.db_id && { property: { db_id: place.db_id } }),
    ...(deal && { deal: { deal_key: deal.deal_key } }),
    ...(lease && { lease: { db_id: lease.db_id } }),
    ...(contract && { contract: { db_id: contract.db_id } }),
    ...(visit && { visit: { db_id: visit.db_id } }),
  };
}
