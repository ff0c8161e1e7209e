/*
 * Sets up the contacts area of the local API: its routes, its reaction to renames, its deletion
 * guards and its demo data. One loop registers the same routes for persons, organizations and
 * leads. Routes on an existing contact load it through findContact first, so an unknown id or an
 * unfitting kind is answered with 404 before the handler starts. The handler then works with the
 * loaded record, and the two that read it check the user's rights on it.
 */
import type { ContactKind } from '#contacts/contact-enums';
import type { UserProfile } from '#core/user/user-profile';
import { propertyRecords } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Call, PublicCall } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { fieldDefinitions, type FieldKind } from '#local/settings/custom-fields';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { memberOf, rulesIn } from '#local/users/user-records';
import type { SentContact } from './contact-changes.ts';
import { contactRecords, type StoredContact } from './contact-records.ts';
import { areaOf, requireOnContact, seesContact } from './contact-rights.ts';
import { createContact, deleteContact, updateContact } from './contact-saving.ts';
import { findSameContact, listContacts, searchContacts, searchRealtors } from './contact-searches.ts';
import { registerContactTags } from './contact-tags.ts';
import { toContact } from './contact-view.ts';
import { writeDemoContacts } from './demo/demo-contacts.ts';
import { registerContactRenames } from './renamed.ts';

/**
 * Each kind also forms the paths: "lead" gives /lead/:id for one record and /leads for adding one.
 */
const KINDS: readonly ContactKind[] = ['person', 'organization', 'lead'];

export const contacts: LocalArea = {
  register(services) {
    const { api } = services;
    registerContactTags(services);
    registerContactRenames(services);
    registerGuards(services);

    api.get('/contacts', {}, (call) => listContacts(services, call));
    api.get('/contacts/search', {}, (call) => searchContacts(services, call));
    api.get('/contacts/exists', {}, (call) => findSameContact(services, call));
    api.get('/realtors', {}, (call) => searchRealtors(services, call));
    api.get('/person-fields', {}, (call) => readFields(services, call, 'persons_and_leads'));
    api.get('/organization-fields', {}, (call) => readFields(services, call, 'organizations'));
    api.post<PermissionQuestion>('/contact/check-permissions', {}, (call) => checkPermission(services, call));
    api.public('GET', '/contacts/profile-image', (call) => findPicture(services, call));

    for (const kind of KINDS) {
      const area = areaOf(kind);
      const found = (call: Call): StoredContact => findContact(services, call, kind);
      api.get(`/${kind}/code/:code`, {}, (call) => readContact(services, call, found(call)));
      api.get(`/${kind}/:id`, {}, (call) => readContact(services, call, found(call)));
      api.get(`/${kind}/:id/bank-data`, {}, (call) => readBankData(call, found(call)));
      // A new contact has no record yet on which rights could be judged, so the right is required
      // for the whole area. The other routes of this loop name no area.
      api.post<Record<string, SentContact & { _id?: string }>>(`/${kind}s`, { area, needs: 'read_write' }, (call) =>
        createContact(services, call, kind),
      );
      api.post<Record<string, SentContact>>(`/${kind}/:id`, {}, (call) =>
        updateContact(services, call, kind, found(call)),
      );
      api.delete(`/${kind}/:id`, {}, (call) => deleteContact(services, call, kind, found(call)));
    }
  },

  demo: writeDemoContacts,
};

/**
 * Each guard returns the reason why a contact must stay, or undefined if it has no objection.
 */
function registerGuards(services: Services): void {
  registerDeletionGuard(services, 'contact', (database, id) => {
    // A contact that does not exist or has no bank data yields an empty list, and so no objection.
    const accounts = contactRecords(services).get(database, id)?.bank_data ?? [];
    return accounts.some((account) => account.linked_to_lease) ? 'contactHasLease' : undefined;
  });
  // Properties keep their owners' ids as text, so the number has to be converted or no owner would
  // match.
  registerDeletionGuard(services, 'contact', (database, id) =>
    propertyRecords(services).count(database, { owners: { has: String(id) } }) ? 'contactHasProperty' : undefined,
  );
}

/**
 * A code in the path takes precedence over an id. Only the border between organizations and the
 * rest is enforced: if 7 is a person, /lead/7 finds it, but /organization/7 answers 404.
 */
function findContact(services: Services, { database, params }: Call, kind: ContactKind): StoredContact {
  const records = contactRecords(services);
  const contact = params['code'] ? records.byCode(database, params['code']) : records.get(database, params['id'] ?? '');
  // Many screens ask for a lead as a person, and old links for a person as a lead.
  return contact && (contact.type === 'organization') === (kind === 'organization')
    ? contact
    : refuse(404, 'contactNotFound');
}

function readContact(services: Services, call: Call, contact: StoredContact): object {
  // The check comes first and either refuses or returns the level, which is reported to the
  // client. The call then also serves as the reader, so links and properties follow the same
  // user's rights.
  call.answerLevel(requireOnContact(call, contact, 'read'));
  return toContact(services, call.database, contact, call);
}

/**
 * Needs the same read right on the contact as the full record does.
 */
function readBankData(call: Call, contact: StoredContact): object {
  requireOnContact(call, contact, 'read');
  return { bank_data: contact.bank_data };
}

function readFields(services: Services, { database, query }: Call, tab: FieldKind): object {
  // Only the exact text "true" includes inactive fields; a missing parameter or "1" does not.
  return fieldDefinitions(services).grouped(database, tab, { withInactives: query['with_inactives'] === 'true' });
}

interface PermissionQuestion {
  user_id?: string;
  contact_id?: string | number;
}

/** Asked before a deal is given to another user: may that user see the deal's contact? */
function checkPermission(services: Services, { database, body }: Call<PermissionQuestion>): object {
  // The question concerns the user named in the body, not the one who asks. memberOf expects the
  // uid among the path parameters, so a small call is built for it, and the rules are read for
  // that user as well.
  const user = memberOf(services, { database, params: { uid: body.user_id ?? '' } });
  const contact = contactRecords(services).get(database, body.contact_id ?? '') ?? refuse(404, 'Not found');
  return { has_permission: seesContact({ user, rules: rulesIn(services, user, database) }, contact) };
}

/** Agencies connect an outside service that finds pictures by e-mail address. Here only users of Kavori are searched. */
function findPicture({ documents }: Services, { query }: PublicCall): object {
  // The address is put in lower case before the lookup. Without an address nothing is searched,
  // and the answer is null, just as for an unknown one or a user without a picture.
  const [known] = query['email']
    ? documents.find<UserProfile>('usersProfile', { email: query['email'].toLowerCase() })
    : [];
  return { profile_image_url: known?.data.profile_image_url ?? null };
}
