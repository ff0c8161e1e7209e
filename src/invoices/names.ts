import type { Contact } from '#contacts/contact';
import type { FederalIncomeSegmentEnum } from './federal-income';
import type { Invoice } from './invoice';
import type { NotaFiscal } from './nota-fiscal';

declare module '#core/navigation/names' {
  interface Screens {
    'federal-income': Opens<{ segmentState?: FederalIncomeSegmentEnum }>;
    InvoiceDetailsComponent: Opens<{ invoice: { invoice_id?: RecordKey } }, boolean>;
    InvoiceFormPage: Opens<{ formType?: number }, Invoice>;
    'invoices-page': Opens;
    NotaFiscalFormComponent: Opens<{ notaFiscal?: NotaFiscal }>;
    'notas-fiscais-page': Opens;
  }

  interface Blocks {
    'contact-finances': Shows<{ contact: Contact; contactType: string }>;
  }
}
