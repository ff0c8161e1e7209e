/*
 * Turns the leases that the demo story describes into plans with concrete dates, contacts and
 * guarantees. Homes and contacts are looked up in the book by their story keys, so they must be
 * there before storyLeases runs. Dates are counted back from the present month, which keeps the
 * story current whenever the data is written.
 */
import { addMonths, addYears, lastDayOf } from '#core/dates/day';
import type { DemoBook } from '#local/demo/book';
import { leases, type StoryLease } from '#local/demo/story';
import type { StoredContact } from '#local/contacts/contact-records';
import type { StoredProperty } from '#local/properties/property-records';
import { type DemoLease, fireInsurance, guaranteeOf, indexNamed } from './demo-terms.ts';

/** Details of the story's leases that the story itself leaves open. */
const MORE: Record<string, (book: DemoBook) => Partial<DemoLease>> = {
  // Readjusted in four weeks.
  paulista: (book) => ({ last_annual_readjustment_at: addYears(book.day(28), -1) }),
  'vila-madalena': () => ({ lease_type: 'commercial', annual_readjustment: indexNamed('IPCA') }),
};

/** The leases of the demo story with their guarantees. `insurer` is the key of the insurer's contact. */
export function storyLeases(book: DemoBook, insurer: number): DemoLease[] {
  return leases.map((lease) => {
    // The lease began on the first day of the month, `since` months ago.
    const start = book.monthDay(-lease.since, 1);
    // The entry in MORE is spread last, so its fields win over those set here. A lease without an
    // entry stays as it is.
    return {
      key: lease.key,
      property: book.find<StoredProperty>('property', lease.home),
      tenants: [book.find<StoredContact>('contact', lease.tenant).db_id],
      start,
      months: lease.months,
      rent: lease.rent,
      dueDay: lease.dueDay,
      fee: lease.fee,
      by: 'leticia-prado',
      guarantee: guaranteeFor(lease, book, insurer),
      insurances: [fireInsurance(lease.rent, addMonths(start, 12 * Math.floor(lease.since / 12)))],
      // So that the invoice for the next due day exists already.
      next_invoice_generate_days_before: 31,
      ...MORE[lease.key]?.(book),
    };
  });
}

/**
 * The start is worked out as in storyLeases, so that guarantee and lease begin together.
 */
function guaranteeFor(
  { guarantee, guarantor, tenant, rent, since, months }: StoryLease,
  book: DemoBook,
  insurer: number,
): DemoLease['guarantee'] & object {
  const id = (key: string): number => book.find<StoredContact>('contact', key).db_id;
  const start = book.monthDay(-since, 1);
  const end = lastDayOf(start, months);
  // The story must name a guarantor for this kind, as the lookup takes the key for granted.
  if (guarantee === 'guarantor')
    return guaranteeOf('guarantor', start, end, [id(guarantor!)], {
      guarantor_type: 'Pessoa física',
      value: rent * 12,
      description: 'Fiadora com imóvel quitado em São Paulo',
    });
  if (guarantee === 'deposit')
    return guaranteeOf('bail', start, end, [id(tenant)], {
      bail_type: 'Depósito em conta',
      value: rent * 3,
      description: 'Três aluguéis em poupança',
    });
  // A bond lasts one year, so it starts at the latest anniversary: 30 months into the lease, it
  // began after 24.
  const from = addMonths(start, 12 * Math.floor(since / 12));
  return guaranteeOf('surety_bond', from, addYears(from, 1), [insurer], {
    surety_bond_number: '0746.81.204-6',
    value: rent,
    capital_value: rent * 30,
  });
}
