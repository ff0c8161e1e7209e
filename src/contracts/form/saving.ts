import type { Day } from '#core/dates/day';
import { findRefusal } from '#core/requests/find-refusal';
import { differ } from '#core/utils/differ';
import { editedOver } from '#core/utils/edited-over';
import type { Clash } from '#core/utils/merged-lines';
import { pick } from '#core/utils/pick';
import { isKept } from '#leases/inputs/items/item-rules';
import { withPayerOf } from '#leases/inputs/parties/parties';
import type { Contract, ContractItem } from '../contract';
import { ContractNextInvoiceEnum, isOver } from '../contract-enums';
import { hasNewEnd, lastDayWhenEnded, owedAtEnd } from '../last-invoices';
import { beginsInTerm } from '../next-invoice';
import { contractRefusals } from '../server-refusals';
import { billedPart, edit } from './contract-edits';
import { declined } from './invoice-dates';

/** Whether the next invoice is due to be generated, so that saving asks about it. */
export function asksAboutInvoice(contract: Contract, today: Day): boolean {
  const day = contract.next_invoice_generate_in;
  return !!day && day <= today && !isOver(contract) && beginsInTerm(contract);
}

/** The last day of a contract that this save ends. New ones may be entered as ended already. */
function lastDayIfEnded(contract: Contract, before: Contract, today: Day): Day | undefined {
  const ends = before.db_id && isOver(contract) && !isOver(before);
  return ends ? (contract.inactive_since ?? lastDayWhenEnded(contract, before, today)) : undefined;
}

/** The amount that a contract hasn't billed yet, if this save ends it. */
export function owedByEnding(contract: Contract, before: Contract, today: Day): number {
  const last = lastDayIfEnded(contract, before, today);
  return last === undefined ? 0 : owedAtEnd(contract, last, billedPart(before, contract));
}

/** The end to come of an ended contract, if this save leaves days until then unbilled. */
export function endNotBilled(contract: Contract, before: Contract, today: Day): Day | undefined {
  const { contract_type, indeterminate, end_at } = contract;
  const ends = before.db_id && isOver(contract) && (!isOver(before) || hasNewEnd(contract, before));
  if (!ends || contract_type === 'sale' || indeterminate || end_at <= today) return undefined;
  const owed = owedAtEnd(contract, end_at, billedPart(before, contract));
  return owed > owedByEnding(contract, before, today) ? end_at : undefined;
}

/** These fields depend on each other, so they can't be merged one by one. */
const TERMS = [
  'contract_type',
  'property',
  'start_at',
  'end_at',
  'duration',
  'indeterminate',
  'value',
  'monthly_value',
  'former_price',
  'daily_value',
  'in_progress',
  'initial_value',
  'current_installment',
  'last_annual_readjustment_at',
  'due_day',
  'billing_mode',
  'proportional_in_next_invoice',
  'next_invoice_start_at',
  'next_invoice_end_at',
  'next_invoice_due_date',
  'next_invoice_generate_in',
] as const satisfies readonly (keyof Contract)[];

/**
 * Merges the user's edits into the latest stored contract `now`, which a colleague may have changed since the form was
 * opened. If both have changed the terms, the user's `steps` are repeated on the colleague's terms. `clashes` gets the
 * lines and values that both have changed.
 */
