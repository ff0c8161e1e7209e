/*
 * Fills a demo agency with contracts that look as if they had been running for months. Each plan
 * becomes one stored contract: its dates are counted from the book's today, its earlier prices are
 * worked out backwards from the present one, and its next invoice is moved past the periods that
 * are already due. Only then are the record and its history written. The story's contacts and
 * homes must be in the book before this runs, and each contract is kept there under its plan's
 * key.
 */
import { type ContractInsurance, fillContract, WITHOUT_READJUSTMENT } from '#contracts/contract';
import { addDays, addMonths, addYears, type Day, partsOf } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { pick } from '#core/utils/pick';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import type { DemoAgency } from '#local/demo/agencies';
import type { DemoBook } from '#local/demo/book';
import { customers } from '#local/demo/story';
import type { Readjustment } from '#local/leases/lease-records';
import { accumulatedIn, readjustmentIndexes } from '#local/leases/billing/readjustment';
import type { Services } from '#local/services';
import { agencyParameters } from '#local/settings/parameters';
import { tellContract } from '../contract-history.ts';
import { contractRecords, plainFields, type StoredContract, type StoredContractItem } from '../contract-records.ts';
import {
  type DemoInsurance,
  type DemoContractItem,
  type DemoContractPlan,
  HOMES,
  SERVICES,
  STORY,
} from './demo-contract-plans.ts';
import { newChecklist } from '../contract-checklist.ts';
import { firstPeriodOf, movedOn, nextInvoiceOf } from '../contract-invoices.ts';
import { tellReadjustment } from '../contract-readjustment.ts';

/** Writes the contracts of the story's customers, and further ones. */
export function writeDemoContracts(services: Services, agency: DemoAgency, book: DemoBook): void {
  if (agency.story === 'crowd') return;
  // `STORY[key]` is spread last, so what it holds for a customer overrides the values derived from
  // the story, for example the price.
  const told = customers.map(({ key, service, monthly, dueDay, months }): DemoContractPlan => ({
    key,
    customer: key,
    description: service,
    price: monthly,
    dueDay,
    since: months,
    ...STORY[key],
  }));
  const plans = agency.story === 'homes' ? HOMES : [...told, ...SERVICES];
  // Contacts in the book already have a part in the story, so plans that ask for just anybody must
  // not be given one of them.
  const story = new Set(book.all<StoredContact>('contact').map((contact) => contact.db_id));
  const oldest = (type: string): StoredContact[] =>
    contactRecords(services)
      .all(agency.database, { type }, ['age'])
      .filter((contact) => !story.has(contact.db_id))
      .reverse();
  const free: Record<string, StoredContact[]> = {
    person: oldest('person'),
    organization: oldest('organization').slice(0, 2),
  };
  /** Persons get one contract each, organizations take turns. */
  const anybody = (kind: string): StoredContact => {
    // A person is taken out for good, so there must be as many free persons as plans that ask for
    // one. An organization goes back to the end of its queue, which gives A, B, A and so on.
    const chosen = free[kind]!.shift()!;
    if (kind === 'organization') free[kind]!.push(chosen);
    return chosen;
  };

  // Create the oldest first, so that they get the lowest codes.
  for (const plan of [...plans].sort((one, other) => other.since - one.since)) {
    // `person` and `organization` ask for any free contact of that kind; another value is the key
    // of a contact in the book.
    const customer =
      plan.customer in free ? anybody(plan.customer) : book.find<StoredContact>('contact', plan.customer);
    book.keep('contract', plan.key, write(services, agency, book, plan, customer));
  }
}

function write(
  services: Services,
  { database, administrator }: DemoAgency,
  book: DemoBook,
  plan: DemoContractPlan,
  customer: StoredContact,
): StoredContract {
  const {
    type = 'monthly_signature',
    price,
    dueDay,
    since,
    duration = type === 'sale' ? 40 : 12,
    status = 'active',
    index = 'IGP-M',
    home,
  } = plan;
  const daily = type === 'daily_signature';
  // A plan with `since` 12 is placed at month offset -12, but one with 0 at offset 1, for a
  // contract that is still to begin.
  const start_at = book.monthDay(since ? -since : 1, dueDay);
  const end_at = daily ? addDays(start_at, duration) : addMonths(start_at, duration);
  // `ran` counts the months until the stop. For daily contracts only its presence matters, as they
  // stop at their regular end.
  const stopped = plan.ran === undefined ? undefined : daily ? end_at : addMonths(start_at, plan.ran);
  const known = readjustmentIndexes.find((one) => one.name === index && !daily);
  // Readjustments end with the stop, so a contract that ran for 6 months gets none, however long
  // ago that was.
  const readjustments = known ? readjusted(known.name, price, start_at, stopped ?? book.today) : [];
  const rules = agencyParameters(services, database).contract;
  const contract = fillContract({
    contract_type: type,
    description: plan.description,
    start_at,
    end_at,
    duration,
    indeterminate: type === 'monthly_signature' && !plan.fixed,
    value: toCents(price * duration),
    initial_value: readjustments[0] ? toCents(readjustments[0].from * duration) : 0,
    ...(daily ? { daily_value: price } : { monthly_value: price }),
    due_day: String(partsOf(daily ? end_at : start_at).day),
    annual_readjustment: known ?? WITHOUT_READJUSTMENT,
    last_annual_readjustment_at: readjustments.at(-1)?.day ?? start_at,
    next_invoice_generate_days_before: rules?.billing_days ?? 10,
    fine_percent_late_payment: rules?.late_payment_fine_percent ?? 0,
    interest_percent_late_payment: rules?.interest_percent ?? 0,
    nota_fiscal: type !== 'sale',
    send_nota_fiscal_in_invoice_create: type !== 'sale' && since > 12,
    include_in_dimob: type === 'sale',
    receipt_method: price < 300 ? 'transference' : 'bank_slip',
  });
  const created_at = enteredAt(book, start_at, customer);
  const steps = newChecklist(type);
  // The invoice dates move on while `items` is still empty, and the plan's items are entered
  // afterwards with the counts that the plan gives. The keys below the spread override it, so they
  // have to stay there. Of 5 checklist steps with `plan.steps` 2, the first 3 are checked.
  const stored = contractRecords(services).insert(database, {
    ...billedSoFar(
      {
        ...(pick(contract, plainFields) as StoredContract),
        ...firstPeriodOf(contract),
        has_invoice: false,
        items: [],
      },
      stopped,
      status === 'active' ? book.today : '',
    ),
    status,
    source: 'kavori',
    contacts: [{ id: customer.db_id, payer: true }],
    property_id: home ? book.find('property', home).db_id : null,
    items: (plan.items ?? []).map(toItem(book)),
    insurances: (plan.insurances ?? []).map((insurance) => toInsurance(insurance, book)),
    checklist: steps.map((step, i) => ({ ...step, checked: i < steps.length - (plan.steps ?? 0) })),
    readjustments,
    created_by: administrator,
    created_at,
    updated_at: stopped ? `${stopped}T13:30:00.000Z` : created_at,
  });
  // The history is told in the order of events: creation, readjustments from the oldest on, then
  // the stop. The stop's entry is named after the status, so a plan with `ran` needs a status
  // other than the default.
  tellContract(services, database, stored, 'contract_created', { by: administrator, at: created_at });
  for (const change of readjustments) tellReadjustment(services, database, stored, change);
  if (stopped)
    tellContract(services, database, stored, `contract_became_${status}`, { by: administrator, at: stored.updated_at });
  return stored;
}

