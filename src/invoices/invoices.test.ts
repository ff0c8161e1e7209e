/*
 * Checks the money rules of invoices against worked amounts, then copying, tax withholding and two
 * server calls. Most tests share one set of terms and spread a due date, payments or a status over
 * it, so a change to those terms shifts the expected sums in many places. The amount functions are
 * called directly with a day as text, so the results don't depend on the current date. Only the
 * last test sets up Angular's injector, with an HTTP backend that records requests and sends
 * nothing.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { addDays } from '#core/dates/day';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ENotasService } from './enotas.service';
import { duplicateOf, fillInvoice, fillInvoiceItem, type Invoice, storedInvoice, sumsOfItems } from './invoice';
import { amountDueOn, amountOf, isCovered, isOverdue, lastOverdueDate, openOn, settles } from './invoice-amounts';
import { InvoiceService } from './invoice.service';
import { fillNotaFiscal, netValueOf } from './nota-fiscal';

/**
 * The due date is a Friday on which banks work, so it isn't moved. The fine is 10% of 1000, once;
 * the interest is 0.033% of 1000, or 0.33, for each day.
 */
const terms = { original_value: 1000, discount: 50, due_date: '2026-03-06', fine_percent: 10, interest_percent: 0.033 };

// The discount counts only in time: 1000 - 50 = 950. Five days late it is lost, and 1000 + 100 + 5
// × 0.33 = 1101.65.
it.each([
  ['in time', '2026-03-06', 950],
  ['late, with the fine and five days of interest', '2026-03-11', 1101.65],
])('asks for the amount %s', (_, day, total) => expect(amountDueOn(terms, day).total).toBe(total));

// A value settles the invoice if it is at most 1.00 below the 950 due. More than 950 doesn't count
// as settling, not even by 0.50.
it.each([
  ['the amount with its discount', 950, true],
  ['1.00 less', 949, true],
  ['a little less than that', 948.99, false],
  ['more', 950.5, false],
])('finds the invoice that is settled by %s', (_, value, isSettled) => {
  expect(settles({ ...terms, payments: [] }, '2026-03-06', value)).toBe(isSettled);
});

// The same tolerance of 1.00 applies below the amount, but unlike a single settling value,
// payments that add up to more than 950 still cover the invoice.
it.each([
  [950.5, true],
  [949, true],
  [948.99, false],
])('knows whether part payments of %d cover the amount with its discount', (value, isPaid) => {
  const payments = [{ paid_at: '2026-03-06', value, payment_method: 'Pix', transaction_id: '' }];
  expect(isCovered({ ...terms, payments })).toBe(isPaid);
});

it('charges interest only on what was not paid in time', () => {
  const paid = (paid_at: string, value: number): Invoice['payments'][number] => ({
    paid_at,
    value,
    payment_method: '',
    transaction_id: '',
  });
  const due = (day: string, ...payments: Invoice['payments']): number[] => {
    const { fine, interest } = amountDueOn({ ...terms, payments }, day);
    return [fine, interest, openOn({ ...terms, payments }, day).open];
  };
  // The 900 paid in time leave 100 of the full 1000, as the discount is lost. The fine is 10, and
  // five days of interest are 0.165, rounded to 0.17.
  expect(due('2026-03-11', paid('2026-03-06', 900))).toEqual([10, 0.17, 110.17]);
  // The payment covers the fine of 100 and the interest of 1.65 first, and leaves 600 of the rest open.
  expect(due('2026-03-16', paid('2026-03-11', 501.65))).toEqual([100, 2.64, 600.99]);
  // A payment dated after the day in question doesn't reduce the charges of that day, but is still
  // taken off what is open: 1101.65 - 500 = 601.65.
  expect(due('2026-03-11', paid('2026-03-16', 500))).toEqual([100, 1.65, 601.65]);
});

it.each([
  ['a Saturday', '2026-03-07', '2026-03-09'],
  ['the Saturday before Carnival', '2026-02-14', '2026-02-18'],
  ['Corpus Christi', '2026-06-04', '2026-06-05'],
  ['Christmas, a Friday', '2026-12-25', '2026-12-28'],
  ['31 December, when banks still clear payments', '2026-12-31', '2026-12-31'],
])('lets people pay in time what is due on %s', (_, due_date, last) => {
  const invoice = { ...terms, due_date, status: 'partially_paid' as const };
  // The last day in time and the day after it form the exact border: no fine and not overdue, then
  // at once the full fine of 100.
  const seen = [last, addDays(last, 1)].map((day) => [amountDueOn(invoice, day).fine, isOverdue(invoice, day)]);
  expect(seen).toEqual([
    [0, false],
    [100, true],
  ]);
  // This is the same rule seen from the other side: which due dates are overdue on a given day.
  // Both directions must agree, or a list of overdue invoices would contradict the single invoice.
  expect([lastOverdueDate(last) < due_date, lastOverdueDate(addDays(last, 1)) >= due_date]).toEqual([true, true]);
});

