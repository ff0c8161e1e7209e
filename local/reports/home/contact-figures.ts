import { addDays, type Day } from '#core/dates/day';
import { percentages } from '#core/money/percentages';
import { contactRecords, phonesOf, sourceOf, type StoredContact } from '#local/contacts/contact-records';
import { seesContact } from '#local/contacts/contact-rights';
import { agencyDay } from '#local/settings/agency-day';
import type { Services } from '#local/services';
import type { BirthdayContact, MediaSourceReport, MediaSourceReportEntry } from '#reports/dashboard-answers';
import { paletteColor } from '#widgets/charts/chart';
import type { Reader } from '../sources/report-source.ts';

/** The contacts and leads with a birthday on that day: the user's own, or all that they may see. */
export function birthdaysOn(services: Services, reader: Reader, day: Day, all: boolean): BirthdayContact[] {
  const { database, user } = reader;
  // In years without a 29 February, these birthdays fall on the 28th.
  const birthday = addDays(day, 1).endsWith('03-01') ? [day.slice(5), '02-29'] : day.slice(5);
  return contactRecords(services)
    .all(database, { active: true, birthday }, ['name'])
    .filter((contact) => seesContact(reader, contact))
    .filter(({ manager, shared }) => all || manager === user.uid || shared.includes(user.uid))
    .map((contact) => ({
      db_id: String(contact.db_id),
      code: contact.code,
      type: contact.type,
      name: contact.name,
      profile_image_url: contact.profile_image_url,
      birthday: String(contact.values['birthday']),
      phones: phonesOf(contact),
    }));
}

/** Sources with the most contacts come first; contacts without a source last. */
function bySource(contacts: readonly StoredContact[]): [source: string, count: number][] {
  return [...Map.groupBy(contacts, sourceOf)]
    .map(([source, found]): [string, number] => [source, found.length])
    .sort(([one, ones], [other, others]) => Number(!one) - Number(!other) || others - ones || one.localeCompare(other));
}

/**
 * How many contacts and leads came from each source this month, this year and in total. Inactive ones count as well, so
 * that past figures don't change.
 */
export function mediaSourceShares(services: Services, reader: Reader): MediaSourceReport {
  const contacts = contactRecords(services)
    .all(reader.database)
    .filter((contact) => seesContact(reader, contact));
  // A source keeps its color in all three periods.
  const colors = new Map(
    bySource(contacts).map(([source], i) => [source, source ? paletteColor(i) : 'var(--brand-third)']),
  );
  const shares = (some: readonly StoredContact[]): MediaSourceReportEntry[] => {
    const sources = bySource(some);
    const parts = percentages(
      sources.map(([, count]) => count),
      1,
    );
    return sources.map(([media_source, count], i) => ({
      media_source,
      color: colors.get(media_source)!,
      percentage: parts[i]!,
      count,
    }));
  };
  const dated = contacts.map((contact) => ({ contact, day: agencyDay(contact.created_at) }));
  const within = (period: string): StoredContact[] =>
    dated.filter(({ day }) => day.startsWith(period)).map(({ contact }) => contact);
  const today = agencyDay();
  return {
    month: shares(within(today.slice(0, 7))),
    year: shares(within(today.slice(0, 4))),
    general: shares(contacts),
  };
}
