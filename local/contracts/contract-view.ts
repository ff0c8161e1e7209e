/*
 * Turns stored contracts into the shape that clients receive. Both public methods pass through one
 * private method, which takes internal fields out, works out the next invoice and joins the
 * contacts and the property from their own records. Contacts are remembered for as long as the
 * view lives, so one view should serve all rows of a call and not be kept beyond it.
 */
import type { Contract, ContractContact } from '#contracts/contract';
import { sumMoney } from '#core/money/money';
import { contactRecords, emailsOf, phonesOf } from '#local/contacts/contact-records';
import { partyOf } from '#local/contacts/party';
import { propertyRecords } from '#local/properties/property-records';
import { PropertyView } from '#local/properties/property-view';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { installmentsBilled } from './billed-terms.ts';
import { shownInstallment, type StoredContract } from './contract-records.ts';
import { nextInvoiceOf } from './contract-invoices.ts';
import { ifActive, inactiveSince } from './contract-rests.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/** Converts contracts for clients. Contacts and properties of several rows are read once. */
export class ContractView {
  readonly #services: Services;
  readonly #database: string;
  readonly #properties: PropertyView;
  /**
   * Keyed by contact id. The payer flag is left out because the same contact may pay in one
   * contract and not in another.
   */
  readonly #contacts = new Map<number, Omit<ContractContact, 'payer'>>();

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#database = call.database;
    // Users who may read contracts see the sold property and its owners, whatever their other rules.
    this.#properties = new PropertyView(services, { ...call, rules: { ...call.rules, admin: true } });
  }

  row(contract: StoredContract): Contract {
    return this.#shown(contract, 'row');
  }

  whole(contract: StoredContract): Contract {
    return this.#shown(contract, 'whole');
  }

  #shown(contract: StoredContract, how: 'row' | 'whole'): Contract {
    const stored = ifActive(contract);
    // The underscored names exist only to keep those fields out of own, which is sent to the
    // client as it is.
    const {
      property_id,
      readjustments: _changes,
      created_by: _by,
      updated_at: _touched,
      rests: _rests,
      ...own
    } = stored;
    // Also for contracts that have ended: the form shows it if the user makes them active again.
    const next = nextInvoiceOf({ ...stored, status: 'active' });
    const inactive_since = inactiveSince(contract);
    const property = property_id ? propertyRecords(this.#services).get(this.#database, property_id) : undefined;
    // Keys after own replace stored ones, so the order matters. A total of 340 with a discount of
    // 15 gives a next_invoice_value of 325; without a next invoice it is 0 and the four dates are
    // null, whatever is stored.
    return {
      ...own,
      db_id: String(stored.db_id),
      next_invoice: '',
      ...(inactive_since !== undefined && { inactive_since }),
      ...(how === 'whole' &&
        stored.contract_type === 'sale' && {
          installments_billed: installmentsBilled(this.#services, this.#database, stored),
        }),
      current_installment: shownInstallment(stored),
      next_invoice_value: next ? sumMoney([next.total, -next.discount]) : 0,
      ...(!next && {
        next_invoice_start_at: null,
        next_invoice_end_at: null,
        next_invoice_due_date: null,
        next_invoice_generate_in: null,
      }),
      contacts: stored.contacts.map(({ id, payer }) => ({ ...this.#contact(id), payer })),
      property: property ? this.#properties[how](property) : null,
    };
  }

  #contact(id: number): Omit<ContractContact, 'payer'> {
    let known = this.#contacts.get(id);
    // A contact that isn't found is remembered too, as the result of #read is an object either
    // way.
    if (!known) this.#contacts.set(id, (known = this.#read(id)));
    return known;
  }

  #read(id: number): Omit<ContractContact, 'payer'> {
    const contact = contactRecords(this.#services).get(this.#database, id);
    // Without a record both lists are empty, and partyOf has only the id to go by.
    const [emails, phone] = contact ? [emailsOf(contact), phonesOf(contact)] : [[], []];
    return { ...partyOf(id, contact), emails, phone };
  }
}
