/*
 * Fills a demo database with tenant analyses that refer to the homes, leases, deals and contacts
 * of the demo book. Each entry is resolved by its keys, stored with its monthly costs and
 * applicants, and then taken through the same steps as its status implies: a draft stays as
 * inserted, a waiting one is announced as sent, and a finished one is also completed and announced
 * as done. The book must already hold the records that the keys name.
 */
import type { DemoBook } from '#local/demo/book';
import { emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import type { StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { sumMoney, toCents } from '#core/money/money';
import type { AnalysisSourceIncome, AnalysisStatus, AnalysisSuitorType } from '#leases/analysis';
import { finish, tellAnalysis } from '../analyses/analyses.ts';
import { analysisRecords, type StoredSuitor } from '../analyses/analysis-records.ts';
import type { StoredLease } from '../lease-records.ts';

interface DemoAnalysis {
  name: string;
  /** Keys of the home and the lease in the demo story. */
  home: string;
  /**
   * With a lease, its value is the rent of the analysis. Without one, the home's `rental_value` is
   * used.
   */
  lease?: string;
  /**
   * Has an effect only if the book holds deals; otherwise the analysis is stored without one.
   */
  deal?: string;
  /**
   * The status to end up with. A finished analysis is first inserted as waiting.
   */
  status: AnalysisStatus;
  /** Days ago. */
  since: number;
  /**
   * The user stored with the analysis, who is also named as its sender.
   */
  by: string;
  /**
   * The applicants in the order in which they are stored. For an organization the source and the
   * income go unused, as it gets no financial profile.
   */
  people: [contact: string, role: AnalysisSuitorType, source: AnalysisSourceIncome, income: number][];
}

/**
 * Ages are relative to the book's day, so the analyses keep their distance from it whenever the
 * demo is written.
 */
const ANALYSES: readonly DemoAnalysis[] = [
  {
    name: 'Caio Ferreira, Pinheiros',
    home: 'pinheiros',
    lease: 'pinheiros',
    status: 'analysis_done',
    since: 436,
    by: 'bruno-nakamura',
    people: [['caio', 'tenant', 'public_official_clt', 14_800]],
  },
  {
    name: 'Luiza Sampaio, Bela Vista',
    home: 'bela-vista',
    lease: 'bela-vista',
    status: 'analysis_done',
    since: 281,
    by: 'bruno-nakamura',
    people: [
      ['luiza', 'tenant', 'autonomous', 7_600],
      ['regina', 'guarantor', 'retired', 11_900],
    ],
  },
  {
    name: 'Sabor da Vila, Vila Madalena',
    home: 'vila-madalena',
    lease: 'vila-madalena',
    status: 'analysis_done',
    since: 588,
    by: 'leticia-prado',
    people: [['sabor', 'tenant', 'unreported_income', 0]],
  },
  {
    name: 'Tatiana Moreira, Aspicuelta',
    home: 'aspicuelta',
    deal: 'tatiana-aspicuelta',
    status: 'waiting_analysis',
    since: 1,
    by: 'bruno-nakamura',
    people: [['tatiana', 'tenant', 'public_official_clt', 9_400]],
  },
  {
    name: 'André Kawasaki',
    home: 'aspicuelta',
    status: 'draft',
    since: 6,
    by: 'leticia-prado',
    people: [['andre', 'tenant', 'businessman', 38_000]],
  },
  {
    name: 'Beatriz Nogueira',
    home: 'aspicuelta',
    status: 'draft',
    since: 2,
    by: 'bruno-nakamura',
    people: [['beatriz', 'tenant', 'bank_transition', 6_900]],
  },
];

/** Demo analyses with all statuses: draft, waiting and done. */
export function writeDemoAnalyses(services: Services, database: string, book: DemoBook): void {
  const records = analysisRecords(services);
  // The oldest comes first, 588 days ago before 436, so records are inserted in the order of their
  // dates. `toSorted` copies the list and leaves the constant alone.
  for (const { name, home, lease, deal, status, since, by, people } of ANALYSES.toSorted(
    (one, other) => other.since - one.since,
  )) {
    const property = book.find<StoredProperty>('property', home);
    const leased = lease ? book.find<StoredLease>('lease', lease) : undefined;
    // Looks for any deals first, so a book without them gives no deal instead of a search for a
    // missing key.
    const negotiated =
      deal && book.all('deal').length ? book.find<{ db_id: number; title: string }>('deal', deal) : undefined;
    // The home's `iptu` is divided by 12 to match the monthly rent and condominium: 1,000 a year
    // becomes 83.33. Missing amounts count as 0, which keeps the total a number.
    const [lease_value, condominium_value, iptu_value] = [
      leased?.value ?? property.rental_value ?? 0,
      Number(property.values['condominium']) || 0,
      toCents((Number(property.values['iptu']) || 0) / 12),
    ];
    // The analysis has to be stored before anything is told about it, because `finish` and
    // `tellAnalysis` work on the stored record.
    const stored = records.insert(database, {
      name,
      type: 'fc_analise',
      status: status === 'analysis_done' ? 'waiting_analysis' : status,
      lease_value,
      condominium_value,
      iptu_value,
      total_value: sumMoney([lease_value, condominium_value, iptu_value]),
      lease: leased
        ? { db_id: String(leased.db_id), code: leased.code, title: `Aluguel ${leased.code}`, source: leased.source }
        : null,
      deal: negotiated ? { deal_key: String(negotiated.db_id), title: negotiated.title } : null,
      property: { db_id: String(property.db_id), code: property.code, address: property.address },
      suitors: people.map(([key, role, source, income]) =>
        suitorOf(book.find<StoredContact>('contact', key), role, source, income),
      ),
      report: null,
      user: by,
      created_at: book.at(-since, '11:05'),
      // null keeps this analysis waiting, for documents that the provider has asked for.
      sent_at: null,
    });
    if (status === 'draft') continue;
    tellAnalysis(services, database, stored, 'analysis_sent', by, book.at(-since, '11:05'));
    // `finish` turns the waiting record into the one that is announced. The time is a minute after
    // sending, so the two events keep their order, and no user is given for the result.
    if (status === 'analysis_done')
      tellAnalysis(
        services,
        database,
        finish(services, database, stored),
        'analysis_done',
        undefined,
        book.at(-since, '11:06'),
      );
  }
}

function suitorOf(
  contact: StoredContact,
  suitor_type: AnalysisSuitorType,
  source_income: AnalysisSourceIncome,
  value: number,
): StoredSuitor {
  const { db_id, type, name, code, profile_image_url, values } = contact;
  // Any type other than an organization is treated as a person, which decides below on the
  // financial profile and on `cpf` or `cnpj`.
  const contact_type = type === 'organization' ? type : 'person';
  // Two sources are filters of their own, and the rest fall under one: 'retired' gives
  // 'reported_income', but 'bank_transition' stays itself.
  const income_filter =
    source_income === 'bank_transition' || source_income === 'unreported_income' ? source_income : 'reported_income';
  return {
    contact_id: String(db_id),
    contact_type,
    suitor_type,
    status: 'for_analysis',
    ...(contact_type === 'person' && {
      financial_profile: { income_filter, source_income, value, secondary_source_income: '', secondary_value: 0 },
    }),
    suitor: {
      db_id: String(db_id),
      contact_type,
      type: contact_type,
      fullname: name,
      name,
      code,
      email: emailsOf(contact)[0] ?? null,
      phone: phonesOf(contact)[0] ?? null,
      profile_image_url,
      ...(contact_type === 'person' ? { cpf: String(values['cpf'] ?? '') } : { cnpj: String(values['cnpj'] ?? '') }),
    },
  };
}
