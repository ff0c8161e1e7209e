/*
 * Registers the routes that list, add, rename and delete an agency's contact tags. Contacts hold
 * their tags by name, so a new name is announced through tellRenamed, and a deleted tag is taken
 * off each contact that has it. Renaming and deleting both begin with own, which refuses default
 * tags.
 */
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { contactTags } from '#local/settings/contact-tags';
import { tellRenamed } from '#local/settings/renames';
import { contactRecords } from './contact-records.ts';

interface SentTag {
  contact_tag?: { name?: string };
}

export function registerContactTags(services: Services): void {
  const { api } = services;
  const tags = contactTags(services);
  const contacts = contactRecords(services);
  // A name of blanks alone is refused like a missing one. When renaming, own is the tag's id and
  // its own match is ignored, so a tag may be sent again under its present name.
  const named = (database: string, { contact_tag }: SentTag, own?: number): string => {
    const name = contact_tag?.name?.trim() || refuse(400, 'Invalid request');
    const taken = tags.all(database, { name: name.toLowerCase() }).some(({ db_id }) => db_id !== own);
    return taken ? refuse(403, 'Tag already exists') : name;
  };
  const own = (database: string, id = ''): { db_id: number; name: string } => {
    const tag = tags.get(database, id) ?? refuse(404, 'Not found');
    return tag.default ? refuse(403, 'notPermitted') : tag;
  };
  api.get('/contacts/tags', {}, ({ database }) =>
    tags.all(database, {}, ['name']).map((tag) => ({ ...tag, db_id: String(tag.db_id) })),
  );
  api.post<SentTag>('/contacts/tags', { area: 'contact', needs: 'read_write' }, ({ database, body }) => {
    const tag = tags.insert(database, { name: named(database, body), default: false });
    return { ...tag, db_id: String(tag.db_id) };
  });
  api.post<SentTag>('/contact/tags/:id', { admin: true }, ({ database, params, body }) => {
    const before = own(database, params['id']);
    const { db_id } = before;
    const name = named(database, body, db_id);
    tags.update(database, db_id, { name });
    // The old name was read before the update. An unchanged name, compared after trimming,
    // announces nothing.
    if (name !== before.name)
      tellRenamed(services, { database, kind: 'contact_tag', from: before.name, to: name, entry: before });
    return { db_id: String(db_id) };
  });
  api.delete('/contact/tags/:id', { admin: true }, ({ database, params }) => {
    const { db_id, name } = own(database, params['id']);
    tags.remove(database, db_id);
    // The filter removes just this name, so the contact's other tags stay in order.
    for (const contact of contacts.all(database, { tags: { has: name } }))
      contacts.update(database, contact.db_id, { tags: contact.tags.filter((tag) => tag !== name) });
    return {};
  });
}
