import type { Services } from '#local/services';
import type { Collection, Stored } from '#local/store/collection';
import { tellOfContact } from '#local/timeline/contact-events';
import { contactRecords } from './contact-records.ts';

/**
 * Registers records whose contacts are clients, such as deals. When a record with a lead is stored, the lead becomes a
 * person and keeps its key.
 */
export function makesClients<T extends Stored>(
  services: Services,
  records: Collection<T>,
  clients: (record: T, database: string) => readonly (number | null)[],
): void {
  const contacts = contactRecords(services);
  records.whenStored((database, record) => {
    for (const id of clients(record, database)) {
      const before = id && contacts.get(database, id);
      if (!before || before.type !== 'lead') continue;
      const tags = [...new Set(before.tags.map((tag) => (tag === 'lead' ? 'contact' : tag)))];
      const after = contacts.update(database, id, { type: 'person', tags, updated_at: new Date().toISOString() })!;
      tellOfContact(services, database, { before, after, by: '' });
    }
  });
}

/**
 * Tags people when they get their part in one of these records. Lists and searches by kind, such as that for landlords,
 * need the tag. Users may remove it again.
 */
export function tagsPeople<T extends Stored>(
  services: Services,
  records: Collection<T>,
  tag: string,
  people: (record: T) => readonly number[],
): void {
  const { db, documents } = services;
  const contacts = contactRecords(services);
  const follow = (database: string, record: T, before?: T): void => {
    const known = before ? people(before) : [];
    for (const id of people(record).filter((one) => !known.includes(one))) {
      const contact = contacts.get(database, id);
      if (contact && !contact.tags.includes(tag)) contacts.update(database, id, { tags: [...contact.tags, tag] });
    }
  };
  records.whenStored(follow);
  // Earlier versions have stored records without tagging anybody.
  const done = `${records.name} ${tag}`;
  if (documents.get('tagged_people', done)) return;
  for (const { id: database } of documents.find('parameters'))
    db.forEach(records.all(database), (record) => follow(database, record));
  documents.set('tagged_people', done, {});
}
