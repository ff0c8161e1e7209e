/*
 * Fills the database of a demo agency with contacts, first the cast of its story and then a set
 * number of invented ones. Both kinds pass through `toStored`, which turns a `StoryPerson` into
 * the fields of a record. The cast is also kept in the book under its keys, because the family
 * links and the shared contact look up their `db_id` there. So the cast must be written before
 * anything that calls `book.find`.
 */
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { customers, people, type StoryPerson } from '#local/demo/story';
import type { Services } from '#local/services';
import { locationOf } from '../contact-changes.ts';
import { contactLinks, contactRecords, type StoredContact } from '../contact-records.ts';
import { newContact } from '../new-contact.ts';
import { inventPerson } from './invented-people.ts';

/** How many more contacts than the story's people an agency has. */
const MORE = { homes: 360, services: 70, crowd: 100 };
/**
 * One entry is drawn per invented contact, so a repeated name gets a larger share: two of six
 * homes contacts go to the same manager, and the empty entry leaves about one in six without any.
 */
const MANAGERS = {
  homes: ['ana-martins', 'bruno-nakamura', 'bruno-nakamura', 'sofia-camargo', 'thiago-barreto', ''],
  services: ['ana-martins', ''],
  crowd: ['diego-vale'],
};

/** Writes the contacts of the demo story, and invented ones to fill the lists. */
export function writeDemoContacts(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  const records = contactRecords(services);
  const write = (person: StoryPerson): StoredContact => records.insert(database, toStored(person, book));
  // The crowd story has no cast, so its contacts are all invented.
  const cast = story === 'homes' ? people : story === 'services' ? customers : [];
  for (const person of cast) book.keep('contact', person.key, write(person));

  inventContacts(services, database, MORE[story], MANAGERS[story], book, story !== 'services');
  // The links and the share below look up keys of the homes cast, which the other stories don't
  // write here.
  if (story !== 'homes') return;
  linkFamily(services, database, book);
  // Thiago sells her apartments.
  records.update(database, book.find('contact', 'helena').db_id, { shared: ['thiago-barreto'] });
}

/** Writes this number of invented contacts. */
export function inventContacts(
  services: Services,
  database: string,
  count: number,
  managers: string[],
  book: DemoBook,
  hasHomes = true,
): void {
  const records = contactRecords(services);
  // The seed depends only on the length of the database name: ten letters give 79190. Filling the
  // same agency again therefore repeats the same people.
  const random = randomNumbers(database.length * 7919);
  for (let i = 0; i < count; i++) records.insert(database, toStored(inventPerson(random, i, managers, hasHomes), book));
}

function toStored(person: StoryPerson, book: DemoBook): Omit<StoredContact, 'db_id' | 'code'> {
  const { kind, name, gender, birthday, email, phone, document, address, tags, source, manager, since } = person;
  const [firstname, lastname] = typeof name === 'string' ? ['', ''] : name;
  // The time of day also follows from `since`, so it is the same in every run: 1460 days give hour
  // 9 + 2 and minute 10220 % 60, which is 11:20. Hours stay between 9 and 17.
  const created_at = book.written(
    book.day(-since),
    `${String(9 + (since % 9)).padStart(2, '0')}:${String((since * 7) % 60).padStart(2, '0')}`,
  );
  const [street, complement, neighborhood, zipcode] = address ?? [];
  // The area code alone decides the city.
  const santos = phone.startsWith('(13)');
  const type = /\) 9/.test(phone) ? 'cellphone' : 'commercial';
  const values = {
    phone: [{ country_code: '+55', number: phone, type, alpha2Code: 'br' }],
    email: email ? [email] : [],
    ...(gender && { gender }),
    ...(birthday && { birthday }),
    ...(document && { [kind === 'organization' ? 'cnpj' : 'cpf']: formatted(document) }),
    ...(street && {
      address: street,
      address_complement: complement,
      neighborhood,
      zipcode,
      city: santos ? 'Santos' : 'São Paulo',
      state: 'SP',
      country: 'Brasil',
    }),
  };
  // Invented people have a `since` of at least 3, so only leads of the cast can be pending review.
  const given: Partial<StoredContact> = {
    firstname: firstname!,
    lastname: lastname!,
    name: typeof name === 'string' ? name : name.join(' '),
    tags,
    manager,
    media_source: source,
    media_sources: [{ name: source, date: created_at }],
    review_pending: kind === 'lead' && since < 3,
    favorite: since === 1460 || since === 980,
    location: locationOf(values),
    values,
    created_at,
    updated_at: created_at,
  };
  return newContact(given, kind, manager);
}

/** Formats a CPF or CNPJ: 529.982.247-25, 11.222.333/0001-81. */
function formatted(document: string): string {
  // Anything that isn't 11 digits long is treated as a CNPJ; a text without 14 digits in a row
  // stays unchanged.
  return document.length === 11
    ? document.replace(/(\d{3})(\d{3})(\d{3})(\d{2})/, '$1.$2.$3-$4')
    : document.replace(/(\d{2})(\d{3})(\d{3})(\d{4})(\d{2})/, '$1.$2.$3/$4-$5');
}

function linkFamily(services: Services, database: string, book: DemoBook): void {
  const id = (key: string): number => book.find('contact', key).db_id;
  const links = contactLinks(services);
  links.insert(database, { from: id('otavio'), to: id('marina'), associate_type: 'Cônjuge' });
  links.insert(database, { from: id('luiza'), to: id('regina'), associate_type: 'Mãe' });
  links.insert(database, { from: id('ipe'), to: id('rogerio'), associate_type: 'Sócio' });
}
