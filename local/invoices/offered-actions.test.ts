/*
 * Drives invoices through their menu actions over HTTP against a test server shared by the whole
 * run. Each step reads the invoice afresh, compares its payments with the income booked for it,
 * then sends the request of one offered action. The steps build on each other, since an action
 * changes what the next read returns and so what is offered next.
 */
import { addDays } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { duplicateOf, type Invoice } from '#invoices/invoice';
import { actionsOf, type InvoiceAction, obstacleTo } from '#invoices/invoice-choices';
import type { InvoiceList } from '#invoices/invoice.service';
import { transactionsOfInvoice } from '#local/financial/cash-book';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';

const today = agencyDay();
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

/** The request behind each action of the menu. Paying off pays only half of the open amount at first. */
const requests: Partial<Record<InvoiceAction, (ana: TestClient, invoice: Invoice) => ReturnType<TestClient['get']>>> = {
  // Once a payment exists, no value is sent. With a total of 1001 and no payments, the first
  // request carries 500, as rounding down keeps it whole.
  invoice_pay_off: (ana, { invoice_id, total_value, payments }) =>
    ana.post(`/invoice/${invoice_id}/pay-off`, {
      paid_at: today,
      ...(!payments.length && { value: Math.floor(total_value / 2) }),
    }),
  send_email: (ana, { invoice_id }) => ana.post(`/invoice/${invoice_id}/send`, { channel: 'email' }),
  invoice_document: (ana, { invoice_id }) => ana.get(`/invoice/${invoice_id}/document`),
  edit: (ana, invoice) => ana.post(`/invoice/${invoice.invoice_id}`, { ...invoice, due_date: addDays(today, 2) }),
  duplicate: (ana, invoice) => ana.post('/invoices', duplicateOf(invoice, addDays(today, 4))),
  invoice_reverse: (ana, { invoice_id }) => ana.post(`/invoice/${invoice_id}/reverse`),
  invoice_cancel: (ana, { invoice_id }) => ana.post(`/invoice/${invoice_id}/cancel`),
  delete: (ana, { invoice_id }) => ana.delete(`/invoice/${invoice_id}`),
};

it("accepts every action that an invoice's menu offers, and keeps the cash book consistent", async () => {
  const ana = server.as('ana');
  const refused: string[] = [];
  const { invoices } = (await ana.get<InvoiceList>('/invoices')).body;
  for (const [i, { invoice_id }] of invoices.slice(0, 15).entries()) {
    for (let step = 0; step < 6; step++) {
      const invoice = (await ana.get<Invoice>(`/invoice/${invoice_id}`)).body;
      const booked = transactionsOfInvoice(server.services, 'serra-azul', invoice_id!).filter(
        (one) => one.transaction_type === 'income',
      );
      // Runs before the step's own action, so from the second step on it checks what the previous
      // action left behind.
      expect(sumMoney(invoice.payments.map((one) => one.value))).toBe(sumMoney(booked.map((one) => one.value)));
      const offered = actionsOf(invoice, { write: true, delete: true }).filter(
        (action) => requests[action] && !obstacleTo(action, invoice),
      );
      // Varies the choice by invoice and step: for i = 2, step = 1 and four offers, (2 + 3) % 4
      // picks index 1. With no offers the index is NaN, the action is undefined and the loop ends.
      const action = offered[(i + step * 3) % offered.length];
      if (!action) break;
      const { status, body } = await requests[action]!(ana, invoice);
      // Collects refusals instead of failing at once, so the final assertion lists them together.
      if (status !== 200) refused.push(`${action} ${invoice.status} ${JSON.stringify(body)}`);
    }
  }
  expect(refused).toEqual([]);
});
