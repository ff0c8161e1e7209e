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
    /** A popover to book a payment, by default one of today. Closes with the updated invoice. */
    'invoice-pay-off': Opens<
      {
        invoice: Invoice;
        received?: {
          paid_at: Day;
          value: number;
          account_id?: string | undefined;
          payment_method?: string | undefined;
        };
      },
      Invoice
    >;
    /** Closes with true if the invoice was changed. */
    InvoiceDetailsComponent: Opens<{ invoice: { invoice_id?: RecordKey } }, boolean>;
    /**
     * Edits `invoice`, or copies it if `formType` is Duplicate. Without it, creates one. Closes with the saved invoice.
     */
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
    /** A popover to change fine and interest for that day. Closes with the agreed amount. */
    InvoiceInterestValueComponent: Opens<{ invoice: Invoice; day: Day; value: number }, number>;
    'invoices-page': Opens;
    /**
     * Edits `notaFiscal`, which is read again, or creates one for entries of a contact's account. Closes with true
     * after a change.
     */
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
    /** The invoices of a lease or contract. Reads them again when `refresh` changes. */
    'invoices-list': Shows<{ lease?: Lease; contract?: Contract; refresh?: number }>;
  }
}
