import type { ContactKind } from '#contacts/contact-enums';
import { matchesSearch, wantedWords } from '#contacts/matches-search';
import type { UserProfile } from '#core/user/user-profile';
import { distributeLead, enterRotation } from '#local/deals/rotations/rotate';
import { propertyRecords } from '#local/properties/property-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows, type RuledArea } from '#local/rest/rights';
import type { LocalArea } from '#local/services';
import { fieldDefinitions } from '#local/settings/custom-fields';
import { tellOfContact } from '#local/timeline/contact-events';
import { targetOf } from '#local/timeline/notes';
import { notify } from '#local/notifications/notifications';
import { escapeHtml } from '#core/markup/escape-html';
import { registerDeletionGuard, whyNotDeleted } from '#local/store/deletion-guards';
import { memberOf, rulesIn } from '#local/users/user-records';
import { changesOf, saveLinks, type SentContact } from './contact-changes.ts';
import { readContacts } from './contact-lists.ts';
import { contactLinks, contactRecords, linksOf, type StoredContact } from './contact-records.ts';
import { requireOnContact, seesContact } from './contact-rights.ts';
import { registerContactTags } from './contact-tags.ts';
import { toContact, toRow } from './contact-view.ts';
import { writeDemoContacts } from './demo/demo-contacts.ts';
import { contactWith, requireUnknown } from './known-contact.ts';
import { newContact } from './new-contact.ts';
import { letContactsFollow } from './renamed.ts';

const KINDS: readonly ContactKind[] = ['person', 'organization', 'lead'];
const areaOf = (kind: string | undefined): RuledArea => (kind === 'lead' ? 'lead' : 'contact');

