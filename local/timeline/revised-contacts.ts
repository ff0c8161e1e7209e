import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { toContact } from '#local/contacts/contact-view';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import type { RevisionRestoreResult } from '#timeline/revision';
import { tellHistory } from './history.ts';
import { keepRevision, type RevisedRecords, revises } from './revisions.ts';

/** Persons and organizations are kept as "contact", leads as "lead". */
export function revisesContacts(services: Services): void {
  const records = contactRecords(services);
  const contacts: RevisedRecords<StoredContact> = {
    title: (contact) => contact.name,
    columns: (contact) => ({
      code: contact.code,
      name: contact.name,
      type: contact.type,
      phone: phonesOf(contact)[0]?.number ?? '',
      email: emailsOf(contact)[0] ?? '',
      status: contact.active ? 'active' : 'inactive',
    }),
    show: ({ database }, contact) => ({ ...toContact(services, database, contact), db_id: String(contact.db_id) }),
    restore: ({ database, user }, state): RevisionRestoreResult => {
      const before = records.get(database, state.db_id);
      // Whoever has become a contact doesn't go back to being a lead.
      const became =
        state.type === 'lead' && before && before.type !== 'lead'
          ? { type: before.type, tags: before.tags }
          : undefined;
      const after = records.putBack(database, {
        ...state,
        ...became,
        bank_data: accountsOf(state, before),
        ...(state.manager && { manager: successorOf(services, database, state.manager) }),
        ...(before?.network && { network: before.network }),
        updated_at: new Date().toISOString(),
      });
      const { type, code, db_id } = after;
      const kind = type === 'lead' ? 'lead' : 'contact';
      keepRevision(services, database, { kind, id: db_id, before, after, by: user.uid });
      tellHistory(services, database, {
        of: [[type, db_id]],
        type: 'system',
        details: { title: 'revision_restored' },
        by: user.uid,
      });
      return became
        ? { type: 'lead', details: { message: 'not_change_to_lead', contact_type: type, contact_code: code } }
        : { type: kind, details: { type, code } };
    },
    logged: ({ type }) => ({ log_type: type }),
  };
  revises(services, 'contact', contacts);
  revises(services, 'lead', contacts);
}

/** Leases pay to accounts that an earlier state may not know. */
function accountsOf(state: StoredContact, now: StoredContact | undefined): StoredContact['bank_data'] {
  const linked = now?.bank_data.filter((account) => account.linked_to_lease) ?? [];
  const others = state.bank_data.filter((account) => !linked.some((one) => one.id === account.id));
  return [...linked, ...others.map(({ linked_to_lease: _, ...account }) => account)];
}
