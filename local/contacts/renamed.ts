import type { Services } from '#local/services';
import { registerRenames, type Renaming } from '#local/settings/renames';
import { contactRecords, type StoredContact } from './contact-records.ts';

/** The changes of a contact after a tag or media source was renamed. */
export function renamedInContact(contact: StoredContact, { kind, from, to }: Renaming): Partial<StoredContact> {
  const named = (name: string): string => (name === from ? to : name);
  const { media_source, media_sources, tags } = contact;
  if (kind === 'contact_tag') return { tags: tags.map(named) };
  if (kind !== 'media_source') return {};
  return {
    media_source: media_source && named(media_source),
    media_sources: media_sources.map((source) => ({ ...source, name: named(source.name) })),
  };
}

/** Contacts store tags and media sources by name, so they are updated when one is renamed. */
export function registerContactRenames(services: Services): void {
  const records = contactRecords(services);
  registerRenames(services, (renaming) => {
    const { database, kind, from } = renaming;
    const either = {
      contact_tag: [{ tags: { has: from } }],
      media_source: [{ source: from }, { sources: { has: from } }],
    }[kind];
    for (const contact of either ? records.all(database, {}, [], { either }) : [])
      records.update(database, contact.db_id, renamedInContact(contact, renaming));
  });
}
