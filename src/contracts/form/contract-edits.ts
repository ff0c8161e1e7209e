import { addDays, type Day, daysBetween, monthsBetween, readDay } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { type Contract, fillContract, newContract } from '../contract';
import { isOver } from '../contract-enums';
import type { BilledPart } from '../last-invoices';
import { endFrom, isLastDay, isProportional, monthsOn, nextInvoiceValue } from '../next-invoice';
import { firstInstallment, firstInvoice, generationDay, movedDueDate, withReference } from './invoice-dates';

const LONGEST_DURATION = 1000;

const NOTHING_BILLED: BilledPart = { count: 0, sum: 0 };

/** The billed installments of a stored sale. The user may have corrected their number in the form. */
export function billedPart(stored: Contract, { current_installment: current } = stored): BilledPart {
  const { contract_type, has_invoice, value, monthly_value, duration } = stored;
  if (contract_type !== 'sale' || !has_invoice) return NOTHING_BILLED;
  const allBilled = !stored.next_invoice_due_date && !isOver(stored);
  const before = Math.max(current, 1) - 1;
  const isCorrected = current !== stored.current_installment;
  const count = isCorrected ? before : (stored.installments_billed ?? (allBilled ? duration : before));
  return { count, sum: toCents(value - monthly_value * (duration - count)) };
}

type Differs = (...fields: (keyof Contract)[]) => boolean;

/** Applies the user's changes and updates all fields that depend on them. */
export function edit(before: Contract, changes: Partial<Contract>, today: Day, billed = NOTHING_BILLED): Contract {
  let contract = { ...before, ...changes };
  const differs: Differs = (...fields) => fields.some((field) => contract[field] !== before[field]);
  const follow = (more: Partial<Contract>): void => void (contract = { ...contract, ...more });

  if (differs('contract_type')) follow(newType(contract));
  follow(typeRules(contract));
  follow(term(contract, differs));
  if (!contract.db_id && differs('start_at')) follow({ last_annual_readjustment_at: contract.start_at });
  follow(askingPrice(contract, before));
  follow(amounts(contract, differs, billed));
  // A new price counts from the next invoice on.
  if (differs('monthly_value') && contract.former_price) follow({ former_price: null });
  if (!('next_invoice_due_date' in changes)) follow(nextDates(contract, before, differs, today));
  // Follows the terms until the user chooses another installment.
  if (!contract.db_id && !differs('current_installment') && before.current_installment === firstInstallment(before))
    follow({ current_installment: firstInstallment(contract) });
  const newDay = differs('next_invoice_due_date', 'billing_mode', 'next_invoice_generate_days_before');
  if (newDay && !('next_invoice_generate_in' in changes))
    follow({ next_invoice_generate_in: generationDay(contract, today) });
  return { ...contract, next_invoice_value: nextInvoiceValue(contract) };
}

/** Another type has other prices, so start over. */
function newType({ contract_type }: Contract): Partial<Contract> {
  const nota_fiscal = contract_type !== 'sale';
  const duration = contract_type === 'daily_signature' ? 30 : 12;
  const term = { duration, ...(contract_type !== 'monthly_signature' && { indeterminate: false }) };
  return { ...term, value: 0, monthly_value: 0, daily_value: 0, nota_fiscal };
}

/** Resets fields that the type doesn't have, and switches that other fields rule out. */
function typeRules(contract: Contract): Partial<Contract> {
  const { contract_type, has_invoice, nota_fiscal, in_progress } = contract;
  const beginsHere = !has_invoice && !(in_progress && contract_type === 'sale');
  const whole = !has_invoice && !isProportional({ ...contract, billing_mode: 'normal' });
  return {
    duration: Math.min(contract.duration, LONGEST_DURATION),
    ...(contract_type !== 'sale' && { property: null }),
    ...(contract_type !== 'monthly_signature' && { proportional_in_next_invoice: false }),
    ...(contract_type === 'daily_signature' ? { in_progress: false, monthly_value: 0 } : { daily_value: 0 }),
    // The field is hidden now, and an old number would shorten the contract.
    ...(beginsHere && { current_installment: 1 }),
    ...(whole && contract.start_at && { proportional_in_next_invoice: false }),
    ...(!nota_fiscal && { send_nota_fiscal_in_invoice_create: false }),
  };
}

/** The start that belongs to an end. */
const startFrom = ({ contract_type, duration }: Contract, end: Day): Day =>
  contract_type === 'daily_signature' ? addDays(end, -duration) : monthsOn(end, -duration);

