/*
 * Checks that the demo records agree with each other. One test walks through every stored record
 * and looks up each key or code that refers to another record. The others compare amounts that are
 * stored in two places, such as payments and the cash book, or balances from the routes with sums
 * of the stored entries. All tests share one server, which starts before the first and closes
 * after the last.
 */
import { lastOfMonth } from '#core/dates/day';
import { percentOf, sumMoney, toCents } from '#core/money/money';
import type { UserProfile } from '#core/user/user-profile';
import type { FinancialAccountList } from '#financial/financial-account';
import type { LandlordAccountList } from '#financial/landlords/landlord-account';
import { amountDueOn } from '#invoices/invoice-amounts';
import { dealRecords } from '#local/deals/deal-records';
import { landlordEntries } from '#local/financial/landlords/landlord-records';
import { statementLines } from '#local/financial/conciliation/statement-records';
import { effectsOf, signedValue, transactionRecords } from '#local/financial/transaction-records';
import { invoiceRecords } from '#local/invoices/invoice-records';
import { leaseRecords } from '#local/leases/lease-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { Collection, Stored } from '#local/store/collection';
import { startTestServer, type TestServer } from '#local/test-client';

let server: TestServer;
// The hook is awaited before the first test, so tests may use `server` without a check. `void`
// keeps the hook from returning the server to the test runner.
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

type Fields = Record<string, unknown>;

/**
 * One row of a records table, with the table's kind and the agency that owns it.
 */
interface Found {
  kind: string;
  database: string;
  record: Fields;
}

/**
 * The fields that refer to other records, by the end of their path, with the kind of record in front if necessary. The
 * longest match counts. The value is the kind of the other record. "#" refers to its code instead of its key, "typed"
 * reads the kind from the type beside the key, "who" is a contact or a user, and "own" refers to no record. After "in"
 * follows the field with the other record's agency.
 */
