import { afterNextInvoice, firstReference, lastBilledDay, periodValue } from '#contracts/next-invoice';
import { addDays, type Day } from '#core/dates/day';
import { sumMoney, toCents } from '#core/money/money';
import { agencyDay, writtenDay } from '#local/settings/agency-day';
import { rentOn } from '#local/leases/billing/readjustment';
import type { Services } from '#local/services';
import { agencyLanguage } from '#local/settings/parameters';
import { contractRecords, hasMore, RUNNING, type StoredContract, type StoredContractItem } from './contract-records.ts';
import { readjustContract, readjustContracts } from './contract-readjustment.ts';
import { type BilledTerms, nextTerms, recounted } from './billed-terms.ts';
import { billedOfContract, writesContractInvoices } from './contract-hooks.ts';

type Needs = Pick<Services, 'db' | 'documents'>;

/** An invoice that a contract asks for. */
export interface ContractInvoice extends Pick<
  StoredContract,
  'property_id' | 'receipt_method' | 'nota_fiscal' | 'include_in_dimob'
> {
  contract: { db_id: number; code: string; terms: BilledTerms };
  /** The key of the contact who pays. */
  payer: number | null;
  description: string;
  /** What it bills, when it falls due, and the day on which it is written. */
  start: Day;
  end: Day;
  due: Day;
  generate_in: Day;
  /** Of the contract itself: a month, an installment, or all days. */
  value: number;
  /** What comes on top. */
  items: StoredContractItem[];
  /** What the customer pays, and how much less until the due date. */
  total: number;
  discount: number;
  /** For late payment: once, and for each day; 0 where the contract charges none. */
  fine_percent: number;
  interest_percent: number;
  send_nota_fiscal: boolean;
  /** Whether the customer gets it by itself. */
  send_by_email: boolean;
  send_by_whatsapp: boolean;
}

function describe(contract: StoredContract, start: Day, end: Day, language: string): string {
  const { contract_type, duration, current_installment } = contract;
  const [from, to, daily] = [writtenDay(start), writtenDay(end), contract_type === 'daily_signature'];
  if (language.startsWith('en')) {
    if (contract_type === 'sale') return `Installment ${current_installment} of ${duration}`;
    return `${daily ? 'Daily' : 'Monthly'} fee from ${from} to ${to}`;
  }
  if (contract_type === 'sale') return `Parcela ${current_installment} de ${duration}`;
  return `${daily ? 'Diárias' : 'Mensalidade'} de ${from} a ${to}`;
}

/** The invoice that comes next for a contract; nothing for those that have no more. Where a contract rests, it waits. */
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

/** What a contract's first invoice is for: all days of a daily contract, or its first month. */
export function firstPeriodOf({
  contract_type,
  start_at,
  end_at,
}: Pick<StoredContract, 'contract_type' | 'start_at' | 'end_at'>): ReturnType<typeof firstReference> {
  if (contract_type !== 'daily_signature') return firstReference(start_at);
  return { next_invoice_start_at: start_at, next_invoice_end_at: end_at, next_invoice_due_date: end_at };
}

/** The invoices that a contract has had, the newest first, as its terms would have them. */
export function pastInvoicesOf(contract: StoredContract, count = Infinity): ContractInvoice[] {
  const { has_invoice, next_invoice_start_at: until } = contract;
  if (!has_invoice || !until) return [];
  const states: StoredContract[] = [];
  const unbilled = { status: 'active', has_invoice: false, current_installment: 1 } as const;
  let state: StoredContract = { ...contract, ...unbilled, ...firstPeriodOf(contract), next_invoice_generate_in: null };
  for (; state.next_invoice_start_at! < until; state = afterNextInvoice(state)) states.push(state);
  // One that was running already when it was entered has no earlier invoices here.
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

/** A contract as it goes on once its next invoice exists beside others. */
export function movedOn(contract: StoredContract, others: readonly BilledTerms[] = []): StoredContract {
  const terms = nextTerms(contract);
  return recounted(contract, terms, [...others, terms]);
}

/** Writes a contract's next invoice, where somebody keeps invoices. It can't be late before the customer knows it. */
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
  write(database, { ...invoice, due: invoice.due < today ? today : invoice.due }, by);
  return contractRecords(services).update(database, contract.db_id, movedOn(contract, others))!;
}

/** Writes the invoices of one contract whose day has come, and gives it as it stands then. */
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
      // Each of several months that are written at once has the price of its time.
      const written = writeNextInvoice(services, database, contract, '', today);
      contract = readjustContract(services, database, written, today);
    }
    return contract;
  });
}

/** Lets values follow their indexes and writes every invoice whose day has come. Whoever lists invoices calls it first. */
export function writeDueContractInvoices(services: Needs, database: string, today = agencyDay()): void {
  readjustContracts(services, database, today);
  services.db.forEach(contractRecords(services).all(database, { invoice_in: { from: '1', to: today } }), (due) =>
    withDueInvoices(services, database, due, today),
  );
}
