/*
 * Converts between a stored invoice and the form's draft, and derives new invoices from leases and
 * contracts. The `of...` functions return partial invoices to spread over a blank or existing one;
 * `toDraft` then adds the switches and item keys, and `toInvoice` removes them and recalculates
 * the sums. `draftFaults` has to pass before an invoice is stored, because `toInvoice` merely
 * asserts that there is a due date. The only state kept here is the counter for item keys.
 */
import type { Contract } from '#contracts/contract';
import { periodValue } from '#contracts/next-invoice';
import { addDays, type Day } from '#core/dates/day';
import { editedOver } from '#core/utils/edited-over';
import type { Clash } from '#core/utils/merged-lines';
import type { Charges } from '#leases/inputs/charge-controls.component';
import { type Fault, faultsOf } from '#leases/inputs/faults';
import { itemFaults, newItem } from '#leases/inputs/items/item-rules';
import { isManaged, kindWithoutLandlords } from '#leases/item-kinds';
import type { Lease, LeaseParty } from '#leases/lease';
import type { LeaseItem } from '#leases/lease-item';
import { fillInvoice, type Invoice, type InvoiceContact, type InvoiceItem, sumsOfItems } from '../invoice';

/** An invoice in the form. Its items have all fields that the editors need, and a key to track them. */
export interface InvoiceDraft
  extends Omit<Invoice, 'items' | 'due_date'>, Pick<Charges, 'fine_charge' | 'interest_charge'> {
  /**
   * Can be null in the form only; `draftFaults` reports that before a save.
   */
  due_date: Day | null;
  items: DraftItem[];
}
export type DraftItem = LeaseItem & Pick<InvoiceItem, 'contract_item'> & { key: number };

type Say = (key: string) => string;

/**
 * Shared by all drafts, so a key doesn't return when another invoice is opened or a draft is
 * converted again.
 */
let nextKey = 0;

/**
 * The key comes after the spread, so even a copy of another draft item gets a key of its own.
 */
export const draftItem = (due: Day, given: Partial<LeaseItem> = {}): DraftItem => ({
  ...newItem(due, given),
  key: nextKey++,
});

/**
 * The switches follow from the percentages: a fine of 2 turns `fine_charge` on, and 0 turns it
 * off.
 */
export function toDraft(invoice: Invoice): InvoiceDraft {
  // An invoice without items gets a blank one, so that the form opens with a line to fill in.
  const items = invoice.items.length ? invoice.items : [{}];
  return {
    ...invoice,
    fine_charge: invoice.fine_percent > 0,
    interest_charge: invoice.interest_percent > 0,
    items: items.map((item) => draftItem(invoice.due_date, item)),
  };
}

/**
 * A percentage counts only while its switch is on: 2 with `fine_charge` off is stored as 0. One
 * item with `include_in_dimob` sets it for the whole invoice, but removing that item doesn't unset
 * it here.
 */
export function toInvoice({ fine_charge, interest_charge, items, due_date, ...invoice }: InvoiceDraft): Invoice {
  return {
    ...invoice,
    ...sumsOfItems(items),
    due_date: due_date!,
    fine_percent: fine_charge ? invoice.fine_percent : 0,
    interest_percent: interest_charge ? invoice.interest_percent : 0,
    include_in_dimob: invoice.include_in_dimob || items.some((item) => item.include_in_dimob),
    items: items.map(toItem),
  };
}

/**
 * Merges the user's edits since `before` into the latest stored invoice, whose sums follow from the merged items.
 * `clashes` gets the items and values that both have changed.
 */
export function overLatest(edited: InvoiceDraft, before: InvoiceDraft, latest: Invoice, clashes: Clash[]): Invoice {
  // The round trip gives the stored items the same fields as the items of the two drafts, so that
  // a difference in shape isn't taken for an edit.
  const now = { ...latest, items: toInvoice(toDraft(latest)).items };
  // Both sides of the comparison get the sums of `before`. If the user raises an item from 100 to
  // 120, only the item counts as edited, and the sums can't clash.
  const own = { ...toInvoice(edited), ...sumsOfItems(before.items) };
  const merged = editedOver(own, toInvoice(before), now, clashes);
  return { ...merged, ...sumsOfItems(merged.items) };
}

/**
 * Picks the fields by name, which drops the key and whatever else the editors hold. Spreading
 * false, 0 or undefined adds no field, so an item without landlords has no `landlords`, and one
 * that isn't managed has none of the fields of a bill.
 */
function toItem(item: DraftItem): InvoiceItem {
  const { description, value, behavior, until_due_date, include_in_dimob, charge_management_fee } = item;
  const { due_date, contact, bar_code, autopay_on_due_date, landlords, covers, contract_item } = item;
  const bill = isManaged(item) && { due_date, contact, bar_code, autopay_on_due_date };
  return {
    description: description.trim(),
    value,
    behavior,
    until_due_date,
    include_in_dimob,
    charge_management_fee,
    ...(landlords.length && { landlords }),
    ...(covers && { covers }),
    ...(contract_item && { contract_item }),
    ...bill,
  };
}

/**
 * Gives parties from different records the same shape. The id becomes a string, and a full name
 * wins over the short one.
 */
export function toPayer(
  party: Partial<Pick<LeaseParty, 'db_id' | 'code' | 'name' | 'fullname' | 'email' | 'profile_image_url'>> & {
    type?: string;
  },
): InvoiceContact {
  const { db_id, code = '', type = 'person', name, fullname, email = '', profile_image_url = null } = party;
  return { db_id: String(db_id), code, type, name: fullname || name || '', email, profile_image_url };
}