export function onTopOf(
  now: Contract,
  edited: Contract,
  opened: Contract,
  { steps, today }: { steps: readonly Partial<Contract>[]; today: Day },
  clashes: Clash[] = [],
): Contract {
  const changesTerms = (contract: Contract): boolean => TERMS.some((name) => differ(contract[name], opened[name]));
  // An invoice may have counted on an installment that the user has left as it was.
  const { current_installment } = edited.current_installment === opened.current_installment ? now : edited;
  const repeat = (contract: Contract, step: Partial<Contract>): Contract => {
    const changes = 'current_installment' in step ? { ...step, current_installment } : step;
    return edit(contract, changes, today, billedPart(now, contract));
  };
  const repeated = (): Contract => steps.reduce(repeat, now);
  const terms = !changesTerms(edited) ? now : changesTerms(now) ? repeated() : edited;
  const found: Clash[] = [];
  const counted = (contract: Contract): Contract => ({
    ...contract,
    items: contract.items.map((item) => withCountOf(now, item, opened)),
  });
  const merged = editedOver(counted(edited), counted(opened), now, found);
  // Most terms follow from others.
  const isEdited = (member: string): boolean =>
    !(TERMS as readonly string[]).includes(member) || steps.some((changes) => member in changes);
  clashes.push(...found.filter((clash) => typeof clash === 'string' || !('member' in clash) || isEdited(clash.member)));
  return {
    ...merged,
    ...pick(terms, TERMS),
    // Also follows the status, so the steps don't name it.
    ...(edited.indeterminate !== opened.indeterminate && { indeterminate: edited.indeterminate }),
    next_invoice_value: terms.next_invoice_value,
    contacts: withPayerOf(merged.contacts, edited.contacts, opened.contacts, now.contacts),
  };
}

const sameItem = ({ items }: Contract, { db_id }: ContractItem): ContractItem | undefined =>
  db_id ? items.find((item) => item.db_id === db_id) : undefined;

/** Invoices that were generated since the form was opened have counted a repeated item on. */
function withCountOf(now: Contract, item: ContractItem, opened: Contract): ContractItem {
  const [latest, before] = [sameItem(now, item), sameItem(opened, item)];
  const counted = latest && before?.repeat_index === item.repeat_index;
  return counted ? { ...item, repeat_index: latest.repeat_index } : item;
}

/** Whether an invoice has charged an item for the last time while the user was editing it. */
export function editsBilledItem(now: Contract, edited: Contract, opened: Contract): boolean {
  const invoiced = now.next_invoice_start_at !== opened.next_invoice_start_at;
  return invoiced && edited.items.some((item) => item.action === 'PUT' && !sameItem(now, item));
}

/** The contract as it is sent. `generate` is the answer to the question about the next invoice, if it was asked. */
export function toSent(contract: Contract, today: Day, generate?: boolean): Contract {
  const sent = {
    ...contract,
    // A new contract is a sale until the user chooses a type, but the form keeps that it runs on.
    ...(contract.contract_type === 'sale' && { indeterminate: false }),
    ...(generate && { next_invoice: ContractNextInvoiceEnum.GenerateNow }),
    ...(generate === false && { next_invoice: ContractNextInvoiceEnum.NotGenerate, ...declined(contract, today) }),
  };
  return { ...sent, items: sent.db_id ? sent.items : sent.items.filter(isKept) };
}

/** The agency's parameters preset these fields. */
const CHARGES = [
  'interest_percent_late_payment',
  'fine_percent_late_payment',
  'next_invoice_generate_days_before',
] as const satisfies readonly (keyof Contract)[];

/**
 * A new contract is sent without a list of items until it has one. If the agency's parameters couldn't be read, pass the
 * user's `steps`: charges that the user hasn't typed are left out, and the server fills them in.
 */
export function toCreated(contract: Contract, steps?: readonly Partial<Contract>[]): Partial<Contract> {
  const unset = steps ? CHARGES.filter((name) => !steps.some((changes) => name in changes)) : [];
  const absent = [...unset, ...(contract.items.length ? [] : ['items'])];
  return Object.fromEntries(Object.entries(contract).filter(([name]) => !absent.includes(name)));
}

const REFUSALS = {
  monthlyValueMissing: 'monthly_value_error',
  dailyValueMissing: 'daily_value_error',
  contractValueMissing: 'contract_total_value_error',
  partyMissing: 'contract_contact_error',
  endsBeforeStart: 'contract_date_error',
  soldHomeMissing: 'contract_sale_property_error',
  noFurtherInvoices: 'contract_no_further_invoices',
  contactNotFound: 'contact_not_found',
};

/** The translation key for a refusal of the server, or undefined if the refusal is unknown. */
export function messageErrorHandler(message: string, { contract_type }: Contract): string | undefined {
  const key = findRefusal(message, contractRefusals, REFUSALS, { exact: true });
  return key === 'contract_total_value_error' && contract_type === 'sale' ? 'contract_sale_value_error' : key;
}
