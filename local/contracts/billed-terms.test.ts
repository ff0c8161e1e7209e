/*
 * Plays billing scenarios against a test server and checks which installment comes next and what
 * is billed in the end. Each test creates its own contract through `Billed`, whose `do` turns a
 * short step into a request and returns its HTTP status. Steps read the contract anew, since the
 * server recounts it when an invoice is created, canceled or deleted. The tests share one server,
 * but query invoices by contract, so their counts stay apart.
 */
import { type Contract, fillContract } from '#contracts/contract';
import { newContractItem } from '#contracts/inputs/item-rules';
import { addDays, addMonths, partsOf } from '#core/dates/day';
import { sumMoney } from '#core/money/money';
import { duplicateOf, fillInvoice, fillInvoiceItem, type Invoice } from '#invoices/invoice';
import { freeHomes } from '#local/homes/free-homes';
import { agencyDay } from '#local/settings/agency-day';
import { startTestServer, type TestClient, type TestServer } from '#local/test-client';
import { contractRecords } from './contract-records.ts';

const AGENCY = 'serra-azul';
const today = agencyDay();
/** Invoices are generated ten days ahead, so the first one isn't generated yet. */
const start_at = addDays(today, 3);

let server: TestServer;
let ana: TestClient;
beforeAll(async () => {
  server = await startTestServer();
  ana = server.as('ana');
});
afterAll(() => server.close());

/** A contract with its invoices, which steps refer to by their order. */
class Billed {
  /**
   * As it was sent, plus the code from the server. Other fields go stale with the steps; use
   * `read`.
   */
  readonly contract: Contract;
  constructor(contract: Contract) {
    this.contract = contract;
  }

  static async create(change: Partial<Contract>): Promise<Billed> {
    const property = freeHomes(server.services)();
    const [known] = contractRecords(server.services).all(AGENCY);
    const contract = fillContract({
      start_at,
      due_day: String(Math.min(partsOf(start_at).day, 30)),
      duration: 3,
      indeterminate: false,
      monthly_value: 300,
      value: 900,
      contacts: [{ db_id: String(known!.contacts[0]!.id), payer: true }] as Contract['contacts'],
      property: { db_id: String(property.db_id) },
      description: 'Portaria',
      ...change,
    });
    const { code } = (await ana.post<{ code: string }>('/contracts', contract)).body;
    return new Billed({ ...contract, code });
  }

  read = async (): Promise<Contract> => (await ana.get<Contract>(`/contract/code/${this.contract.code}`)).body;

  invoices = async (): Promise<Invoice[]> => {
    const { db_id } = await this.read();
    const { invoices } = (await ana.get<{ invoices: Invoice[] }>(`/invoices?contract_id=${db_id}`)).body;
    // Sorting by number keeps "10" after "9". A canceled invoice keeps its place, so "cancel 1,
    // delete 1" reaches the same invoice twice.
    return invoices.toSorted((one, other) => Number(one.invoice_id) - Number(other.invoice_id));
  };

  /** "now", "last", "save", "cancel 1", "delete 1" or "copy 1". */
  async do(step: string): Promise<number> {
    const [action, place] = step.split(' ');
    const contract = await this.read();
    // Sends the whole contract as just read, so that the server doesn't take the change for an
    // outdated client's.
    const save = async (change: Partial<Contract>): Promise<number> =>
      (await ana.post(`/contract/code/${contract.code}`, { ...contract, ...change })).status;
    if (action === 'now') return save({ next_invoice: 'generate_now' });
    if (action === 'save') return save({ description: 'Portaria noturna' });
    if (action === 'last') return this.writeLast(contract);
    const invoice = (await this.invoices())[Number(place) - 1]!;
    const address = `/invoice/${invoice.invoice_id}`;
    if (action === 'copy') return (await ana.post('/invoices', duplicateOf(invoice))).status;
    // An action that isn't handled above and isn't "cancel" deletes the invoice, so a misspelled
    // step would too.
    return (await (action === 'cancel' ? ana.post(`${address}/cancel`) : ana.delete(address))).status;
  }

  /** Creates the last invoice ahead of time, as the invoice form does. */
  writeLast = async ({ db_id, code, current_installment, ...terms }: Contract): Promise<number> => {
    // The installment is that of the contract passed in, not a fresh one, so a test can pose as a
    // client that missed a newer invoice.
    const invoice = fillInvoice({
      anticipate_invoice: true,
      contract: { db_id: db_id!, code: code!, installment: current_installment },
      contact: terms.contacts[0] as unknown as Invoice['contact'],
      items: [
        fillInvoiceItem({ description: 'Última parcela', value: terms.monthly_value }),
        ...terms.items.map((item) => ({ ...fillInvoiceItem(item), contract_item: item.db_id! })),
      ],
    });
    return (await ana.post('/invoices', invoice)).status;
  };
}

const sale = { contract_type: 'sale' } as const;
const monthly = { contract_type: 'monthly_signature' } as const;
const material = { ...newContractItem(today), description: 'Material', value: 40 };
/**
 * Billed twice at 10, and the material once at 40: with 900 for the contract itself, this makes
 * the 960 below.
 */
const uniforms = { ...newContractItem(today), description: 'Uniformes', value: 10, recurrent: true, repeat_total: 2 };