/** Some days before the contract begins, but after its customer was created. */
function enteredAt(book: DemoBook, start: Day, customer: StoredContact): string {
  // For a start on 10 May and today on 20 May this gives 6 May; a start in the future counts from
  // today instead.
  const usual = `${addDays(start < book.today ? start : book.today, -4)}T14:10:00.000Z`;
  const first = new Date(Date.parse(customer.created_at) + 3_600_000).toISOString();
  // Both are ISO strings in UTC with milliseconds, so comparing them as text compares the times.
  return usual > first ? usual : first;
}

/** The contract after all invoices until today, or until it was stopped. */
function billedSoFar(contract: StoredContract, stopped: Day | undefined, today: Day | ''): StoredContract {
  let state = contract;
  // A stopped contract is billed for the periods that began before its stop, whatever today is.
  // Otherwise a period counts once the day for generating its invoice has come.
  const isDue = (): boolean => (stopped ? state.next_invoice_start_at! < stopped : movedBack(state) <= today);
  // Ends early if there is no further invoice, even if the dates are still in the past.
  while (isDue() && nextInvoiceOf({ ...state, contacts: [] })) state = movedOn(state);
  return { ...state, next_invoice_generate_in: movedBack(state) };
}

/**
 * An invoice due on 10 June with 10 days of lead is generated on 31 May. The due date must be set.
 */
const movedBack = ({ next_invoice_due_date, next_invoice_generate_days_before }: StoredContract): Day =>
  addDays(next_invoice_due_date!, -next_invoice_generate_days_before);

/** The yearly readjustments that led to the present price. */
function readjusted(index: string, price: number, start: Day, until: Day): Readjustment[] {
  const changes: Readjustment[] = [];
  let to = price;
  // Up to nine anniversaries, each counted from the start itself; one that falls on `until` is
  // included.
  const years = Array.from({ length: 9 }, (_, i) => addYears(start, i + 1)).filter((day) => day <= until);
  // Only the present price is known, so this goes back from the latest year: with 10% twice, 1210
  // comes from 1100 and that from 1000. `unshift` puts the oldest change first, which callers rely
  // on when they read the first price from `[0]`.
  for (const day of years.toReversed()) {
    const percent = accumulatedIn(index, day);
    const from = toCents(to / (1 + percent / 100));
    changes.unshift({ day, index, percent, from, to });
    to = from;
  }
  return changes;
}

/**
 * Takes the book first, so that the result can be passed to `map`, whose index numbers the items
 * within one contract. An item with `times` 3 and `done` 1 stands at 2 of 3.
 */
const toItem =
  (book: DemoBook) =>
  (
    { description, value, times = 1, done = 0, until_due_date = false }: DemoContractItem,
    i: number,
  ): StoredContractItem => ({
    db_id: `demo-${i + 1}`,
    description,
    value,
    recurrent: times > 1,
    repeat_total: times,
    repeat_index: done + 1,
    until_due_date,
    due_date: book.today,
    start_date: book.today,
  });

function toInsurance(
  { description, value, ends, notes = '', hired }: DemoInsurance,
  book: DemoBook,
): ContractInsurance {
  const end_at = book.day(ends);
  const own = {
    description,
    value,
    notes,
    start_at: addYears(end_at, -1),
    end_at,
    base_value: 0,
    company_type: 'service',
    installments: 0,
    installment_value: 0,
  };
  if (!hired) return { ...own, source: 'kavori', insurance_id: null };
  // The installments have to follow the spread, as they replace its zeros: a value of 1200 becomes
  // 12 times 100.
  return {
    ...own,
    source: 'migra',
    insurance_id: hired,
    installments: 12,
    installment_value: toCents(value / 12),
    simulated: true,
  };
}
