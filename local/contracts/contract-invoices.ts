import { endingOn } from '#contracts/last-invoices';
import { afterNextInvoice, firstReference, lastBilledDay, periodValue } from '#contracts/next-invoice';
import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { rentOn } from '#local/leases/billing/readjustment';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { contractRecords, hasMore, RUNNING, type StoredContract, type StoredContractItem } from './contract-records.ts';
import { behindRests } from './contract-rests.ts';
import { readjustContract, readjustContracts } from './contract-readjustment.ts';
import { type BilledTerms, nextTerms, recounted } from './billed-terms.ts';
import { billedOfContract, writesContractInvoices } from './contract-hooks.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** The data from which the invoices area creates a contract's invoice. */
export interface ContractInvoice extends Pick<
  StoredContract,
  'property_id' | 'receipt_method' | 'nota_fiscal' | 'include_in_dimob'
> {
  contract: { db_id: number; code: string; terms: BilledTerms };
  /** The key of the paying contact. */
  payer: number | null;
  description: string;
  /** The billed period, the due date, and the day on which the invoice is generated. */
  start: Day;
  end: Day;
  due: Day;
  generate_in: Day;
  /** The contract's own price: a month, an installment, or all days of a daily contract. */
  value: number;
  /** Additional items. */
  items: StoredContractItem[];
  /** The amount to pay, and the discount for paying by the due date. */
  total: number;
  discount: number;
  /** The fine for late payment, once, and the interest per day; 0 if not charged. */
  fine_percent: number;
  interest_percent: number;
  send_nota_fiscal: boolean;
  /** Whether the invoice is sent to the customer automatically. */
  send_by_email: boolean;
  send_by_whatsapp: boolean;
}

function describe(contract: StoredContract, start: Day, end: Day, language: string): string {
  const { contract_type, duration, current_installment } = contract;
  const [from, to, daily] = [
    writtenDay(start, language),
    writtenDay(end, language),
    contract_type === 'daily_signature',
  ];
  if (language.startsWith('en')) {
    if (contract_type === 'sale') return `Installment ${current_installment} of ${duration}`;
    return `${daily ? 'Daily' : 'Monthly'} fee from ${from} to ${to}`;
  }
  if (contract_type === 'sale') return `Parcela ${current_installment} de ${duration}`;
  return `${daily ? 'Diárias' : 'Mensalidade'} de ${from} a ${to}`;
}

/** The next invoice, or undefined if there is none. Suspended contracts keep theirs until they are active again. */
export function nextInvoiceOf(contract: StoredContract, language = 'pt-BR'): ContractInvoice | undefined {
  const { db_id, code, contacts, notification, next_invoice_start_at: start, next_invoice_due_date: due } = contract;
  const end = lastBilledDay(contract);
  if (!RUNNING.includes(contract.status) || !start || !end || !due || !hasMore(contract)) return undefined;
  const value = toCents(periodValue(contract));
  const items = contract.items.map((item) => ({ ...item, value: toCents(item.value) }));
  const conditional = (item: StoredContractItem): boolean => item.until_due_date && item.value < 0;
  return {
    contract: { db_id, code, terms: nextTerms(contract) },
    property_id: contract.property_id,
    payer: (contacts.find((contact) => contact.payer) ?? contacts[0])?.id ?? null,
    description: describe(contract, start, end, language),
    start,
    end,
    due,
    generate_in: contract.next_invoice_generate_in ?? addDays(due, -contract.next_invoice_generate_days_before),
    value,
    items,
    total: sumMoney([value, ...items.filter((item) => !conditional(item)).map((item) => item.value)]),
    discount: -sumMoney(items.filter(conditional).map((item) => item.value)) || 0,
    receipt_method: contract.receipt_method,
    fine_percent: contract.fine_charge ? contract.fine_percent_late_payment : 0,
    interest_percent: contract.interest_charge ? contract.interest_percent_late_payment : 0,
    nota_fiscal: contract.nota_fiscal,
    send_nota_fiscal: contract.nota_fiscal && contract.send_nota_fiscal_in_invoice_create,
    send_by_email: notification.send_invoice_to_contact,
    send_by_whatsapp: notification.send_invoice_to_contact_whatsapp,
    include_in_dimob: contract.include_in_dimob,
  };
}

/** The period of the first invoice: a month, or all days of a daily contract. */
export function firstPeriodOf({
  contract_type,
  start_at,
  end_at,
}: Pick<StoredContract, 'contract_type' | 'start_at' | 'end_at'>): ReturnType<typeof firstReference> {
  if (contract_type !== 'daily_signature') return firstReference(start_at);
  return { next_invoice_start_at: start_at, next_invoice_end_at: end_at, next_invoice_due_date: end_at };
}