const REFERENCES: Record<string, string> = {
  contact_id: 'contact',
  participant_id: 'contact',
  contact_code: '#contact',
  sponsors: 'contact',
  parent_id: 'contact',
  'contacts.id': 'contact',
  'contacts.db_id': 'contact',
  'tenants.id': 'contact',
  'beneficiaries.id': 'contact',
  'owners.id': 'contact',
  'payees.id': 'contact',
  'signer.db_id': 'contact',
  'suitor.db_id': 'contact',
  'suitor.code': '#contact',
  'signer.code': '#contact',
  'contacts.code': '#contact',
  'nota.cliente.db_id': 'contact',
  'invoice.payer': 'contact',
  'shares.contact': 'contact',
  'contact_link.from': 'contact',
  'contact_link.to': 'contact',
  'commissions.contact_id': 'who',
  'property.links.contact_id': 'who',
  'contact.db_id': 'who',

  property_id: 'property',
  building_id: 'property',
  property_code: '#property',
  'property.db_id': 'property',
  'property.code': '#property',
  'properties.id': 'property',
  'properties.db_id': 'property',
  'properties.code': '#property',
  'email.properties': 'property',
  'advert_plans.places': 'property',
  'network_post.property_id': 'property in agency',
  'features.db_id': 'property_feature',

  deal_key: 'deal',
  deal_id: 'deal',
  'deal.group': 'pipeline_group',
  'pipeline_stage.group': 'pipeline_group',
  'deal_rotation.group': 'pipeline_group',
  'deal.stage': 'pipeline_stage',
  'moved.stage': 'pipeline_stage',
  'deal_rotation.stage': 'pipeline_stage',
  reserve_id: 'property_reserve',
  'pipeline_group.teams': 'user_team',

  'lease.db_id': 'lease',
  'lease.code': '#lease',
  lease_code: '#lease',
  'contract.db_id': 'contract',
  'contract.code': '#contract',
  analysis_id: 'analysis',
  invoice_id: 'invoice',

  transaction_id: 'financial_transaction',
  'nota.transactions': 'landlord_entry',
  'statement_line.transactions.id': 'financial_transaction',
  'financial_transaction.lines': 'statement_line',
  'landlord_entry.transaction': 'financial_transaction',
  'landlord.entry': 'landlord_entry',
  'landlord.account': 'landlord_account',
  'shares.account': 'landlord_account',
  'landlord_entry.account': 'landlord_account',
  landlord_account_id: 'landlord_account',
  'bank_statement.account': 'financial_account',
  'statement_line.account': 'financial_account',
  'integration.entry.account.db_id': 'financial_account',
  'integration.entry.broker_id': 'own',
  'lease.items.id': 'own',
  'covers.item.id': 'own',
  'integration.entry.system_id': 'own',
  debit: 'financial_account',
  credit: 'financial_account',

  document_id: 'document',
  calendar_id: 'calendar_item',
  'calendar_item.series': 'calendar_series',
  'email.told': 'history',
  link_id: 'typed',
  'notification.link.db_id': 'typed',
  media_source_id: 'media_source',
  content_id: 'site_content',
  'post_comment.post': 'network_post',

  uid: 'user',
  user: 'user',
  manager: 'user',
  'contact.shared': 'user',
  members: 'user',
  created_by: 'user',
  'user_default.db_id': 'user',
  'users.db_id': 'user',
  'users_mentioned.db_id': 'user',
  'owner.user_id': 'user in database',
  'memberships.user_id': 'user in database',
  'contact.network.user_id': 'user in member_database',
  'partnership_proposal.user_id': 'user in member_database',
  'network_post.user_id': 'user in agency',
  'post_comment.user_id': 'user in agency',

  // Keys of entries within the record, keys of other services, and logs, which also mention deleted records.
  'user_log.details.db_id': 'own',
  'bank_data.id': 'own',
  'profile.db_id': 'own',
  'deal_profile.db_id': 'own',
  'commissions.db_id': 'own',
  'items.db_id': 'own',
  'photos.db_id': 'own',
  'multimidias.db_id': 'own',
  'cover_photo.db_id': 'own',
  'payee.db_id': 'own',
  'bank.db_id': 'own',
  'annual_readjustment.db_id': 'own',
  bank_id: 'own',
  field_id: 'own',
  message_id: 'own',
  insurance_id: 'own',
  operation_id: 'own',
  session_id: 'own',
  website_id: 'own',
  real_estate_id: 'own',
};

