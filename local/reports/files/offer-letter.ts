/*
 * Builds a PDF letter with one block of lines for each chosen property, stores it and lets
 * `handOver` notify the user. The ids are checked, the records loaded and the read right required
 * for all properties before any line is written, so a single bad id stops the whole letter and no
 * file is stored. The blocks follow the order of the ids.
 */
import { randomUUID } from 'node:crypto';
import { wordsOf } from '#core/markup/words-of';
import type { UserProfile } from '#core/user/user-profile';
import { type PdfText, plainPdf } from '#local/files/plain-pdf';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import { knownProperty, requireOnProperty } from '#local/properties/property-rights';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { agencyMoney } from '#local/settings/agency-money';
import { agencyParameters, sayFor } from '#local/settings/parameters';
import { accountIn } from '#local/users/user-records';
import { askedRent } from '#properties/asked-rent';
import type { OfferLetterRequest } from '#reports/report-view';
import { handOver } from './report-exports.ts';
import type { Reader } from '../sources/report-source.ts';

/**
 * Counts the ids after duplicates are removed.
 */
const MOST = 100;

/** Writes a letter that presents the chosen properties, and notifies the user when the file is ready. */
export function writeOfferLetter(
  services: Services,
  reader: Reader,
  { properties_ids, with_my_user }: Partial<OfferLetterRequest>,
): void {
  const { database, user } = reader;
  // Anything but an array counts as an empty list, which is refused below. The conversion comes
  // before the set, so that "7" and 7 count as one property.
  const ids = [...new Set((Array.isArray(properties_ids) ? properties_ids : []).map(Number))];
  if (!ids.length || ids.length > MOST) refuse(400, 'Invalid properties');
  const properties = ids.map((id) => propertyRecords(services).get(database, id) ?? refuse(404, 'propertyNotFound'));
  for (const property of properties) requireOnProperty(reader, property, 'read');
  const agency = agencyParameters(services, database).real_estate_data;
  const [money, say] = [agencyMoney(services, database), sayFor(services, database)];
  // Null and 0 both give an empty text, which is left out of the line of prices.
  const price = (label: string, value: number | null): string => (value ? `${say(label)}: ${money(value)}` : '');
  // A line of the PDF is an array of texts, so a single text is wrapped here. An empty array
  // leaves a blank line.
  const line = (text: string, more: Partial<PdfText> = {}): PdfText[] => [{ text, x: 0, ...more }];

  const letter = properties.flatMap((property) => {
    const { code, property_type, address, address_complement, neighborhood, city, site_description } = knownProperty(
      reader,
      property,
    );
    const place = [address, address_complement, neighborhood, city].filter(Boolean).join(', ');
    // If this is empty, the period is left out too, so "por mês" does not stand alone.
    const rent = price('Aluguel', askedRent(property));
    const period = say(property.vacation_rental ? 'por dia' : 'por mês');
    return [
      line(`${say(property_type)}, ${say('Código').toLowerCase()} ${code}`, { bold: true, size: 12 }),
      line(place),
      line([price('Venda', property.sale_value), rent && `${rent} ${period}`].filter(Boolean).join(' · '), {
        bold: true,
      }),
      ...linesOf(site_description).map((text) => line(text, { size: 9 })),
      line(contactLine(with_my_user ? user : (brokerOf(services, database, property) ?? user)), { size: 9 }),
      [],
    ];
  });
  const pdf = plainPdf([
    line(say('Carta de oferta'), { bold: true, size: 16 }),
    line(agency?.trade_mark ?? ''),
    [],
    ...letter,
  ]);
  // The random name keeps a new letter from replacing an earlier one.
  const url = services.files.put(`reports/${database}/${randomUUID()}.pdf`, 'application/pdf', pdf);
  handOver(
    services,
    reader,
    user.regional_settings?.language.startsWith('en') ? 'Offer letter' : 'Carta de oferta',
    url,
    'open_report',
  );
}

/** The paragraphs and list items of a text. */
const linesOf = (markup: string): string[] =>
  markup
    .split(/<\/(?:p|li|h\d|div)>|<br[^>]*>|\n/i)
    .map(wordsOf)
    .filter(Boolean);

/** The first listing broker who still works in the agency. */
function brokerOf({ documents }: Services, database: string, { links }: StoredProperty): UserProfile | undefined {
  // A contact without a profile drops out through the empty array. The order of the links decides
  // between several active brokers, and with none the letter shows the user instead.
  return links
    .filter((link) => link.link_type === 'listing broker')
    .flatMap(({ contact_id }) => documents.get<UserProfile>('usersProfile', contact_id) ?? [])
    .find((profile) => accountIn(profile, database)?.active);
}

/**
 * Only the first phone is shown. Missing parts leave no separator behind.
 */
const contactLine = ({ fullname, phones, email }: UserProfile): string =>
  [fullname, phones?.[0]?.number, email].filter(Boolean).join(' · ');
