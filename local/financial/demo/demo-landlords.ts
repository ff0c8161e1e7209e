/*
 * Gives the demo's landlords bank details and accounts, then books repairs that the agency paid on
 * their behalf. The first loop keeps each landlord's account in the book, and the second finds it
 * there, so a landlord in REPAIRS must also be in BANK_DATA. A repair is an expense from the
 * operating account, and all but the latest are followed by an equal income from the landlord.
 */
import type { Day } from '#core/dates/day';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import type { DemoBook } from '#local/demo/book';
import { homes } from '#local/demo/story';
import type { Services } from '#local/services';
import type { StoredAccount } from '../account-records.ts';
import { firstAccountAt } from '../banks.ts';
import { bookLandlordEntry, landlordAccountOf } from '../landlords/landlord-book.ts';

/** The landlords' bank accounts. */
const BANK_DATA: Record<string, [bank: string, agency: string, account: string]> = {
  helena: ['341', '0367', '20418-9'],
  otavio: ['237', '1204', '88310-2'],
  marina: ['237', '1204', '90177-5'],
  ipe: ['033', '0721', '13002290-4'],
};

/** Repairs that the agency has paid for a landlord, and the refunds. */
const REPAIRS: [landlord: string, home: string, description: string, value: number, day: (book: DemoBook) => Day][] = [
  ['helena', 'pinheiros', 'Troca do registro do banheiro', 380, (book) => book.monthDay(-5, 14)],
  ['ipe', 'paulista', 'Revisão do aquecedor', 460, (book) => book.monthDay(-4, 9)],
  ['otavio', 'bela-vista', 'Reparo da fechadura', 210, (book) => book.monthDay(-2, 19)],
  ['ipe', 'vila-madalena', 'Pintura da fachada', 2_850, (book) => book.monthDay(-1, 12)],
  ['otavio', 'bela-vista', 'Troca do chuveiro elétrico', 295, (book) => book.day(-2)],
  ['helena', 'pinheiros', 'Revisão do ar-condicionado', 340, (book) => book.day(12)],
];

/** Creates the landlords' accounts. Rents are added with the leases. */
export function writeDemoLandlords(services: Services, database: string, book: DemoBook): void {
  const contact = (key: string): StoredContact => book.find<StoredContact>('contact', key);
  for (const [key, [bank, agency, account]] of Object.entries(BANK_DATA)) {
    const { db_id, bank_data, pix, values } = contact(key);
    // The CPF comes first, and the CNPJ is used only if the contact has no CPF value.
    const pixKey = {
      pix_key: String(values['cpf'] ?? values['cnpj']),
      pix_key_type: 'cpf_cnpj',
      default: true,
    } as const;
    // Fills in only what is empty. When a list already has entries, the condition is false,
    // spreading it adds nothing, and the contact keeps its own data.
    contactRecords(services).update(database, db_id, {
      ...(!bank_data.length && { bank_data: [firstAccountAt(bank, agency, account)] }),
      ...(!pix.length && { pix: [pixKey] }),
    });
    // Kept under the same key as the contact, so one landlord key finds both records.
    book.keep('landlord_account', key, landlordAccountOf(services, database, db_id));
  }

  const operating = book.find<StoredAccount>('financial_account', 'operating').db_id;
  const provider = contact('chaves');
  const chaves = { db_id: String(provider.db_id), type: provider.type, name: provider.name };
  for (const [key, homeKey, description, value, day] of REPAIRS) {
    // The home key has to exist in the story's homes, because its address is read without a check.
    const { address, complement } = homes.find((home) => home.key === homeKey)!;
    const { db_id: landlord, name, type } = contact(key);
    const account = book.find('landlord_account', key).db_id;
    // Shared by the repair and its refund, so both carry the same value, property and creation
    // time.
    const what = {
      description,
      value,
      property_address: `${address} - ${complement}`,
      ...propertyOf(book, homeKey),
      created_at: book.written(day(book), '10:00'),
    };
    const managed = { category: 'Administração de terceiros', subcategory: 'Despesas administradas' };
    // The entry belongs to the landlord's account, but the money leaves the agency's operating
    // account. The contact is the provider who did the work, not the landlord.
    bookLandlordEntry(services, database, account, {
      transaction_type: 'expense',
      ...what,
      ...managed,
      paid_at: day(book),
      contact: chaves,
      debit: operating,
    });
    // The latest repairs haven't been refunded yet.
    if (day(book) > book.day(-7)) continue;
    // Reached only by repairs at least seven days old; those dated two days ago and twelve days
    // ahead stop before. The lock repair of 210 gets an income of 210 on the same day, which
    // brings the operating account back to where it was. Fields given after the spread replace the
    // repair's description.
    const refund = {
      ...what,
      description: `Reembolso: ${description}`,
      category: 'Locação',
      subcategory: 'Reembolso de despesas',
    };
    const payer = { db_id: String(landlord), type, name };
    bookLandlordEntry(services, database, account, {
      transaction_type: 'income',
      ...refund,
      paid_at: day(book),
      contact: payer,
      credit: operating,
    });
  }
}

/** Links the entry to its property, if the demo's properties exist already. */
function propertyOf(book: DemoBook, key: string): { property_id?: string; property_code?: string } {
  // Asks whether there are properties at all, not whether this one exists. Without them the entry
  // still has its address and simply lacks the link.
  if (!book.all('property').length) return {};
  const { db_id, code } = book.find('property', key);
  return { property_id: String(db_id), property_code: code };
}