// Gathers all problems by the path of their field and compares them once at the end, so that one
// run shows every faulty field. For each path only the last problem is kept.
it('refers only to existing records', () => {
  const rows = recordsOf(server);
  // Each record is known by two texts, such as "contact serra-azul 12" for its key and "#contact
  // serra-azul 7" for its code. The agency is part of both, so a key that only exists in another
  // agency doesn't count.
  const known = new Set(
    rows.flatMap(({ kind, database, record }) => [
      `${kind} ${database} ${record['db_id']}`,
      `#${kind} ${database} ${record['code']}`,
    ]),
  );
  // Users are documents rather than rows of a records table, and one user may belong to several
  // agencies. Each of those gets its own entry.
  for (const { data } of server.services.documents.find<UserProfile>('usersProfile'))
    for (const database of data.databases) known.add(`user ${database} ${data.uid}`);
  const loose = new Map<string, string>();
  const now = new Date().toISOString();
  for (const { kind, database, record } of rows) {
    // Check the record that the revision contains.
    const [of, state] = kind === 'revision' ? [String(record['kind']), record['state'] as Fields] : [kind, record];
    // The record's own key and code are no references, and `leaves` skips null. This only blanks
    // the top level; a `db_id` further down is still checked.
    for (const { path, value, beside } of leaves({ ...state, db_id: null, code: null })) {
      const place = [of, ...path];
      // Tries the whole path first and then drops names from the front, so the longest match wins.
      // For `deal.commissions.contact_id`, "commissions.contact_id" is found before "contact_id",
      // and the value may be a contact or a user.
      const reference = place.map((_, i) => REFERENCES[place.slice(i).join('.')]).find(Boolean);
      // A field that looks like a key but isn't listed fails the test. New fields of this sort
      // need an entry in `REFERENCES`, with "own" if they name no record.
      if (!reference && /(^|_)(id|uid)$/.test(path.at(-1)!)) loose.set(place.join('.'), 'What does it name?');
      // Comparing texts is enough, because ISO instants in UTC sort by time. This comes before the
      // `continue` below, as dates have no reference and would be skipped.
      if (/^(created|updated)_at$/.test(path.at(-1)!) && value > now)
        loose.set(place.join('.'), `${value} is still to come`);
      if (!reference || reference === 'own') continue;
      // "property in agency" splits into the kind "property" and the field "agency". Without " in
      // ", the owner is undefined and the record's own agency counts.
      const [what, owner] = reference.split(' in ') as [string, string?];
      const kinds =
        what === 'who' ? ['contact', 'user'] : what === 'typed' ? [kindOf(String(beside['type'] ?? 'user'))] : [what];
      // Looks for the agency beside the key first, then at the top of the record.
      const agency = owner ? String(beside[owner] ?? state[owner]) : database;
      if (!kinds.some((one) => known.has(`${one} ${agency} ${value}`)))
        loose.set(place.join('.'), `${kinds.join(' or ')} ${value} of ${agency}`);
    }
  }
  expect(Object.fromEntries(loose)).toEqual({});
});

/**
 * A label and two amounts that must be equal.
 */
type Pairs = [what: string, one: number, other: number][];
/**
 * The expected side of the comparison. Both sides go through `toCents`, so they meet in the same
 * precision.
 */
const cents = (pairs: Pairs): [string, number][] => pairs.map(([what, , other]) => [what, toCents(other)]);

