import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { contactRecords, emailsOf, hasValue, phonesOf, type StoredContact } from './contact-records.ts';
import { wantedWords } from './matches-search.ts';

/** Shorter numbers are service numbers or incomplete. */
const SHORTEST_PHONE = 8;

/** Another contact with exactly this phone or e-mail address. */
export function contactWith(
  services: Pick<Services, 'db'>,
  database: string,
  field: string,
  value: string,
  except?: string | number,
): StoredContact | undefined {
  if (!value) return undefined;
  const alike = contactRecords(services).page(database, { search: wantedWords(field, value) }).rows;
  return alike.find((contact) => String(contact.db_id) !== String(except) && hasValue(contact, field, value));
}

/**
 * Refuses phones and e-mail addresses of other contacts if the agency has chosen so. Values that the contact had before
 * are accepted.
 */
export function requireUnknown(
  services: Services,
  database: string,
  { values }: Partial<StoredContact>,
  before?: StoredContact,
): void {
  if (!values || !agencyParameters(services, database).block_duplicate_contacts) return;
  const isTaken = (field: string, value: string): boolean =>
    !(before && hasValue(before, field, value)) && !!contactWith(services, database, field, value, before?.db_id);
  const numbers = phonesOf({ values }).map(({ number }) => String(number ?? '').replace(/\D/g, ''));
  if (numbers.some((number) => number.length >= SHORTEST_PHONE && isTaken('phone_number', number)))
    refuse(409, 'phoneTaken');
  if (emailsOf({ values }).some((email) => email.trim() && isTaken('email', email.trim()))) refuse(409, 'emailTaken');
}
