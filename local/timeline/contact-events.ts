/*
 * Turns changes of contacts into revisions and timeline events. `tellOfContact` compares the two
 * states it is given: it stores a revision first, then writes one event for each difference that
 * has a title of its own. `tellAssociation` writes a mirrored pair of events, one for each side.
 * Both pass an optional date on, so that past changes can be written too.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import type { Services } from '#local/services';
import { tellHistory } from './history.ts';
import { keepRevision } from './revisions.ts';

/**
 * At least one of `before` and `after` must be set, since the type and id are read from whichever
 * exists.
 */
interface Change {
  /** `before` is undefined for a creation, `after` for a deletion. */
  before?: StoredContact;
  after?: StoredContact;
  /** The uid of the user who made the change. */
  by: string;
  at?: string;
}

/** Writes a change into the contact's history and stores a revision. */
export function tellOfContact(services: Services, database: string, { before, after, by, at }: Change): void {
  // The newer state counts: a lead that became a person gets a revision of kind 'contact', and its
  // event goes to the history of the person.
  const { type, db_id } = (after ?? before)!;
  keepRevision(services, database, {
    kind: type === 'lead' ? 'lead' : 'contact',
    id: db_id,
    before,
    after,
    by,
    ...(at && { at }),
  });
  // A deletion leaves only its revision, without an event.
  if (!after) return;
  const tell = (title: string, content?: string): void =>
    void tellHistory(services, database, {
      of: [[type, db_id]],
      type: 'system',
      details: { title, ...(content && { content }) },
      by,
      ...(at && { at }),
    });
  // A creation ends here, because the comparisons below need an earlier state. They are
  // independent, so one change can write three events.
  if (!before) return tell(type === 'lead' ? 'lead_created' : 'contact_created');
  if (before.type === 'lead' && type !== 'lead') tell('lead_became_contact');
  if (before.active !== after.active) tell(after.active ? 'contact_activated' : 'contact_inactivated');
  if (before.manager !== after.manager)
    tell('contact_manager_changed', `${nameOf(services, before.manager)} → <b>${nameOf(services, after.manager)}</b>`);
}

/** Writes a new relationship into the histories of both contacts. */
export function tellAssociation(
  services: Services,
  database: string,
  { from, to, associate_type }: Record<'from' | 'to', number> & { associate_type: string },
  by: string,
  at?: string,
): void {
  // If either contact is missing, neither history gets an event.
  const [first, second] = [from, to].map((id) => contactRecords(services).get(database, id));
  if (!first || !second) return;
  const tell = (of: StoredContact, other: StoredContact, cast_type: string): void => {
    const details = {
      cast_type,
      association_type: associate_type,
      contact_type: other.type,
      contact_code: other.code,
      contact_name: other.name,
    };
    tellHistory(services, database, { of: [[of.type, of.db_id]], type: 'association', details, by, ...(at && { at }) });
  };
  tell(first, second, 'association');
  tell(second, first, 'associated');
}

/** Escaped, because the content of events is markup. */
function nameOf({ documents }: Services, uid: string): string {
  // An empty uid skips the lookup. Like an unknown user or an empty name, it gives a dash.
  return escapeHtml((uid && documents.get<UserProfile>('usersProfile', uid)?.fullname) || '–');
}
