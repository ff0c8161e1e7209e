/*
 * Creates, updates and deletes contacts of each kind, with what depends on them. Creating and
 * updating take the same path: `changesOf` builds the data, `requireUnknown` checks it, the record
 * is written, and `afterSaving` handles links, history, notices and rotation. The write and
 * `afterSaving` share a transaction, because links need the stored key and can still be refused.
 * Deleting makes its checks first, then writes the history, and removes the links before the
 * contact.
 */
import type { ContactKind } from '#contacts/contact-enums';
import { escapeHtml } from '#core/markup/escape-html';
import { distributeLead, enterRotation } from '#local/deals/rotations/rotate';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { whyNotDeleted } from '#local/store/deletion-guards';
import { tellOfContact } from '#local/timeline/contact-events';
import { targetOf } from '#local/timeline/notes';
import { changesOf, saveLinks, type SentContact } from './contact-changes.ts';
import { accountsSaved } from './contact-hooks.ts';
import { contactLinks, contactRecords, linksOf, type StoredContact } from './contact-records.ts';
import { requireOnContact } from './contact-rights.ts';
import { requireUnknown } from './known-contact.ts';
import { newContact } from './new-contact.ts';

type Saved = Pick<StoredContact, 'db_id' | 'code'>;

export function createContact(
  services: Services,
  call: Call<Record<string, SentContact & { _id?: string }>>,
  kind: ContactKind,
): Saved {
  const { database, user } = call;
  const records = contactRecords(services);
  // The record is sent under the name of its kind, as in { person: { ... } }.
  const sent = call.body[kind] ?? refuse(400, 'Invalid request');
  // A device sends a record again if it didn't get the reply.
  const [known] = sent._id ? records.all(database, { client_id: `${user.uid}:${sent._id}` }) : [];
  // A repeated upload gets the keys of the contact stored the first time, and nothing is written.
  // The search includes the uid, so equal device keys of two users don't meet.
  const { db_id, code } =
    known ??
    services.db.transaction(() => {
      const contact = newContact(changesOf(services, sent, kind), kind, user.uid, sent._id);
      requireUnknown(services, database, contact);
      const stored = records.insert(database, contact);
      afterSaving(services, call, sent, undefined, stored);
      return stored;
    });
  return { db_id, code };
}

export function updateContact(
  services: Services,
  call: Call<Record<string, SentContact>>,
  kind: ContactKind,
  before: StoredContact,
): Saved {
  // Checks the stored record, so a manager sent in this request gives no rights for it.
  requireOnContact(call, before, 'read_write');
  const sent = call.body[kind] ?? refuse(400, 'Invalid request');
  if (before.active && sent.active === false) requireStillLead(kind, before);
  // Needs both the new type and a tag list without "lead". If no tags are sent, the lead stays a
  // lead. `changesOf` doesn't read the sent type, so it is set here.
  const becomesPerson = before.type === 'lead' && sent.type === 'person' && !!sent.tags && !sent.tags.includes('lead');
  const changes = {
    ...changesOf(services, sent, kind, before),
    ...(becomesPerson && { type: 'person' as const }),
    updated_at: new Date().toISOString(),
  };
  // Gets the stored record as well, since `changes` holds just a part of the contact.
  requireUnknown(services, call.database, changes, before);
  return services.db.transaction(() => {
    const after = contactRecords(services).update(call.database, before.db_id, changes)!;
    afterSaving(services, call, sent, before, after);
    return { db_id: after.db_id, code: after.code };
  });
}

export function deleteContact(services: Services, call: Call, kind: ContactKind, contact: StoredContact): object {
  const { database, user } = call;
  requireOnContact(call, contact, 'read_write_delete');
  requireStillLead(kind, contact);
  const reason = whyNotDeleted(services, 'contact', database, contact.db_id);
  if (reason) refuse(400, reason);
  // Before the links are removed: the history keeps them to restore them.
  tellOfContact(services, database, { before: contact, by: user.uid });
  // Covers both directions, so no link is left that points to the deleted key.
  for (const link of linksOf(services, database, contact.db_id)) contactLinks(services).remove(database, link.db_id);
  contactRecords(services).remove(database, contact.db_id);
  return {};
}

/** A user whose list still shows the lead doesn't want to delete or deactivate the contact that it has become. */
function requireStillLead(kind: ContactKind, { type }: StoredContact): void {
  // `kind` is what the client believes the record to be: "lead" for a stored person is refused,
  // while "person" for a stored lead passes.
  if (kind === 'lead' && type !== 'lead') refuse(400, 'leadIsContact');
}

/** Saves the links, adds to the histories, notifies a new manager and applies the chosen rotation. */
function afterSaving(
  services: Services,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  sent: SentContact,
  before: StoredContact | undefined,
  after: StoredContact,
): void {
  const { database, user } = call;
  const { db_id, type, code, manager, deal_rotation_id: rotation } = after;
  // Comes first because a link may be refused, which ends the save before anything is told to
  // others.
  saveLinks(services, call, after, sent);
  // Depends on what was sent, not on a difference. An empty list counts as sent, so removing the
  // last key is passed on too.
  if (sent.pix || sent.bank_data) accountsSaved.get(services)?.(database, after, before, user.uid);
  tellOfContact(services, database, { ...(before && { before }), after, by: user.uid });
  // No notice goes out if the manager is unchanged or empty, or if users assign a contact to
  // themselves.
  if (manager && manager !== before?.manager && manager !== user.uid)
    notify(services, database, manager, {
      type: 'system',
      title: 'contact_received',
      description: escapeHtml(after.name),
      ...targetOf({ kind: type, db_id: String(db_id), code }),
    });
  // An update without a rotation keeps the stored value, so comparing with `before` prevents
  // entering it twice.
  if (rotation && rotation !== before?.deal_rotation_id) {
    enterRotation(services, database, db_id, rotation);
    // Clear the field, so that the same rotation can be chosen again.
    contactRecords(services).update(database, db_id, { deal_rotation_id: null });
  }
  // Leads without a manager come from other systems, not from a form.
  else if (!before && type === 'lead' && !manager) distributeLead(services, database, db_id);
}
