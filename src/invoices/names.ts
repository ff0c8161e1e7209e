import type { Contact } from '#contacts/contact';
import type { Contract } from '#contracts/contract';
import type { Lease } from '#leases/lease';
import type { FederalIncomeSegmentEnum } from './federal-income';
import type { Invoice } from './invoice';
import type { NotaFiscal } from './nota-fiscal';

declare module '#core/navigation/names' {
  interface Screens {
    'federal-income': Opens<{ segmentState?: FederalIncomeSegmentEnum }>;
    InvoiceDetailsComponent: Opens<{ invoice: { invoice_id?: RecordKey } }, boolean>;
    InvoiceFormPage: Opens<{ formType?: number; lease?: Lease; contract?: Contract; bailInvoice?: boolean }, Invoice>;
    'invoices-page': Opens;
    NotaFiscalFormComponent: Opens<{ notaFiscal?: NotaFiscal }>;
    'notas-fiscais-page': Opens;
  }

  interface Blocks {
    'contact-finances': Shows<{ contact: Contact; contactType: string }>;
    /** The invoices of one lease or contract. It reads them again when `refresh` changes. */
    'invoices-list': Shows<{ lease?: Lease; contract?: Contract; refresh?: number }>;
  }
}
