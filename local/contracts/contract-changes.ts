import { randomUUID } from 'node:crypto';
import {
  type Contract,
  type ContractInsurance,
  type ContractItem,
  fillContract,
  WITHOUT_READJUSTMENT,
} from '#contracts/contract';
import { contractStatuses, contractTypes } from '#contracts/contract-enums';
import { dueDateAfter } from '#contracts/next-invoice';
import { addDays, type Day, readDay } from '#core/dates/day';
import { pick } from '#core/utils/pick';
import { agencyDay } from '#local/settings/agency-day';
import { readjustmentIndexes } from '#local/leases/billing/readjustment';
import { refuse } from '#local/refusal';
import { withEntries } from '#local/rest/sent-entries';
import { refuseField } from '#local/rest/shapes';
import { plainFields, shownInstallment, type StoredContract, type StoredContractItem } from './contract-records.ts';
import { firstPeriodOf } from './contract-invoices.ts';

type Plain = (typeof plainFields)[number];
type Next = ReturnType<typeof firstPeriodOf> & Pick<StoredContract, 'next_invoice_generate_in'>;

const day = (field: string): Day => readDay(field) ?? refuse(400, 'Invalid date');

/** The fields to store. Clients send the whole contract without its empty fields. */
export function contentOf(
  sent: Partial<Contract>,
  before?: StoredContract,
): Pick<StoredContract, Plain | 'contacts' | 'property_id' | 'items' | 'insurances'> {
  const contract = fillContract(sent);
  const { contract_type, status, annual_readjustment, property } = contract;
  if (!contractTypes.includes(contract_type) || !contractStatuses.includes(status)) refuse(400, 'Invalid request');
  if (!/^(0?[1-9]|[12]\d|3[01]|last_day_of\w*)$/.test(String(contract.due_day))) refuseField('due_day');
  const contacts = contract.contacts.map(({ db_id, payer }) => ({ id: Number(db_id), payer: payer === true }));
  return {
    ...pick(contract, plainFields),
    start_at: day(contract.start_at),
    end_at: day(contract.end_at),
    last_annual_readjustment_at: readDay(contract.last_annual_readjustment_at) ?? day(contract.start_at),
    annual_readjustment:
      readjustmentIndexes.find((index) => index.db_id === annual_readjustment?.db_id) ?? WITHOUT_READJUSTMENT,
    ...nextDates(contract, before),
    current_installment: installmentOf(sent, before),
    contacts: [...contacts.filter((contact) => contact.payer), ...contacts.filter((contact) => !contact.payer)],
    property_id: contract_type === 'sale' ? Number(property?.db_id) || null : null,
    items: itemsOf(before?.items ?? [], contract.items, !!before && isOutdated(contract, before)),
    insurances: insurancesOf(before?.insurances ?? [], contract.insurances),
  };
}

/**
 * The installment that the next invoice bills. After the first one, invoices count it on, but the user may correct that
 * of a sale. Without a number it stays as it is. Clients that don't know the last invoice yet would bill it again.
 */
function installmentOf(contract: Partial<Contract>, before?: StoredContract): number {
  const sent = Math.max(contract.current_installment || before?.current_installment || 1, 1);
  if (!before?.has_invoice) return sent;
  const corrects = contract.contract_type === 'sale' && sent !== shownInstallment(before);
  return corrects && !isOutdated(contract, before) ? sent : before.current_installment;
}

/**
 * The dates of the next invoice. After the first invoice, its period must follow the last one. Other dates come from a
 * client that doesn't know the last invoice yet, and are ignored.
 */
function nextDates(contract: Contract, before?: StoredContract): Next {
  const [start = null, end = null, due = null] = [
    contract.next_invoice_start_at,
    contract.next_invoice_end_at,
    contract.next_invoice_due_date,
  ].map(readDay);
  const follows = !before?.has_invoice || start === before.next_invoice_start_at;
  const chosen = start && end && due && follows && start <= end;
  const { next_invoice_start_at, next_invoice_end_at, next_invoice_due_date } = chosen
    ? { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due }
    : before?.has_invoice
      ? before
      : firstPeriodOf(contract);
  const period = { next_invoice_start_at, next_invoice_end_at };
  const days = contract.next_invoice_generate_days_before;
  let date = next_invoice_due_date!;
  if (contract.next_invoice !== 'not_generate') {
    const wished = chosen ? readDay(contract.next_invoice_generate_in) : null;
    return { ...period, next_invoice_due_date: date, next_invoice_generate_in: wished ?? addDays(date, -days) };
  }
  // Skip due dates whose invoice would be generated today: the user has just declined it.
  while (addDays(date, -days) <= agencyDay()) date = dueDateAfter(contract.due_day, date);
  return { ...period, next_invoice_due_date: date, next_invoice_generate_in: addDays(date, -days) };
}

/** Whether an invoice was generated, by a colleague or on its day, since the client read the contract. */
export const isOutdated = (sent: Partial<Contract>, before: StoredContract): boolean =>
  before.has_invoice && !!sent.next_invoice_start_at && sent.next_invoice_start_at < before.next_invoice_start_at!;

/**
 * Applies the action of each item. Items without an action stay unchanged. If the server doesn't have them any more,
 * they have been billed. An outdated client doesn't know how often.
 */
function itemsOf(
  before: readonly StoredContractItem[],
  sent: readonly ContractItem[],
  outdated: boolean,
): StoredContractItem[] {
  const stored = ({ action: _, db_id, ...item }: ContractItem, now?: StoredContractItem): StoredContractItem => {
    const repeat_index = outdated && now ? Math.max(item.repeat_index, now.repeat_index) : item.repeat_index;
    return {
      ...item,
      repeat_index,
      // With another count it is a new item, because existing invoices don't bill its repetitions.
      db_id: db_id && now?.repeat_index === repeat_index ? db_id : randomUUID(),
      value: Number(item.value) || 0,
    };
  };
  return withEntries(before, sent, (one, other) => one.db_id === other.db_id, stored);
}

/** Only the insurer can add, change or remove hired insurances. */
function insurancesOf(before: readonly ContractInsurance[], sent: readonly ContractInsurance[]): ContractInsurance[] {
  const hired = new Map(
    before.filter((insurance) => insurance.insurance_id).map((insurance) => [insurance.insurance_id, insurance]),
  );
  const listed = sent.flatMap(({ action: _, ...insurance }) =>
    insurance.insurance_id ? (hired.get(insurance.insurance_id) ?? []) : insurance,
  );
  return [...listed, ...[...hired.values()].filter((insurance) => !listed.includes(insurance))];
}