it.each([
  ['as the invoice says', undefined, 2427.39, 2435.4],
  ['not at all', 0, 2100, 2106.93],
  ['with more', 500, 2600, 2608.58],
])('charges the delay before a part payment %s, and later days for the rest', (_, late_charges, then, later) => {
  // By 22 March, 17 days late, the charges are 310 + 17.39, so 3427.39 - 1000 leaves 2427.39. Ten
  // more days on that add 8.01. Agreed charges of 0 or 500 replace the 327.39, and the later
  // interest runs on 2100 or 2600.
  const rent = { ...terms, original_value: 3100, discount: 0, due_date: '2026-03-05' };
  const paid = { paid_at: '2026-03-22', value: 1000, payment_method: '', transaction_id: '' };
  expect(openOn({ ...rent, payments: [] }, '2026-03-22', late_charges).open - 1000).toBeCloseTo(then, 2);
  // The key is left out, not set to undefined, if no charges were agreed. Comparing with undefined
  // keeps the agreed 0, which is a real value.
  const payments = [{ ...paid, ...(late_charges !== undefined && { late_charges }) }];
  expect(['2026-03-22', '2026-04-01'].map((day) => openOn({ ...rent, payments }, day).open)).toEqual([then, later]);
});

const discounted = [fillInvoiceItem({ value: 900 }), fillInvoiceItem({ value: -45, until_due_date: true })];
// The total of 1500 is the last resort. Items come before it, where the discount of 45 is ignored
// and 900 remains, and a given original value yields 1000.
it.each<[services: string, given: Partial<Invoice>, amount: number]>([
  ['only the total', {}, 1500],
  ['the total with late charges, but not their rates', { interest_value: 12.5 }, 1500],
  ['only the total of a paid invoice', { status: 'paid' }, 1500],
  ['the items without their sum', { items: discounted }, 900],
  ['everything', { ...terms, payments: [] }, 1000],
])('lists the amount of an invoice, without its discount, if the services send %s', (_, given, amount) => {
  const named = { invoice_id: '9', due_date: '2026-03-06', total_value: 1500, status: 'pending' } as const;
  expect(amountOf(storedInvoice({ ...named, ...given }), '2026-03-06')).toBe(amount);
});

it('copies the content of an invoice without its payments and status', () => {
  const items = [
    {
      description: 'Aluguel',
      value: 900,
      behavior: 'charge_tenant_and_onlend',
      until_due_date: false,
      include_in_dimob: true,
    } as const,
    {
      description: 'Pontualidade',
      value: -45,
      behavior: 'credit_tenant',
      until_due_date: true,
      include_in_dimob: false,
    } as const,
  ];
  expect(sumsOfItems(items)).toEqual({ original_value: 900, discount: 45 });
  const paid = fillInvoice({
    invoice_id: '7',
    code: '7',
    status: 'paid',
    items: items.map((item) => fillInvoiceItem(item)),
    paid_at: '2026-01-05',
    nota_fiscal_key: 'k',
    sent_at: 'x',
  });
  const copy = duplicateOf(paid, '2026-04-01');
  expect(copy).toMatchObject({
    invoice_id: null,
    code: null,
    status: 'pending',
    paid_at: null,
    nota_fiscal_key: null,
    sent_at: null,
    due_date: '2026-04-01',
  });
  expect(copy.items).toMatchObject(items);
  // The items must be new objects, or editing the copy would change the paid invoice too.
  expect(copy.items[0]).not.toBe(paid.items[0]);
});

it('takes off the taxes that a client withholds', () => {
  const servico = { ...fillNotaFiscal().servico, aliquotaIss: 5, valorIr: 1.5 };
  // Income tax of 1.5% takes 3 from 200. The service tax of 5% takes another 10 only once it is
  // marked as withheld.
  expect(netValueOf({ valorTotal: 200, servico })).toBe(197);
  expect(netValueOf({ valorTotal: 200, servico: { ...servico, issRetidoFonte: true } })).toBe(187);
});

it("calls the server's paths, and stores the user's rights on invoices", async () => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const http = TestBed.inject(HttpTestingController);
  // HttpClient sends nothing before someone subscribes. The ampersand in the search must arrive as
  // %26, or it would start a new parameter.
  TestBed.inject(InvoiceService).getList({ contact_type: 'person', contact_id: '3', search_text: 'a&b' }).subscribe();
  const list = http.expectOne((request) =>
    request.urlWithParams.endsWith('/invoices?contact_type=person&contact_id=3&search_text=a%26b'),
  );
  // The rights come from a header of the list's answer, so they are known only after this flush.
  list.flush('{"invoices":[]}', { headers: { 'x-access-level': 'read' } });
  const query = { permission_at: 'invoices', permissions_needed: ['read'] } as const;
  expect(TestBed.inject(PermissionStoreService).hasOneDefined(query as never)).toBe(true);

  TestBed.inject(ENotasService)
    .enviarCertificado(new File(['x'], 'agencia.pfx'), 'segredo')
    .subscribe();
  const { body } = http.expectOne((request) => request.url.endsWith('/enotas/certificado-digital')).request;
  expect([((body as FormData).get('arquivo') as File).name, (body as FormData).get('senha')]).toEqual([
    'agencia.pfx',
    'segredo',
  ]);
});