export const contacts: LocalArea = {
  register(services) {
    const { api } = services;
    const records = contactRecords(services);
    const links = contactLinks(services);
    registerContactTags(services);

    const list = (call: Call): object => {
      const area = areaOf(call.query['contact_type']);
      call.require(area, 'read');
      call.answerLevel(call.level(area));
      const { rows, cursor, count, pending } = readContacts(records, call);
      return { contacts: rows.map(toRow), cursor, count, search_count: count, pending_count: pending };
    };
    const search = (call: Call): { contacts: object[]; cursor: string; count: number } => {
      const { search_type: type, search_text = '', cursor: isNextPage } = call.query;
      const text = search_text.trim();
      const { rows, cursor, count } = readContacts(records, call, { search: wantedWords(type, text) });
      // Many phones begin or end like a contact's code: the one who has it comes first.
      const isCode = /^\d+$/.test(text) && !isNextPage;
      const coded = isCode
        ? readContacts(records, call, { search: [{ words: text, where: { code: text } }] }).rows
        : [];
      const others = rows.filter(({ code }) => !coded.length || code !== text);
      return { contacts: [...coded, ...others].map(toRow), cursor, count };
    };
    letContactsFollow(services);
    api.get('/contacts', {}, list);
    api.get('/contacts/search', {}, (call) => {
      const { contact_type: kind, ...query } = call.query;
      // Some users may only see leads.
      const onlyLeads = kind ? kind === 'lead' : !allows(call.level('contact'), 'read');
      const area = areaOf(onlyLeads ? 'lead' : kind);
      call.require(area, 'read');
      call.answerLevel(call.level(area));
      if (!kind) return searchAll(call, search);
      // "all" stands for persons and organizations.
      return search(kind === 'all' ? { ...call, query } : call);
    });
    api.get('/realtors', {}, (call) => {
      // All users of the agency are found, but only contacts that the user may see.
      const { contact_type: kind, ...query } = call.query;
      const found = search(kind === 'all' ? { ...call, query } : call);
      if (call.query['cursor']) return found;
      const users = usersNamed(services.documents.find<UserProfile>('usersProfile'), call);
      return { ...found, contacts: [...users, ...found.contacts], count: found.count + users.length };
    });
    api.get('/contacts/exists', {}, (call) => {
      // Users who may only see leads ask this too, when they add one.
      if (!allows(call.level('contact'), 'read')) call.require('lead', 'read');
      const { field = '', value = '', except } = call.query;
      const same = contactWith(services, call.database, field, value, except);
      if (!same) return {};
      // Users who may not see the contact only get to know that it exists.
      const readable = seesContact(call, same);
      return {
        contact: { db_id: String(same.db_id), type: same.type, ...(readable && { name: same.name, code: same.code }) },
      };
    });
    // Asked before a deal is given to another user: may that user see the deal's contact?
    api.post<{ user_id?: string; contact_id?: string | number }>('/contact/check-permissions', {}, (call) => {
      const { database, body } = call;
      const user = memberOf(services, { database, params: { uid: body.user_id ?? '' } });
      const contact = records.get(database, body.contact_id ?? '') ?? refuse(404, 'Not found');
      return { has_permission: seesContact({ user, rules: rulesIn(services, user, database) }, contact) };
    });
    // Agencies connect an outside service that finds pictures by e-mail address. Here only the users of Kavori are
    // searched.
    api.public('GET', '/contacts/profile-image', ({ query }) => {
      const [known] = query['email']
        ? services.documents.find<UserProfile>('usersProfile', { email: query['email'].toLowerCase() })
        : [];
      return { profile_image_url: known?.data.profile_image_url ?? null };
    });
    for (const [path, tab] of [
      ['/person-fields', 'persons_and_leads'],
      ['/organization-fields', 'organizations'],
    ] as const)
      api.get(path, {}, ({ database, query }) =>
        fieldDefinitions(services).grouped(database, tab, { withInactives: query['with_inactives'] === 'true' }),
      );

    /** Updates other records after a contact was saved, and notifies a new manager. */
    const saved = (
      call: Call,
      sent: SentContact,
      before: StoredContact | undefined,
      after: StoredContact,
    ): StoredContact => {
      const { database, user } = call;
      saveLinks(services, call, after, sent);
      tellOfContact(services, database, { ...(before && { before }), after, by: user.uid });
      if (after.manager && after.manager !== before?.manager && after.manager !== user.uid)
        notify(services, database, after.manager, {
          type: 'system',
          title: 'contact_received',
          description: escapeHtml(after.name),
          ...targetOf({ kind: after.type, db_id: String(after.db_id), code: after.code }),
        });
      const rotation = after.deal_rotation_id;
      if (rotation && rotation !== before?.deal_rotation_id) {
        enterRotation(services, database, after.db_id, rotation);
        // Clear the field, so that the same rotation can be chosen again.
        records.update(database, after.db_id, { deal_rotation_id: null });
      }
      // Leads without a manager come from other systems, not from a form.
      else if (!before && after.type === 'lead' && !after.manager) distributeLead(services, database, after.db_id);
      return after;
    };
    registerDeletionGuard(services, 'contact', (database, id) =>
      records.get(database, id)?.bank_data.some((account) => account.linked_to_lease) ? 'contactHasLease' : undefined,
    );
    registerDeletionGuard(services, 'contact', (database, id) =>
      propertyRecords(services).count(database, { owners: { has: String(id) } }) ? 'contactHasProperty' : undefined,
    );

    for (const kind of KINDS) {
      const found = (call: Call): StoredContact => {
        const contact = call.params['code']
          ? records.byCode(call.database, call.params['code'])
          : records.get(call.database, call.params['id'] ?? '');
        // Many screens ask for a lead as a person, and old links for a person as a lead.
        return contact && (contact.type === 'organization') === (kind === 'organization')
          ? contact
          : refuse(404, 'contactNotFound');
      };
      /** A user whose list still shows the lead doesn't want to delete or deactivate the contact that it has become. */
      const requireStillLead = ({ type }: StoredContact): void => {
        if (kind === 'lead' && type !== 'lead') refuse(400, 'leadIsContact');
      };
      const read = (call: Call): object => {
        const contact = found(call);
        call.answerLevel(requireOnContact(call, contact, 'read'));
        return toContact(services, call.database, contact, call);
      };
      api.get(`/${kind}/code/:code`, {}, read);
      api.get(`/${kind}/:id`, {}, read);
      api.get(`/${kind}/:id/bank-data`, {}, (call) => {
        const contact = found(call);
        requireOnContact(call, contact, 'read');
        return { bank_data: contact.bank_data };
      });
      api.post<Record<string, SentContact & { _id?: string }>>(
        `/${kind}s`,
        { area: areaOf(kind), needs: 'read_write' },
        (call) => {
          const sent = call.body[kind] ?? refuse(400, 'Invalid request');
          // A device sends a record again if it didn't get the reply.
          const [known] = sent._id ? records.all(call.database, { client_id: `${call.user.uid}:${sent._id}` }) : [];
          const stored =
            known ??
            services.db.transaction(() => {
              const contact = newContact(changesOf(services, sent, kind), kind, call.user.uid, sent._id);
              requireUnknown(services, call.database, contact);
              return saved(call, sent, undefined, records.insert(call.database, contact));
            });
          return { db_id: stored.db_id, code: stored.code };
        },
      );
      api.post<Record<string, SentContact>>(`/${kind}/:id`, {}, (call) => {
        const before = found(call);
        requireOnContact(call, before, 'read_write');
        const sent = call.body[kind] ?? refuse(400, 'Invalid request');
        if (before.active && sent.active === false) requireStillLead(before);
        // Converts a lead into a person.
        const won = before.type === 'lead' && sent.type === 'person' && !!sent.tags && !sent.tags.includes('lead');
        const changes = {
          ...changesOf(services, sent, kind, before),
          ...(won && { type: 'person' as const }),
          updated_at: new Date().toISOString(),
        };
        requireUnknown(services, call.database, changes, before);
        const stored = services.db.transaction(() =>
          saved(call, sent, before, records.update(call.database, before.db_id, changes)!),
        );
        return { db_id: stored.db_id, code: stored.code };
      });
      api.delete(`/${kind}/:id`, {}, (call) => {
        const contact = found(call);
        requireOnContact(call, contact, 'read_write_delete');
        requireStillLead(contact);
        const reason = whyNotDeleted(services, 'contact', call.database, contact.db_id);
        if (reason) refuse(400, reason);
        // Before the links are removed: the history keeps them to restore them.
        tellOfContact(services, call.database, { before: contact, by: call.user.uid });
        for (const link of linksOf(services, call.database, contact.db_id)) links.remove(call.database, link.db_id);
        records.remove(call.database, contact.db_id);
        return {};
      });
    }
  },

  demo: writeDemoContacts,
};

/** Without a kind, the search also finds leads. */
function searchAll(call: Call, search: (call: Call) => { contacts: object[]; cursor: string; count: number }): object {
  const found = search(call);
  if (call.query['cursor'] || !seesContact(call, { type: 'lead', manager: call.user.uid, shared: [], private: false }))
    return found;
  const leads = search({ ...call, query: { ...call.query, contact_type: 'lead' } });
  return { ...found, contacts: [...found.contacts, ...leads.contacts], count: found.count + leads.count };
}

function usersNamed(profiles: { data: UserProfile }[], { database, query }: Call): object[] {
  const { search_type: type, search_text: text = '' } = query;
  return profiles
    .filter(({ data }) => data.databases_config.some((agency) => agency.database === database && agency.active))
    .filter(({ data: { fullname: name, email, phones: phone = [] } }) =>
      matchesSearch({ name, code: '', values: { email: [email], phone } }, type, text),
    )
    .map(({ data }) => ({
      db_id: data.uid,
      type: 'user',
      name: data.fullname,
      fullname: data.fullname,
      email: data.email,
      profile_image_url: data.profile_image_url ?? null,
      tags: [],
    }));
}