/** The terms that an invoice copies from a lease or contract. */
function termsOf(agreement: Lease | Contract): Partial<Invoice> {
  const { db_id, code, address, address_complement } = agreement.property ?? {};
  // A charge that is switched off in the agreement gives 0 percent, so `toDraft` shows its switch
  // as off. Without a property the field is null, not an object with empty texts.
  return {
    property: db_id
      ? { db_id, code: code ?? '', address: address ?? '', address_complement: address_complement ?? '' }
      : null,
    contract_code: agreement.code ?? '',
    receipt_method: agreement.receipt_method,
    fine_percent: agreement.fine_charge ? agreement.fine_percent_late_payment : 0,
    interest_percent: agreement.interest_charge ? agreement.interest_percent_late_payment : 0,
    nota_fiscal: agreement.nota_fiscal,
  };
}

/**
 * `given` comes last, so it can replace the due date, which otherwise is the day after `today`.
 */
export const blankInvoice = (today: Day, given: Partial<Invoice> = {}): Invoice =>
  fillInvoice({ due_date: addDays(today, 1), send_by_email: false, ...given });

export function ofLease(lease: Lease): Partial<Invoice> {
  // If no tenant is marked as payer, the first one pays. Without tenants the contact is null,
  // which `draftFaults` reports.
  const payer = lease.tenants.find((tenant) => tenant.payer) ?? lease.tenants[0];
  // The null for `contract` is needed when this is spread over a draft that was linked to a
  // contract before.
  return {
    ...termsOf(lease),
    lease: { db_id: Number(lease.db_id), code: lease.code! },
    contract: null,
    contact: payer ? toPayer(payer) : null,
    send_by_email: lease.notification.send_invoice_to_tenant,
  };
}

export function ofContract(
  contract: Contract,
  payer = contract.contacts.find((one) => one.payer) ?? contract.contacts[0],
): Partial<Invoice> {
  return {
    ...termsOf(contract),
    lease: null,
    contract: { db_id: contract.db_id!, code: contract.code! },
    contact: payer ? toPayer(payer) : null,
    include_in_dimob: contract.include_in_dimob,
    send_by_email: contract.notification.send_invoice_to_contact,
  };
}

const line = (description: string, value: number, until_due_date = false): InvoiceItem => ({
  description,
  value,
  behavior: kindWithoutLandlords(value),
  until_due_date,
  include_in_dimob: false,
  charge_management_fee: false,
});

/** An invoice for the deposit, which is no income of the agency. Empty if the lease has another guarantee. */
export function ofBail({ guarantee, code }: Lease, say: Say): Partial<Invoice> {
  // Spreading the empty object leaves the lease's invoice as it was.
  if (guarantee.guarantee_type !== 'bail') return {};
  const { value = 0, credit_approval_rate: rate } = guarantee.details;
  // The rate is billed as an amount of its own, not as a percentage of the deposit: 9000 and 80
  // give two lines with these values. A rate of 0 gives no line.
  const items = [
    line(`${say('bail_reference')} ${code}`, value),
    ...(rate ? [line(`${say('credit_approval_rate_reference')} ${code}`, rate)] : []),
  ];
  return { items, bail_invoice: true };
}

/** An invoice for the contract's last installment, billed early. The contract then has one installment less. */
export function ofLastInstallment(contract: Contract, say: Say): Partial<Invoice> {
  const kept = contract.items.filter(({ action }) => action !== 'DELETE');
  // `periodValue` includes the cents that remain when a sale's price is divided.
  const value = contract.contract_type === 'sale' ? periodValue(contract) : contract.monthly_value;
  // Naming the first contact bypasses the search for a marked payer in `ofContract`.
  const terms = ofContract(contract, contract.contacts[0]);
  // The installment comes first, then the kept items, reduced to description, value and
  // `until_due_date`. `contract_item` links a line to its contract item, and is left out for items
  // without an id.
  return {
    ...terms,
    contract: { ...terms.contract!, installment: contract.current_installment },
    anticipate_invoice: true,
    items: [
      line(`${say('invoice_last_installment')} ${contract.code}`, value),
      ...kept.map(({ db_id, ...item }) => ({
        ...line(item.description, item.value, item.until_due_date),
        ...(db_id && { contract_item: db_id }),
      })),
    ],
  };
}

export function draftFaults(draft: InvoiceDraft): Fault[] {
  const { contact, due_date, start_at, end_at, items } = draft;
  const { original_value, discount } = sumsOfItems(items);
  // The order is a priority, because the form shows only the first message: missing basics, then
  // single items, then the total and charges. Items of 100 and -100 are valid one by one, but
  // their total of 0 isn't.
  return [
    ...faultsOf([
      [!contact, 'invoice_error_contact'],
      [!due_date, 'invoice_due_date_missing'],
      [start_at && end_at && end_at < start_at, 'invoice_period_invalid'],
      [!items.length, 'invoice_error_items'],
    ]),
    ...items.flatMap((item) => itemFaults(item, null)),
    ...faultsOf([
      [original_value <= 0 || original_value < discount, 'invoice_total_invalid'],
      [draft.fine_charge && !draft.fine_percent, 'invoice_fine_missing'],
      [draft.interest_charge && !draft.interest_percent, 'invoice_interest_missing'],
    ]),
  ];
}

/** Converts an item for an invoice without landlords, where the sign of the value determines the kind. */
export const withoutLandlords = (item: DraftItem): DraftItem => ({
  ...item,
  behavior: kindWithoutLandlords(item.value),
  charge_management_fee: false,
  landlords: [],
});