/** The past invoices, newest first, reconstructed from the contract's present terms. */
export function pastInvoicesOf(contract: StoredContract, count = Infinity): ContractInvoice[] {
  const { has_invoice, next_invoice_start_at: until } = contract;
  if (!has_invoice || !until) return [];
  const states: StoredContract[] = [];
  const unbilled = { status: 'active', has_invoice: false, current_installment: 1 } as const;
  let state: StoredContract = { ...contract, ...unbilled, ...firstPeriodOf(contract), next_invoice_generate_in: null };
  for (; state.next_invoice_start_at! < until; state = afterNextInvoice(state)) states.push(state);
  // Earlier invoices of contracts that were entered while running were written elsewhere.
  const own = contract.in_progress
    ? states.filter((one) => one.next_invoice_due_date! >= contract.created_at.slice(0, 10))
    : states;
  return own
    .toReversed()
    .slice(0, count)
    .flatMap((one, i) => {
      const items = contract.items
        .filter((item) => item.repeat_index > i + 1)
        .map((item) => ({ ...item, repeat_index: item.repeat_index - i - 1 }));
      const monthly_value = rentOn(
        { value: contract.monthly_value, readjustments: contract.readjustments },
        one.next_invoice_start_at!,
      );
      return nextInvoiceOf({ ...one, monthly_value, items }) ?? [];
    });
}

/** The contract after its next invoice was generated. `others` are the terms of its other invoices. */
export function movedOn(contract: StoredContract, others: readonly BilledTerms[] = []): StoredContract {
  const terms = nextTerms(contract);
  return recounted(contract, terms, [...others, terms]);
}

/** How long customers have to pay an invoice that is generated late. */
const DAYS_TO_PAY = 5;

/**
 * The due date of the invoice. It moves if the customer would have too few days to pay. Users who generate an invoice
 * themselves may choose any day from today on.
 */
function dueDateOf(
  { next_invoice_due_date: due, next_invoice_generate_days_before: days }: StoredContract,
  by: string,
  today: Day,
): Day {
  const fair = addDays(today, Math.min(days, DAYS_TO_PAY));
  return due! < (by ? today : fair) ? fair : due!;
}

/** Generates the next invoice, if the invoices area is registered. `by` is the user's uid, or empty on its usual day. */
export function writeNextInvoice(
  services: Needs,
  database: string,
  contract: StoredContract,
  by: string,
  today = agencyDay(),
): StoredContract {
  const write = writesContractInvoices.get(services);
  const invoice = nextInvoiceOf(contract, agencyLanguage(services, database));
  if (!write || !invoice) return contract;
  const others = billedOfContract.get(services)?.(database, contract.db_id);
  write(database, { ...invoice, due: dueDateOf(contract, by, today) }, by);
  return contractRecords(services).update(database, contract.db_id, behindRests(movedOn(contract, others), today))!;
}

/** Generates the invoices for what a contract that has ended hasn't billed yet. `last` is its last day. */
export function writeLastInvoices(
  services: Needs,
  database: string,
  contract: StoredContract,
  by: string,
  last: Day,
): StoredContract {
  const { status, indeterminate, end_at, duration, value } = contract;
  if (!writesContractInvoices.get(services)) return contract;
  let moved = contract;
  for (let next = endingOn(moved, last); next; next = endingOn(moved, last)) {
    const written = writeNextInvoice(services, database, { ...next, status: 'active' }, by);
    const terms = { status, indeterminate, end_at, duration, value };
    moved = contractRecords(services).update(database, contract.db_id, { ...written, ...terms })!;
  }
  return moved;
}

/** Generates the contract's invoices that are due to be generated. Returns the updated contract. */
export function withDueInvoices(
  services: Needs,
  database: string,
  stored: StoredContract,
  today = agencyDay(),
): StoredContract {
  if (stored.status !== 'active' || !writesContractInvoices.get(services)) return stored;
  return services.db.transaction(() => {
    let contract = stored;
    while (contract.next_invoice_generate_in! <= today && nextInvoiceOf(contract)) {
      // If several months are generated at once, each has the price of its time.
      const written = writeNextInvoice(services, database, contract, '', today);
      contract = readjustContract(services, database, written, today);
    }
    return contract;
  });
}

/** Readjusts prices and generates all invoices whose day has come. Call it before listing invoices. */
export function writeDueContractInvoices(services: Needs, database: string, today = agencyDay()): void {
  readjustContracts(services, database, today);
  services.db.forEach(contractRecords(services).all(database, { invoice_in: { from: '1', to: today } }), (due) =>
    withDueInvoices(services, database, due, today),
  );
}
