/*
 * Converts a stored invoice to the object that the client reads, with its status and amounts as of
 * today. `whole` copies the plain fields, then adds what has to be derived: totals, bank slip,
 * contact, property and the landlords' shares. A view keeps its day and the contacts and
 * properties that it has read, so it suits one reply or report; one kept for longer would show
 * outdated data.
 */
import type { Day } from '#core/dates/day';
import { toCents } from '#core/money/money';
import { pick } from '#core/utils/pick';
import type { Invoice, InvoiceContact } from '#invoices/invoice';
import { amountDueOn, receivedFor } from '#invoices/invoice-amounts';
import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
import { agencyDay } from '#local/settings/agency-day';
import { propertyRecords } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { readsOnce } from '#local/store/reads-once';
import { slipOn } from './bank-slips.ts';
import { reversalObstacle } from './invoice-payments.ts';
import { placesOfPaidBills } from './managed-bills.ts';
import {
  earnsDiscount,
  feeOf,
  incomeOf,
  isOpen,
  plainFields,
  statusOn,
  type StoredInvoice,
} from './invoice-records.ts';

/** Converts invoices for the client. Reads each contact and property once. */
export class InvoiceView {
  readonly #services: Pick<Services, 'db'>;
  readonly #database: string;
  /**
   * Fixed when the view is created, so that all invoices of a list are judged by the same day.
   */
  readonly #today: Day = agencyDay();
  readonly #once = readsOnce();

  constructor(services: Pick<Services, 'db'>, database: string) {
    this.#services = services;
    this.#database = database;
  }

  whole(invoice: StoredInvoice): Invoice {
    const plain = pick(invoice, plainFields);
    const [services, database] = [this.#services, this.#database];
    const { db_id, code, contract, payer, property_id, created_at } = invoice;
    // Decides for all shares at once if the discount for timely payment lowers the landlord's
    // income and the fee.
    const inTime = earnsDiscount(invoice);
    return {
      ...plain,
      invoice_id: String(db_id),
      code,
      status: statusOn(invoice, this.#today),
      created_at,
      ...this.#amounts(invoice),
      bank_slip: slipOn(invoice, this.#today),
      // Getters, because they are slow and reports read thousands of invoices without them.
      get reversal_obstacle() {
        return reversalObstacle(services, database, invoice);
      },
      get paid_bills() {
        return placesOfPaidBills(services, database, invoice);
      },
      contact: payer ? this.#once(`contact:${payer}`, () => this.#contact(payer)) : null,
      property: property_id ? this.#once(`property:${property_id}`, () => this.#property(property_id)) : null,
      contract: contract && { db_id: String(contract.db_id), code: contract.code },
      contract_code: contract?.code ?? invoice.lease?.code ?? '',
      onlendings: invoice.shares.map((share) => {
        // An income of 2000 with a fee of 200 gives a total of 1800.
        const [value, fee] = [incomeOf(share, inTime), feeOf(share, inTime)];
        // Shares its key with the payer above, so a payer who is also a landlord is read once. The
        // name is empty if the contact doesn't exist.
        const name = this.#once(`contact:${share.contact}`, () => this.#contact(share.contact))?.name ?? '';
        return {
          landlord_account_id: String(share.account),
          name,
          value,
          fee,
          total: toCents(value - fee),
        };
      }),
    };
  }

  #amounts(invoice: StoredInvoice): Pick<Invoice, 'total_value' | 'interest_value'> {
    // What was received doesn't depend on today, so the figures of a paid invoice stay the same
    // from day to day.
    if (invoice.status === 'paid')
      return {
        total_value: receivedFor(invoice),
        interest_value: invoice.interest_value,
      };
    // Invoices that are neither paid nor open show no late charges, however old they are.
    if (!isOpen(invoice)) return { total_value: invoice.original_value, interest_value: 0 };
    // A total of 950 after a discount of 50 is shown as 1000. A fine of 10 and interest of 2 are
    // shown together as 12.
    const { total, fine, interest, discount } = amountDueOn(invoice, this.#today);
    // Show the total without discount, since the payer may still be late.
    return { total_value: toCents(total + discount), interest_value: toCents(fine + interest) };
  }

  #contact(id: number): InvoiceContact | null {
    const contact = contactRecords(this.#services).get(this.#database, id);
    if (!contact) return null;
    const { code, type, name, profile_image_url } = contact;
    return {
      db_id: String(id),
      code,
      type,
      name,
      email: emailsOf(contact)[0] ?? '',
      phones: phonesOf(contact),
      profile_image_url,
    };
  }

  #property(id: number): Invoice['property'] {
    const home = propertyRecords(this.#services).get(this.#database, id);
    return home
      ? { db_id: String(id), code: home.code, address: home.address, address_complement: home.address_complement ?? '' }
      : null;
  }
}