describe('the same money', () => {
  const agencies = ['serra-azul', 'porto-servicos'];
  // Reads a collection from both agencies into one list.
  const every = <T extends Stored>(open: (services: Services) => Collection<T>): T[] =>
    agencies.flatMap((database) => open(server.services).all(database));
  // The agency isn't part of the map's key, so of two records with the same `db_id` only the later
  // one would remain.
  const byKey = <T extends Stored>(records: T[]): Map<number, T> =>
    new Map(records.map((record) => [record.db_id, record]));
  const sum = <T>(list: readonly T[], value: (one: T) => number): number => sumMoney(list.map(value));

  // Each case gives a function instead of its pairs, because the cases are collected before
  // `beforeAll` has started the server.
  it.each<[string, () => Pairs]>([
    [
      'an invoice and its items, those aside that depend on the day',
      () =>
        every(invoiceRecords).map(({ code, original_value, items }) => [
          code,
          original_value,
          sum(items, (item) => (item.until_due_date ? 0 : item.value)),
        ]),
    ],
    [
      'payments and the cash book',
      () => {
        // A payment whose transaction is missing makes the lookup throw, which fails the test as
        // well.
        const booked = byKey(every(transactionRecords));
        return every(invoiceRecords).flatMap((invoice) =>
          invoice.payments.map((payment): Pairs[number] => [
            invoice.code,
            payment.value,
            booked.get(Number(payment.transaction_id))!.value,
          ]),
        );
      },
    ],
    [
      "the landlords' shares of paid invoices and their accounts",
      () => {
        // Grouped by invoice and landlord account together, since one invoice may have shares for
        // several accounts.
        const entries = Map.groupBy(every(landlordEntries), (entry) => `${entry.invoice_id} ${entry.account}`);
        return every(invoiceRecords)
          .filter((invoice) => invoice.status === 'paid')
          .flatMap((invoice) =>
            invoice.shares.map(({ account, rent, items, withheld, fee, discount }): Pairs[number] => {
              // Entries of the "onlending" types are left out, so that the sum holds the invoice's
              // other entries on this account.
              const own = entries
                .get(`${invoice.db_id} ${account}`)!
                .filter((entry) => !entry.transaction_type.startsWith('onlending'));
              // True if no discount applied on the day of payment. With rent 2000, items 100,
              // withheld 50, fee 200 and discount 100, the landlord gets 1750 with the discount
              // and 1850 without it.
              const late = !amountDueOn(invoice, invoice.paid_at!).discount;
              return [
                invoice.code,
                rent + items - withheld - fee - (late ? 0 : discount),
                sum(own, (entry) => entry.value),
              ];
            }),
          );
      },
    ],
    [
      'rents, their last readjustment and what has been billed since',
      () => {
        // Invoices without a lease gather under the text "undefined", which matches no lease's
        // key.
        const invoices = Map.groupBy(every(invoiceRecords), (invoice) => String(invoice.lease?.db_id));
        return every(leaseRecords).flatMap((lease): Pairs => {
          const { code, value, readjustments, start_at } = lease;
          const last = readjustments.at(-1);
          // Only invoices for a whole calendar month since the last readjustment, or since the
          // start of the lease, must show the present rent. After a readjustment on 2026-03-10,
          // the invoice from 2026-03-01 is left out and the one from 2026-04-01 to 2026-04-30
          // counts.
          const whole = (invoices.get(String(lease.db_id)) ?? []).filter(
            ({ start_at: from, end_at }) =>
              from && from >= (last?.day ?? start_at) && from.endsWith('-01') && end_at === lastOfMonth(from),
          );
          const rents = whole.flatMap((invoice) =>
            invoice.items.filter((item) => item.description.startsWith('Aluguel')),
          );
          // Without a readjustment the first pair compares the rent with itself. Each rent billed
          // since then adds a pair.
          return [[code, value, last?.to ?? value], ...rents.map((item): Pairs[number] => [code, value, item.value])];
        });
      },
    ],
    [
      'commissions of deals, their parts and the cash book',
      () => {
        // The group's key joins type and deal, such as "expense 12", so that income and expenses
        // of a deal stay apart.
        const booked = Map.groupBy(
          every(transactionRecords),
          (transaction) => `${transaction.transaction_type} ${transaction.deal_key}`,
        );
        return every(dealRecords).flatMap((deal): Pairs => {
          const {
            db_id,
            title,
            value,
            commission,
            commission_percent,
            net_commission,
            commissions,
            generate_financial_income: earns,
          } = deal;
          const parts = sum(commissions, (part) => part.value);
          // Only parts that already have a transaction can be found in the cash book.
          const settled = sum(commissions, (part) => (part.has_transaction ? part.value : 0));
          // A deal of 500,000 at 6 percent has a commission of 30,000. If its parts take 12,000,
          // the net commission must be 18,000. If 7,000 of the parts have transactions, the deal's
          // expenses must be 7,000. Its income must be 30,000 if the deal generates income, and
          // otherwise 0.
          return [
            [title, commission, percentOf(value, commission_percent)],
            [title, commission, net_commission + parts],
            [title, settled, sum(booked.get(`expense ${db_id}`) ?? [], (one) => one.value)],
            [title, earns ? commission : 0, sum(booked.get(`income ${db_id}`) ?? [], (one) => one.value)],
          ];
        });
      },
    ],
    [
      'lines of bank statements and what they stand for',
      () => {
        const booked = byKey(every(transactionRecords));
        // Lines that aren't matched with a transaction yet have nothing to compare. For the
        // others, the value is taken as seen from the line's account.
        return every(statementLines)
          .filter((line) => line.transactions.length)
          .map((line) => [
            line.description,
            line.value,
            sum(line.transactions, ({ id }) => signedValue(booked.get(id)!, line.account)),
          ]);
      },
    ],
  ])('%s', (_, pairs) => {
    const found = pairs();
    // Two empty lists would be equal, so this makes sure that the demo has enough records for the
    // case to mean something.
    expect(found.length).toBeGreaterThan(20);
    // The labels stay in both lists, so a failure shows which record differs.
    expect(found.map(([what, one]) => [what, toCents(one)])).toEqual(cents(found));
  });

  it('the balance of accounts is the sum of their transactions', async () => {
    // Transactions that are unpaid, or paid on a later day than today, don't count for a balance.
    const transactions = every(transactionRecords).filter((one) => one.paid && one.paid_at! <= agencyDay());
    const entries = every(landlordEntries);
    for (const database of agencies) {
      const ana = server.as('ana', database);
      const { accounts } = (await ana.get<FinancialAccountList>('/financial/accounts?financial_account_page=true'))
        .body;
      // Without accounts the loop below would check nothing and pass.
      expect(accounts.length).toBeGreaterThan(3);
      for (const { db_id, name, initial_value, balance } of accounts) {
        // A transaction may have several effects, each on one holder. Only those on this account
        // count. An account that starts with 1000 and has effects of 250 and -100 must show 1150.
        const moved = transactions.flatMap((one) => effectsOf(one)).filter((effect) => effect.holder === Number(db_id));
        expect([name, balance]).toEqual([name, toCents(initial_value + sum(moved, (effect) => effect.amount))]);
      }
    }
    const { accounts } = (await server.as('ana').get<LandlordAccountList>('/financial/landlord/accounts')).body;
    for (const { landlord_account_id: id, contact_name, balance } of accounts) {
      // Entries that aren't settled stay out of the landlord's balance. Unlike the accounts above,
      // there is no initial value to add.
      const own = entries.filter((entry) => entry.account === Number(id) && entry.settled);
      expect([contact_name, balance]).toEqual([contact_name, sum(own, (entry) => entry.value)]);
    }
  });
});

