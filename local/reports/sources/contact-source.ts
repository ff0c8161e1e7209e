/*
 * Describes contacts and leads to the report builder and turns stored contacts into rows. `rows`
 * reads the contacts of the reader's database, keeps those the reader may see and flattens each
 * one into cells. The names in `PLAIN` are used twice, as columns of the report and as keys looked
 * up in a contact's `values`, so a name added there shows up in both.
 */
import { contactRecords, emailsOf, phonesOf, sourceOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { wordsFor } from '../files/report-words.ts';
import { namesOfUsers } from './report-people.ts';
import { fields, groupedBy, onDate, onValue, onWord, type ReportSource } from './report-source.ts';

/** The agency's custom fields; persons and organizations have different ones. */
const PLAIN = [
  'cpf',
  'cnpj',
  'birthday',
  'gender',
  'profession',
  'marital_status',
  'nationality',
  'site',
  'trading_name',
] as const;

export const contactSource: ReportSource = {
  source: 'contact_and_lead',
  area: 'contact',
  fields: fields(
    { date_at_time: 'created_at updated_at media_source_date', birthday: 'birthday', string: '!contact_type !tags' },
    `code name contact_type phone email tags media_source media_source_date user created_at updated_at ${PLAIN.join(' ')}`,
  ),
  filters: [
    onDate('created_at'),
    onDate('updated_at'),
    onDate('media_source_date'),
    onValue('contact_type', ['person', 'organization', 'lead']),
    onWord('media_source'),
    onWord('tags'),
    onWord('name'),
  ],
  groups: ['media_source', 'contact_type', 'user'].map((name) => groupedBy(name)),
  // The row carries its own `key` of type and code, such as `person-12`, which the client opens
  // the record by instead of `id`. `user_id` lists the manager first and then everyone the contact
  // is shared with, while the column `user` names the manager alone.
  rows(services, reader) {
    const nameOf = namesOfUsers(services);
    const text = ({ values }: StoredContact, field: string): string => {
      // Custom fields can be missing or hold other types, and those become an empty cell. The
      // number 0 is kept as "0".
      const value = values[field];
      return typeof value === 'string' || typeof value === 'number' ? String(value) : '';
    };
    const inactive = wordsFor(reader.user)('inactive').toLowerCase();
    // Inactive ones count as well, so that past figures don't change. Lists mark them, for users who write to everyone.
    return contactRecords(services)
      .all(reader.database)
      .filter((contact) => seesContact(reader, contact))
      .map((contact) => ({
        id: contact.db_id,
        key: `${contact.type}-${contact.code}`,
        code: contact.code,
        name: contact.active ? contact.name : `${contact.name} (${inactive})`,
        contact_type: contact.type,
        phone: phonesOf(contact).map((phone) => phone.number),
        email: emailsOf(contact),
        tags: contact.tags,
        media_source: sourceOf(contact),
        media_source_date: contact.media_sources.at(-1)?.date ?? contact.created_at,
        user: nameOf(contact.manager),
        user_id: [contact.manager, ...contact.shared],
        created_at: contact.created_at,
        updated_at: contact.updated_at,
        ...Object.fromEntries(PLAIN.map((field) => [field, text(contact, field)])),
      }));
  },
};