/** The duration that reaches from a start to an end. A part of a month counts as a month. */
function durationUntil({ contract_type, start_at: start }: Contract, end: Day): number {
  if (contract_type === 'daily_signature') return daysBetween(start, end);
  const months = monthsBetween(start, end);
  return monthsOn(start, months) < end ? months + 1 : months;
}

/**
 * Keeps the duration: a new end moves the start, any other change moves the end. Nothing moves while a date is
 * incomplete. A stored contract keeps its start, so a new end changes its duration.
 */
function term(contract: Contract, differs: Differs): Partial<Contract> {
  const { db_id, start_at, end_at } = contract;
  if (!differs('end_at'))
    return start_at && differs('start_at', 'duration', 'contract_type') ? { end_at: endFrom(contract, start_at) } : {};
  if (!end_at) return {};
  if (!start_at || !db_id) return { start_at: startFrom(contract, end_at) };
  return end_at < start_at ? {} : { duration: durationUntil(contract, end_at) };
}

/**
 * Takes the property's price. The property is set again once its owners have been read; a price typed meanwhile stays.
 */
function askingPrice({ db_id, property }: Contract, { property: former }: Contract): Partial<Contract> {
  const known = property?.db_id === former?.db_id && (property?.sale_value ?? 0) === (former?.sale_value ?? 0);
  return db_id || !property || known ? {} : { value: property.sale_value ?? 0 };
}

/** Keeps total and price consistent. When the duration changes, a sale keeps its total, other contracts their price. */
function amounts(contract: Contract, differs: Differs, billed: BilledPart): Partial<Contract> {
  const { contract_type, value, duration } = contract;
  const price = contract_type === 'daily_signature' ? 'daily_value' : 'monthly_value';
  const open = duration - billed.count;
  if (open <= 0 || !differs(price, 'value', 'duration')) return {};
  const totalStands = !differs(price) && (differs('value') || (contract_type === 'sale' && value > 0));
  return totalStands
    ? { [price]: Math.max(value - billed.sum, 0) / open }
    : { value: billed.sum + contract[price] * open };
}

function nextDates(contract: Contract, before: Contract, differs: Differs, today: Day): Partial<Contract> {
  const { next_invoice_start_at: start, next_invoice_end_at: end, next_invoice_due_date: due } = contract;
  const newDueDay = differs('due_day', 'billing_mode');
  // Of a contract that was running before, the user may have said that the former period was billed elsewhere.
  const runs = contract.in_progress && !!contract.start_at && !differs('in_progress', 'contract_type', 'start_at');
  const keepsPeriod = runs && (!!contract.db_id || start !== firstInvoice(before, today)[0]);
  if (contract.has_invoice || keepsPeriod)
    return newDueDay && start && end && due
      ? { next_invoice_due_date: movedDueDate(contract, [start, end, due], today) }
      : {};
  const daily = contract.contract_type === 'daily_signature';
  const newTerms =
    newDueDay ||
    differs('contract_type', 'start_at', 'in_progress', 'proportional_in_next_invoice') ||
    (daily && differs('end_at'));
  return newTerms && contract.start_at && (contract.end_at || !daily)
    ? withReference(firstInvoice(contract, today))
    : {};
}

function withFirstInvoice(contract: Contract, today: Day): Contract {
  const dated = { ...contract, ...withReference(firstInvoice(contract, today)) };
  return { ...dated, next_invoice_generate_in: generationDay(dated, today) };
}

export const toCreate = (accountType: string, today: Day): Contract =>
  withFirstInvoice(newContract(accountType, today), today);

/** Prepares a stored contract for the form. The dates of the next invoice stay as stored. */
export function toEdit(stored: Contract, today: Day): Contract {
  const contract = fillContract(stored);
  const [start_at, end_at] = [readDay(contract.start_at) ?? '', readDay(contract.end_at)];
  const follows = !end_at || end_at === start_at;
  const opened: Contract = {
    ...contract,
    start_at,
    end_at: start_at && follows ? endFrom(contract, start_at) : end_at!,
    due_day: isLastDay(String(contract.due_day)) ? 'last_day_of_the_month' : String(contract.due_day),
    ...(contract.in_progress && !contract.initial_value && { initial_value: contract.value }),
  };
  // Contracts that ended without an invoice have no dates, but need them if the user activates them again.
  const isDated = opened.has_invoice || !!opened.next_invoice_due_date || !start_at;
  const dated = isDated ? opened : withFirstInvoice(opened, today);
  return dated.next_invoice_due_date ? { ...dated, next_invoice_value: nextInvoiceValue(dated) } : dated;
}
