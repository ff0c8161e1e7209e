/*
 * Turns stored leases into what a user sees, as a short row for lists or as a whole lease with its
 * people, property and next invoice. Both forms resolve contacts through one cache in the view, so
 * a contact is loaded once however many leases name it. Amounts that depend on the day, such as
 * the rent in force, the next invoice and its tax lines, are worked out while reading and aren't
 * taken from the record.
 */
import type { ContactLink } from '#contacts/contact';
import { contactRecords, emailsOf, phonesOf, type StoredContact } from '#local/contacts/contact-records';
import { partyOf } from '#local/contacts/party';
import { knownLandlordAccount } from '#local/financial/landlords/landlord-book';
import { propertyRecords } from '#local/properties/property-records';
import { PropertyView } from '#local/properties/property-view';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Lease, LeaseOwner, LeaseParty, LeaseProperty, LeaseSummary } from '#leases/lease';
import { fillLeaseItem } from '#leases/lease-item';
import type { FormerPrice } from '#leases/rent';
import type { StoredLease } from './lease-records.ts';
import { itemsOf } from './billing/items-left.ts';
import { nextInvoiceOf, ownersOf } from './billing/next-invoice.ts';
import { withPresentRent } from './billing/readjustment.ts';

type Caller = Pick<Call, 'user' | 'rules' | 'database'>;

/**
 * After a readjustment the lease may already hold the new price while the old one is still in
 * force. If the two differ, this returns the old price and the day of the last readjustment.
 * Without readjustments there is no such day, and the result is null.
 */
function formerPriceOf(lease: StoredLease): FormerPrice | null {
  const [{ value }, until] = [withPresentRent(lease), lease.readjustments.at(-1)?.day];
  return until && value !== lease.value ? { value, until } : null;
}

/**
 * A contact that can't be found still gives a party, with empty lists and no phone, so one missing
 * record doesn't keep a lease from being shown.
 */
function toParty(id: number, contact: StoredContact | undefined): LeaseParty {
  const party = partyOf(id, contact);
  const phones = contact ? phonesOf(contact) : [];
  const emails = contact ? emailsOf(contact) : [];
  return { ...party, contact_type: party.type, emails, phone: phones[0] ?? null, phones };
}

/** Shows leases with their contacts and property to a user. Caches contacts that appear in several rows. */
export class LeaseView {
  readonly #services: Services;
  readonly #call: Caller;
  /**
   * Entries are never renewed, so a view that lives on would show contacts as they were when first
   * read.
   */
  readonly #parties = new Map<number, LeaseParty>();

  constructor(services: Services, call: Caller) {
    this.#services = services;
    this.#call = call;
  }

  row(lease: StoredLease): LeaseSummary {
    const { db_id, code, status, lease_type, source, management_fee, start_at, end_at } = lease;
    const property = lease.property_id
      ? propertyRecords(this.#services).get(this.#call.database, lease.property_id)
      : undefined;
    return {
      db_id: String(db_id),
      code,
      status,
      lease_type,
      source,
      value: withPresentRent(lease).value,
      management_fee,
      start_at,
      end_at,
      tenants: this.#tenants(lease),
      property: property
        ? {
            db_id: String(property.db_id),
            code: property.code,
            address: property.address,
            address_complement: property.address_complement,
            neighborhood: property.neighborhood,
          }
        : null,
    };
  }

  whole(lease: StoredLease): Lease {
    // These fields are internal and are taken out by name. The rest goes to the user, so a new
    // internal field of the stored lease has to be added here.
    const {
      property_id: _property,
      owners: _owners,
      readjustments: _changes,
      tenant_stays: _stays,
      agreed: _agreed,
      added: _added,
      created_by: _by,
      updated_at: _touched,
      ...own
    } = lease;
    const { database } = this.#call;
    // There may be no next invoice, and the fields built from it then become null.
    const next = nextInvoiceOf(this.#services, database, lease);
    // The invoices of a stay are created only when a user asks for them.
    const dates = lease.lease_type === 'vacation_rental' ? undefined : next;
    // The stored fields come first so that the resolved ones below replace them. A stay still gets
    // the invoice's value, though its dates are withheld.
    return {
      ...own,
      former_price: formerPriceOf(lease),
      db_id: String(lease.db_id),
      next_invoice: '',
      next_invoice_value: next?.total ?? null,
      next_invoice_start_at: dates?.start ?? null,
      next_invoice_end_at: dates?.end ?? null,
      next_invoice_due_date: dates?.due ?? null,
      next_invoice_generate_in: dates?.generate_in ?? null,
      items: [
        ...itemsOf(lease),
        ...(next?.federal_income_tax ?? []).map((tax) =>
          fillLeaseItem({ ...tax, behavior: 'credit_tenant_and_charge_landlord' }),
        ),
      ],
      property: this.#property(lease),
      tenants: this.#tenants(lease),
      guarantee: { ...lease.guarantee, sponsors: lease.guarantee.sponsors.map((id) => this.#link(id)) },
      beneficiaries: lease.beneficiaries.map(({ id, percent, bank_account, split_pix }) => {
        // The lease holds only the account's id. If the contact no longer has that account,
        // `bank_data` becomes null while the share stays.
        const account = contactRecords(this.#services)
          .get(database, id)
          ?.bank_data.find((one) => one.id === bank_account);
        return { ...this.#party(id), percent, bank_data: account ?? null, split_pix };
      }),
    };
  }

  #tenants({ tenants }: StoredLease): Lease['tenants'] {
    return tenants.map(({ id, payer }) => ({ ...this.#party(id), payer }));
  }

  #party(id: number): LeaseParty {
    let party = this.#parties.get(id);
    // Unknown contacts are cached as well, since `toParty` returns an object for them too.
    if (!party)
      this.#parties.set(id, (party = toParty(id, contactRecords(this.#services).get(this.#call.database, id))));
    return party;
  }

  /**
   * The form for links expects the same id under two names.
   */
  #link(id: number): ContactLink & { email: string } {
    const { db_id, type, code, name, fullname, profile_image_url, email } = this.#party(id);
    return { contact_id: db_id, db_id, type, code, name, fullname, profile_image_url, email };
  }

  /** Users who may read leases see the whole property with its owners, whatever their rights on properties are. */
  #property(lease: StoredLease): LeaseProperty | null {
    const { database } = this.#call;
    const stored = lease.property_id ? propertyRecords(this.#services).get(database, lease.property_id) : undefined;
    if (!stored) return null;
    // The raised rights apply to a copy of the call that only this property view receives; `#call`
    // itself stays as it is.
    const property = new PropertyView(this.#services, {
      ...this.#call,
      rules: { ...this.#call.rules, admin: true },
    }).whole(stored);
    // Asks for the landlords of this lease, who can differ from the property's present owners once
    // the lease has ended.
    const owners = ownersOf(this.#services, database, lease).map(({ id, percentage }): LeaseOwner => {
      const account = knownLandlordAccount(this.#services, database, id);
      return {
        ...this.#party(id),
        id: String(id),
        db_key: String(id),
        rate: '0',
        percentage,
        landlord_account_id: account ? String(account.db_id) : null,
      };
    });
    // The order matters: the lease's landlords have to replace the owners that the property view
    // has filled in.
    return { ...property, owners };
  }
}
