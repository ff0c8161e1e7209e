/*
 * Fills the database of a demo agency with leases. Plans from the story, invented ones and
 * vacation stays are put in one list, and termsToday turns each plan into the terms it has reached
 * by today. After a lease is inserted, its accounts, the state of its home and its history follow,
 * because these steps need the stored lease. The counts and the analyses come last, when the whole
 * list is in place.
 */
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { people } from '#local/demo/story';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { newContact } from '#local/contacts/new-contact';
import { firstAccountAt } from '#local/financial/banks';
import { applyHomeState } from '#local/homes/home-state';
import { reserveRecords } from '#local/deals/reserves/reserve-records';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { writeDemoAnalyses } from './demo-analyses.ts';
import { type DemoLease, termsToday } from './demo-terms.ts';
import { type DemoParties, inventLeases, inventStays } from './invented-leases.ts';
import { countInProgress, keepAccounts, tellLease, tellStatus } from '../lease-effects.ts';
import { isOver, leaseRecords, type StoredBeneficiary, type StoredLease } from '../lease-records.ts';
import { ownersOf } from '../billing/next-invoice.ts';
import { tellReadjustment } from '../billing/readjustment.ts';
import { storyLeases } from './story-leases.ts';

/** Creates the leases of the demo story, and others to fill the lists. */
export function writeDemoLeases(services: Services, agency: DemoAgency, book: DemoBook): void {
  // Returns before partiesOf runs, so an agency with another story doesn't get the insurer's
  // contact either.
  if (agency.story !== 'homes') return;
  const { database } = agency;
  const parties = partiesOf(services, database);
  const story = storyLeases(book, parties.insurer);
  // Homes of story leases are passed as taken, so that inventLeases doesn't let them a second
  // time.
  const invented = inventLeases(book, parties, new Set(story.map((plan) => plan.property.db_id)));
  const plans = [...story, ...invented, ...inventStays(book, parties)];
  // Sort by start, so that codes increase with the years.
  for (const plan of plans.sort((one, other) => (one.start < other.start ? -1 : 1))) {
    const terms = termsToday(plan, book);
    // This also writes to the owners' contacts: payeesOf adds a Pix key or an account where one is
    // missing.
    const beneficiaries = payeesOf(services, database, ownersOf(services, database, terms));
    // The tenant pays the deposit.
    const sponsors = terms.guarantee.guarantee_type === 'bail' ? plan.tenants.slice(0, 1) : terms.guarantee.sponsors;
    const guarantee = { ...terms.guarantee, sponsors };
    const won = { property: plan.property.db_id, status: 'deal_win' };
    // A lease that is over has no reserve. Otherwise the first won reserve of the home is linked,
    // or null if there is none.
    const reserve_id = isOver(terms) ? null : (reserveRecords(services).all(database, won)[0]?.db_id ?? null);
    const lease = leaseRecords(services).insert(database, { ...terms, beneficiaries, guarantee, reserve_id });
    book.keep('lease', plan.key, lease);
    keepAccounts(services, database, lease);
    const { db_id, updated_at } = plan.property;
    applyHomeState(services, database, db_id);
    // Runs after applyHomeState so that the date the home had when its plan was made is the last
    // one written.
    propertyRecords(services).update(database, db_id, { updated_at });
    tellStory(services, database, lease, plan);
  }
  countInProgress(services, database);
  writeDemoAnalyses(services, database, book);
}

function partiesOf(services: Services, database: string): DemoParties {
  const contacts = contactRecords(services);
  // People of the story are left out by their first email address, so that invented leases don't
  // reuse them.
  const known = new Set(people.map((person) => person.email));
  const tagged = (type: string, tag: string): StoredContact[] =>
    contacts
      .all(database, { type, tags: { has: tag } }, ['age'])
      .filter((contact) => !known.has((contact.values['email'] as string[])[0] ?? ''))
      .toReversed();
  const insurer = newContact(
    {
      name: 'Porto Seguro',
      tags: ['provider'],
      values: {
        phone: [{ country_code: '+55', number: '(11) 3366-3000', type: 'commercial', alpha2Code: 'br' }],
        email: ['fianca@seguradora.exemplo'],
      },
    },
    'organization',
    'leticia-prado',
  );
  // Only the id of the insurer is kept. Story and invented leases name it as the sponsor of their
  // surety bonds.
  return {
    renters: tagged('person', 'renter'),
    companies: tagged('organization', 'client'),
    guarantors: tagged('person', 'guarantor'),
    insurer: contacts.insert(database, insurer).db_id,
  };
}

const BANKS = ['341', '237', '001', '033', '104', '260'];

/** The landlords as payees, with a Pix key or bank account. */
function payeesOf(
  services: Services,
  database: string,
  owners: readonly { id: number; percentage: number }[],
): StoredBeneficiary[] {
  // Each payee has either split_pix or bank_account set, and the other is null.
  return owners.map(({ id, percentage: percent }) => {
    const contact = contactRecords(services).get(database, id)!;
    const document = String(contact.values['cpf'] ?? contact.values['cnpj'] ?? '');
    // People of the story are paid by Pix. For other owners the id decides: 9 gives Pix, 10 and 11
    // give a bank account.
    const byBank = people.every((person) => person.email !== (contact.values['email'] as string[])[0]) && id % 3 > 0;
    if (!byBank) {
      const split_pix = { pix_key: document, pix_key_type: 'cpf_cnpj' } as const;
      if (!contact.pix.length)
        contactRecords(services).update(database, id, { pix: [{ ...split_pix, default: true }] });
      return { id, percent, bank_account: null, split_pix };
    }
    if (!contact.bank_data.length) {
      const bank = BANKS[id % BANKS.length]!;
      // The numbers derive from the id, so they are the same on each run with the same ids. Id 10
      // gives bank 104, agency 1370 and account 89190-0.
      const [agency, account] = [
        String(1000 + ((id * 37) % 8000)).padStart(4, '0'),
        `${10_000 + ((id * 7919) % 80_000)}-${id % 10}`,
      ];
      contactRecords(services).update(database, id, { bank_data: [firstAccountAt(bank, agency, account)] });
    }
    return { id, percent, bank_account: '1', split_pix: null };
  });
}

/** Writes the history since the lease began. */
function tellStory(services: Services, database: string, lease: StoredLease, { by }: DemoLease): void {
  // Cuts the day out first, because the dates of a stay already carry a time.
  const at = (day: string): string => `${day.slice(0, 10)}T13:20:00.000Z`;
  const { status, start_at, end_at, readjustments, last_annual_readjustment_at } = lease;
  // Such a lease was never active, so its history is just its creation.
  if (status === 'in_progress' || status === 'not_approved')
    return tellLease(services, database, lease, 'lease_created', by, undefined, lease.created_at);
  tellStatus(services, database, lease, 'active', by, lease.created_at);
  for (const change of readjustments) tellReadjustment(services, database, lease, change);
  // termsToday moves the last readjustment date to each anniversary even if the rent stays the
  // same. A later date without any readjustment therefore means that the rent was kept, and one
  // entry is written for the latest anniversary.
  const kept = !readjustments.length && lease.annual_readjustment.db_id && last_annual_readjustment_at > start_at;
  if (kept)
    tellLease(
      services,
      database,
      lease,
      'lease_rent_kept',
      by,
      lease.annual_readjustment.name,
      at(last_annual_readjustment_at),
    );
  if (status === 'ended' || status === 'canceled') tellStatus(services, database, lease, status, by, at(end_at));
  if (status === 'suspended') tellStatus(services, database, lease, status, by);
}
