/*
 * Teaches the revision registry how states of contacts and leads are listed, shown and restored;
 * one set of functions serves both kinds. A restore merges the earlier state with what must
 * survive from today's record, puts it back, and then stores a new revision and a history entry.
 * Relationships live in a collection of their own, so they travel as parts beside each state. They
 * are put back only if the contact had been deleted.
 */
import {
  contactLinks,
  contactRecords,
  emailsOf,
  linksOf,
  phonesOf,
  type StoredContact,
  type StoredLink,
} from '#local/contacts/contact-records';
import { toContact } from '#local/contacts/contact-view';
import { requireUnknown } from '#local/contacts/known-contact';
import { renamedInContact } from '#local/contacts/renamed';
import type { Services } from '#local/services';
import { successorOf } from '#local/users/hand-over';
import type { RestoreRemark, RevisionRestoreResult } from '#timeline/revision';
import { tellHistory } from './history.ts';
import { keepRevision, lastState, type RevisedRecords, registerRevisedRecords } from './revisions.ts';

interface Parts {
  links: StoredLink[];
}

/** Revisions of persons and organizations have the kind "contact", those of leads "lead". */
export function registerContactRevisions(services: Services): void {
  const records = contactRecords(services);
  const contacts: RevisedRecords<StoredContact, Parts> = {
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
    renamed: renamedInContact,
    parts: (database, id) => ({ links: linksOf(services, database, id) }),
    restore: ({ database, user }, state, parts): RevisionRestoreResult => {
      // Undefined if the contact was deleted. That decides below whether relationships are put
      // back, so it has to be read before the record is written.
      const before = records.get(database, state.db_id);
      requireUnknown(services, database, state, before);
      // A lead that has become a contact stays one.
      const became =
        state.type === 'lead' && before && before.type !== 'lead'
          ? { type: before.type, tags: before.tags }
          : undefined;
      const successor = (uid: string): string => successorOf(services, database, uid);
      const manager = state.manager && successor(state.manager);
      // Later spreads win over the earlier state, so their order matters. Two former users can
      // have the same successor, hence the set: shared [a, b], both handed over to c, becomes [c],
      // and becomes empty if c is also the manager.
      const after = records.putBack(database, {
        ...state,
        ...became,
        bank_data: accountsOf(state, before),
        manager,
        shared: [...new Set(state.shared.map(successor))].filter((uid) => uid !== manager),
        ...(before?.network && { network: before.network }),
        updated_at: new Date().toISOString(),
      });
      const { type, code, db_id } = after;
      // Runs after the contact is back, because a link is kept only if both of its ends can be
      // found. The parts stored at the deletion come before those of the chosen revision, which
      // may be older.
      const remarks = before ? [] : putLinksBack(services, database, partsOf(services, database, state) ?? parts);
      // Taken from the type after the merge, so a lead that stayed a contact gets its new revision
      // under "contact".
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
        : { type: kind, details: { type, code, ...(remarks.length && { remarks }) } };
    },
    logged: ({ type }) => ({ log_type: type }),
  };
  registerRevisedRecords(services, 'contact', contacts);
  registerRevisedRecords(services, 'lead', contacts);
}

/** The last parts of a deleted contact, who may have been a lead. */
const partsOf = (services: Services, database: string, { db_id }: StoredContact): Parts | undefined =>
  (['contact', 'lead'] as const)
    .map((kind) => lastState<StoredContact, Parts>(services, database, kind, db_id))
    .find((last) => last?.action === 'deleted')?.parts;

/** Restores a deleted contact's relationships with contacts that still exist. */
function putLinksBack(services: Services, database: string, parts: Parts | undefined): RestoreRemark[] {
  const links = parts?.links ?? [];
  // With links to contacts 5 and 6, of which 6 is gone, only the link to 5 returns, and the
  // shorter list leads to the remark.
  const kept = links.filter(({ from, to }) => [from, to].every((id) => contactRecords(services).get(database, id)));
  for (const link of kept) contactLinks(services).putBack(database, link);
  return kept.length < links.length ? [{ text: 'revision_without_relationships', names: [] }] : [];
}

/** Keeps the accounts that leases pay to, which the earlier state may lack. */
function accountsOf(state: StoredContact, now: StoredContact | undefined): StoredContact['bank_data'] {
  // For accounts with the same id, today's linked one replaces the earlier one: linked [1] and
  // earlier [1, 2] give today's 1 and the earlier 2.
  const linked = now?.bank_data.filter((account) => account.linked_to_lease) ?? [];
  const others = state.bank_data.filter((account) => !linked.some((one) => one.id === account.id));
  // The earlier flag is dropped, since no present account with this id is linked to a lease.
  return [...linked, ...others.map(({ linked_to_lease: _, ...account }) => account)];
}