// After the steps come the expected next installment with the duration, and the sum once
// everything is billed. With two invoices a sale stands at 3; canceling the first frees
// installment 1 while 2 stays taken. A subscription counts just the months billed ahead of time:
// "now" leaves it at 1, "last" moves it to 2.
it.each<[string, Partial<Contract>, string, string, number]>([
  ['a sale whose first invoice is gone', sale, 'now, cancel 1, delete 1, save', '1/3', 900],
  ['a sale that lacks an installment in between', sale, 'now, now, cancel 1', '1/3', 900],
  ['a sale whose canceled invoice has a copy', sale, 'now, cancel 1, copy 1', '2/3', 900],
  ['a sale whose invoice is copied before it is canceled', sale, 'now, copy 1, cancel 1', '2/3', 900],
  ['a sale without its early last invoice', sale, 'last, cancel 1, delete 1', '1/3', 900],
  ['a month that was billed too early', monthly, 'now, cancel 1', '1/3', 900],
  ['a month before another that was billed too early', monthly, 'now, now, cancel 1', '1/3', 900],
  ['a month whose canceled invoice has a copy', monthly, 'now, cancel 1, copy 1', '1/3', 900],
  ['a subscription whose last month is billed early', monthly, 'last, now', '2/3', 900],
  ['a subscription without its early last invoice', monthly, 'last, now, cancel 1, delete 1', '1/3', 900],
  ['items once, also on a last invoice', { ...monthly, items: [material, uniforms] }, 'last', '2/3', 960],
  ['items again once taken back', { ...monthly, items: [material, uniforms] }, 'last, cancel 1, delete 1', '1/3', 960],
  ['items of a copy once', { ...sale, items: [material, uniforms] }, 'now, copy 1, cancel 1', '2/3', 960],
])('bills %s', async (_, terms, steps, next, total) => {
  const billed = await Billed.create(terms);
  for (const step of steps.split(', ')) expect([step, await billed.do(step)]).toEqual([step, 200]);
  const { current_installment, duration } = await billed.read();
  expect(`${current_installment}/${duration}`).toBe(next);
  while ((await billed.do('now')) === 200);
  const standing = (await billed.invoices()).filter(({ status }) => status === 'pending');
  expect(sumMoney(standing.map((invoice) => invoice.original_value))).toBe(total);
  // Compares by identity, so cases that spread `sale` to add items are left out. Sorted, as a
  // canceled installment is billed again after later ones.
  if (terms === sale)
    expect(standing.map(({ description }) => description).sort()).toEqual([
      'Parcela 1 de 3',
      'Parcela 2 de 3',
      'Parcela 3 de 3',
    ]);
});

it('tells how many installments have been billed, also behind one that was taken back', async () => {
  const billed = await Billed.create(sale);
  for (const step of ['now', 'now', 'cancel 1']) await billed.do(step);
  // Installment 1 is free again while 2 stands: none before the next one plus one behind it makes
  // 1.
  expect(await billed.read()).toMatchObject({ current_installment: 1, installments_billed: 1 });
});

it('bills the installment that a user has corrected, unless an invoice was generated meanwhile', async () => {
  const billed = await Billed.create(sale);
  const saved = async (change: Partial<Contract>): Promise<number> => {
    await ana.post(`/contract/code/${billed.contract.code}`, { ...(await billed.read()), ...change });
    return (await billed.read()).current_installment;
  };
  await billed.do('now');
  const { current_installment, next_invoice_start_at } = await billed.read();
  // 0 counts as no number, so the stored 2 stays. 3 is a real correction, after which 2 is
  // skipped.
  expect(await saved({ current_installment: 0 })).toBe(2);
  expect(await saved({ current_installment: 3 })).toBe(3);
  await billed.do('now');
  expect((await billed.invoices()).map(({ description }) => description)).toEqual(['Parcela 1 de 3', 'Parcela 3 de 3']);
  // Both values date from before the second invoice. The older start date marks the client as
  // outdated, so its installment 2 is ignored and nothing is left to generate.
  expect(await saved({ current_installment, next_invoice_start_at })).toBe(3);
  expect(await billed.do('now')).toBe(400);
});

it('writes one last invoice where two people ask for it', async () => {
  const billed = await Billed.create({ ...monthly, items: [material] });
  const seen = await billed.read();
  // Both calls carry the same `seen` contract with installment 1. The first moves the contract to
  // 2, so the second is refused.
  expect([await billed.writeLast(seen), await billed.writeLast(seen)]).toEqual([200, 400]);
  const [invoice] = await billed.invoices();
  expect(invoice).toMatchObject({ original_value: 340, subcategory: 'Mensalidade de contrato' });
});

it('leaves some days to pay an invoice that was generated late, without a fine', async () => {
  // Start, end and due date go together: without a full period the server would also ignore the
  // day of generation. As that day has passed, the three months are generated without a "now"
  // step.
  const billed = await Billed.create({
    ...monthly,
    start_at: addMonths(today, -3),
    next_invoice_start_at: addMonths(today, -3),
    next_invoice_end_at: addDays(addMonths(today, -2), -1),
    next_invoice_due_date: addMonths(today, -2),
    next_invoice_generate_in: addDays(today, -70),
    fine_percent_late_payment: 2,
  });
  const late = await billed.invoices();
  // The due date of two months ago moves to five days from today. It isn't past, so no 2 percent
  // is added to the 300.
  expect(late[0]!.due_date).toBe(addDays(today, 5));
  expect(late.map(({ total_value }) => total_value)).toEqual([300, 300, 300]);
});
