/*
 * Lists the screens and blocks of the invoices area, each with a name and a function that loads
 * its component. The dynamic imports run when `load` is called, so listing a component here
 * doesn't load its code. Some screens also have an `address`; the others are known by name alone.
 */
import type { Area } from '#core/navigation/area';

export const invoices: Area = {
  screens: [
    {
      name: 'invoices-page',
      address: 'invoices',
      load: () => import('./list/invoices.page').then((m) => m.InvoicesPage),
    },
    { name: 'InvoiceFormPage', load: () => import('./form/invoice-form.page').then((m) => m.InvoiceFormPage) },
    {
      name: 'InvoiceDetailsComponent',
      load: () => import('./details/invoice-details.component').then((m) => m.InvoiceDetailsComponent),
    },
    {
      name: 'invoice-pay-off',
      load: () => import('./details/invoice-pay-off.component').then((m) => m.InvoicePayOffComponent),
    },
    {
      name: 'InvoiceInterestValueComponent',
      load: () => import('./details/invoice-interest-value.component').then((m) => m.InvoiceInterestValueComponent),
    },
    {
      name: 'notas-fiscais-page',
      address: 'financial/notas-fiscais',
      // The address starts with "financial", although the page's code belongs to the invoices.
      load: () => import('./notas/notas-fiscais.page').then((m) => m.NotasFiscaisPage),
    },
    {
      name: 'NotaFiscalFormComponent',
      // `openNotaFiscal` opens the form by this name, so the two must be changed together.
      load: () => import('./notas/nota-fiscal-form.component').then((m) => m.NotaFiscalFormComponent),
    },
    {
      name: 'federal-income',
      address: 'federal-income',
      load: () => import('./federal/federal-income.page').then((m) => m.FederalIncomePage),
    },
  ],
  blocks: [
    {
      name: 'invoices-list',
      load: () => import('./list/invoices-list.component').then((m) => m.InvoicesListComponent),
    },
    {
      name: 'contact-finances',
      load: () => import('./contact/contact-finances.component').then((m) => m.ContactFinancesComponent),
    },
  ],
};