/**
 * Types whose name differs from the kind of their records.
 */
const KINDS: Record<string, string> = {
  ...{ person: 'contact', organization: 'contact', lead: 'contact' },
  ...{ Calendar: 'calendar_item', PropertyReserve: 'property_reserve' },
};
/**
 * Tries the type as written, then in lower case, and at last takes the lower-case type itself as
 * the kind. "Person" gives "contact", "Calendar" gives "calendar_item" and "Lease" gives "lease".
 */
const kindOf = (type: string): string => KINDS[type] ?? KINDS[type.toLowerCase()] ?? type.toLowerCase();

/**
 * Yields each single value with the names that lead to it. `beside` is the object that holds the
 * value, where the type or the agency of a reference may stand.
 */
function* leaves(
  value: unknown,
  path: string[] = [],
  beside: Fields = {},
): Generator<{ path: string[]; value: string; beside: Fields }> {
  // Empty fields refer to nothing. Zero and false are still yielded, as texts.
  if (value === null || value === undefined || value === '') return;
  // Entries of a list add nothing to the path, so "contacts.id" stands for the `id` of every
  // contact in a list.
  if (Array.isArray(value)) for (const one of value) yield* leaves(one, path, beside);
  else if (typeof value === 'object')
    for (const [name, one] of Object.entries(value)) yield* leaves(one, [...path, name], value as Fields);
  else yield { path, value: String(value), beside };
}

/**
 * The `shapes` table names the kinds, and each kind has its own table, so new kinds are checked
 * without a change here. The name is part of the SQL text because SQL can't bind table names as
 * parameters. The key from the column replaces any `db_id` in the JSON.
 */
function recordsOf({ services: { db } }: TestServer): Found[] {
  return db.all<{ name: string }>('SELECT name FROM shapes').flatMap(({ name }) =>
    db
      .all<{ database: string; db_id: number; data: string }>(`SELECT database, db_id, data FROM records_${name}`)
      .map(({ database, db_id, data }) => ({
        kind: name,
        database,
        record: { ...(JSON.parse(data) as Fields), db_id },
      })),
  );
}
