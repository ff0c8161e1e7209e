import type { Contact } from '#contacts/contact';
import type { Contract } from '#contracts/contract';
import type { Day } from '#core/dates/day';
import type { CopyMode } from '#core/utils/enumerations';
import type { LandlordTransaction } from '#financial/landlords/landlord-account';
import type { Lease } from '#leases/lease';
import type { FederalIncomeSegmentEnum } from './federal-income';
import type { Invoice } from './invoice';
import type { NotaFiscal, NotaFiscalAddress } from './nota-fiscal';

declare module '#core/navigation/names' {
  interface Screens {
    'federal-income': Opens<{ segmentState?: FederalIncomeSegmentEnum }>;
    /** A popover. Books the payment, and closes with the invoice as it is then. */
    'invoice-pay-off': Opens<{ invoice: Invoice }, Invoice>;
    /** Closes with true when the invoice was changed. */
    InvoiceDetailsComponent: Opens<{ invoice: { invoice_id?: RecordKey } }, boolean>;
    /** A given invoice is changed, or copied with the `formType` Duplicate. Closes with what was saved. */
    InvoiceFormPage: Opens<
      {
        formType?: CopyMode;
        invoice?: Invoice;
        lease?: Lease;
        contract?: Contract;
        bailInvoice?: boolean;
        anticipate_invoice?: boolean;
      },
      Invoice
    >;
    /** A popover. Closes with what is charged for paying late on that day. */
    InvoiceInterestValueComponent: Opens<{ invoice: Invoice; day: Day; value: number }, number>;
    'invoices-page': Opens;
    /** A stored one, which it reads again; or a new one for a contact's entries. Closes with true after a change. */
    NotaFiscalFormComponent: Opens<
      {
        notaFiscal?: Pick<NotaFiscal, 'db_key'>;
        contact?: { db_id: string; type: 'person' | 'organization'; name: string };
        transactions?: readonly LandlordTransaction[];
        endereco?: Partial<NotaFiscalAddress>;
      },
      boolean
    >;
    'notas-fiscais-page': Opens;
  }

  interface Blocks {
    'contact-finances': Shows<{ contact: Contact; contactType: string }>;
    /** The invoices of one lease or contract. It reads them again when `refresh` changes. */
    'invoices-list': Shows<{ lease?: Lease; contract?: Contract; refresh?: number }>;
  }
}
