/*
 * Fills a demo agency with a year of invoices and what follows from them: payments, bills, payouts
 * to landlords, notas fiscais and monthly investments. It first collects the past invoices of
 * leases and contracts with a decision on how each was paid, then writes them in the order of
 * their creation. Stays come next, and the investments after them, since these depend on the
 * account balances that the payments leave. The demo book supplies the dates and records and keeps
 * the new invoices under keys, so that other demo data can refer to them.
 */
import { addDays, addMonths, type Day, lastOfMonth } from '#core/dates/day';
import type { StoredContact } from '#local/contacts/contact-records';
import { pastInvoicesOf as pastOfContract } from '#local/contracts/contract-invoices';
import type { StoredContract } from '#local/contracts/contract-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { customers, leases, type StoryLease } from '#local/demo/story';
import type { StoredAccount } from '#local/financial/account-records';
import { bookTransaction, changeTransaction, transactionsOfInvoice } from '#local/financial/cash-book';
import { ledgerOf } from '#local/financial/ledger';
import { leaseInvoiced } from '#local/leases/billing/invoice-writing';
import { leaseRecords, type StoredLease } from '#local/leases/lease-records';
import { type LeaseInvoice, nextInvoiceOf, pastInvoicesOf } from '#local/leases/billing/next-invoice';
import { lastOverdueDate } from '#invoices/invoice-amounts';
import { fillNotaFiscal } from '#invoices/nota-fiscal';
import { newENotas } from '#integrations/integration-defaults';
import { saveIntegration } from '#local/integrations/entries';
import type { Services } from '#local/services';
import { fromContract, fromLease } from '../from-terms.ts';
import { tellInvoice } from '../invoice-history.ts';
import { payInvoice } from '../invoice-payments.ts';
import type { StoredInvoice } from '../invoice-records.ts';
import { addInvoice, type InvoiceInput } from '../invoice-saving.ts';
import { bookManagedBills } from '../managed-bills.ts';
import { clientOf, issueFor, keepNota } from '../fiscal/nota-fiscal-records.ts';
import { passOn } from '../onlending.ts';

type Paid = StoryLease['paid'][number];

/** Days from the tenant's payment to the landlord's payout. */
const ONLENDING_DAYS = 3;
const SERVICE = { codigoServicoMunicipio: '06298', itemListaServicoLC116: '17.12', aliquotaIss: 5 };

/** Creates the invoices of the last 13 months with their payments, as far back as the agency's accounts go. */
export function writeDemoInvoices(services: Services, agency: DemoAgency, book: DemoBook): void {
  // This story gets neither invoices nor the integration.
  if (agency.story === 'crowd') return;
  // Has to come first, because notas fiscais are issued while the invoices are being written.
  setUpENotas(services, agency);
  new DemoInvoices(services, agency, book).write();
}

/** Sets up the integration for notas fiscais in the agency's city. */
function setUpENotas(services: Services, { database, story, realEstate }: DemoAgency): void {
  const entry = newENotas(realEstate);
  // The city's name comes from the agency's own data but its code is chosen here by story, so a
  // change of city has to be made in both places.
  const codigoIbgeCidade = story === 'services' ? 3548500 : 3550308;
  saveIntegration(services, database, 'eNotas', {
    ...entry,
    active: true,
    endereco: { ...entry.endereco, cidade: realEstate.city ?? '', uf: 'SP', codigoIbgeCidade, codigoIbgeUf: 35 },
    certificadoDigital: { nome: 'certificado-a1.pfx', blob_key: `simulado-${database}` },
    permiteCancelamento: story !== 'services',
    descricaoServico: story === 'services' ? 'Serviços para condomínios' : 'Administração de imóveis',
    codigoServicoMunicipal: story === 'services' ? '17.12' : '06298',
    itemListaServicoLC116: '17.12',
    aliquotaIss: 5,
  });
}

class DemoInvoices {
  readonly #services: Services;
  readonly #database: string;
  readonly #administrator: string;
  readonly #story: DemoAgency['story'];
  readonly #book: DemoBook;
  /**
   * One sequence serves the whole run. An extra draw, or calls in another order, changes the
   * outcome of the draws after it.
   */
  readonly #random = randomNumbers(13_101);
  readonly #from: Day;
  /** The day from which the agency issues notas fiscais here. */
  readonly #issuing: Day;

  constructor(services: Services, { database, administrator, story }: DemoAgency, book: DemoBook) {
    this.#story = story;
    this.#services = services;
    this.#database = database;
    this.#administrator = administrator;
    this.#book = book;
    this.#from = book.monthDay(-13, 1);
    this.#issuing = book.monthDay(-2, 1);
  }

  write(): void {
    // Holds each invoice as a function, because leases and contracts are gone through one by one
    // but their invoices have to be written by date.
    const waiting: { key: string; created: Day; write: () => StoredInvoice }[] = [];
    // Finds the story of a lease by its id. The map stays empty if the agency has no leases in the
    // book, as there would be nothing to look up.
    const story = new Map(
      leases.flatMap((lease) =>
        this.#book.all('lease').length ? [[this.#book.find('lease', lease.key).db_id, lease]] : [],
      ),
    );
    for (const lease of this.#book.all<StoredLease>('lease')) {
      const told = story.get(lease.db_id);
      const past = pastInvoicesOf(this.#services, this.#database, lease);
      // An invoice that isn't overdue yet is still open, next to the following one.
      const inTime = (past[1]?.due ?? '') > lastOverdueDate(this.#book.today);
      // The story lists payments from the newest invoice back. If the one before the newest isn't
      // overdue yet, an 'open' is put in front: 'open', 'paid' becomes 'open', 'open', 'paid', and
      // the story's payments move back by one invoice.
      const ways = told && [...(inTime ? (['open'] as const) : []), ...told.paid];
      // The last invoice that was due gets the lease's key in the demo book.
      const last = ways?.findIndex((one) => one !== 'open');
      // Starts anew with each lease, so that at most one of its payouts is held back.
      let holding = false;
      for (const [i, asked] of past.entries()) {
        // Skipped invoices still count in the index, which keeps the payments and the keys in line
        // with the list.
        if (asked.due < this.#from) continue;
        // Invoices older than the story tells get a habit. Leases in the story and those that
        // aren't active have then paid everything that was due.
        const paid = ways?.[i] ?? this.#habit(asked.due, !!told || lease.status !== 'active');
        // For a story lease 'pinheiros', the last invoice that was due is kept as 'pinheiros' and
        // the others as 'pinheiros-0' and so on. Other leases use their code, as in 'lease-12-3'.
        const key = told && i === last ? told.key : `${told?.key ?? `lease-${lease.code}`}-${i}`;
        // The latest rent of some leases hasn't been paid out yet.
        const held: boolean =
          !holding &&
          (paid === 'paid' || paid === 'late') &&
          (told ? told.key === 'pinheiros' : Number(lease.code) % 2 === 0);
        // Stays true after the first payment found, so older rents of the lease are paid out.
        holding ||= held;
        waiting.push({
          key,
          created: asked.generate_in,
          // A lease that is no longer active has its payout made even if it was picked to be held.
          write: () => this.#ofLease(asked, paid, held && lease.status === 'active'),
        });
      }
    }
    const own = new Map(
      customers.flatMap(({ key }) =>
        this.#book
          .all<StoredContract>('contract')
          .filter((one) => one.contacts[0]?.id === this.#customer(key))
          .map((one) => [one.db_id, key]),
      ),
    );
    for (const contract of this.#book.all<StoredContract>('contract'))
      for (const [i, asked] of pastOfContract(contract).entries()) {
        if (asked.due < this.#from) continue;
        const key = `${own.get(contract.db_id) ?? `contract-${contract.code}`}-${i}`;
        // Decided while collecting and not in the function below, so these draws come before those
        // for the days of payment.
        const paid = this.#habit(asked.due, false);
        waiting.push({
          key,
          created: asked.generate_in,
          write: () => this.#write(fromContract(this.#services, this.#database, asked), asked.generate_in, paid),
        });
      }
    // Sort by day, so that codes increase with time.
    for (const { key, write } of waiting.sort((one, other) => (one.created < other.created ? -1 : 1)))
      this.#book.keep('invoice', key, write());
    this.#writeStays();
    // Must follow all payments, because it invests what they have left on the account.
    this.#invest();
    this.#writeDenied();
  }

  /** A nota fiscal that was denied because of a mistyped CPF. */
  #writeDenied(): void {
    if (this.#story !== 'homes') return;
    const cliente = clientOf(this.#services, this.#database, this.#book.find('contact', 'otavio').db_id)!;
    // Raises the last digit by one, and 9 becomes 0. The last digit of a CPF is a check digit that
    // follows from the others, so any other value makes the number invalid.
    const cpfCnpj = cliente.cpfCnpj.replace(/\d$/, (digit) => String((Number(digit) + 1) % 10));
    const nota = fillNotaFiscal({
      cliente: { ...cliente, cpfCnpj },
      valorTotal: 350,
      dataCompetencia: this.#book.today,
    });
    // Later spreads win, so the fixed service data replaces the defaults of the nota.
    const servico = { ...nota.servico, ...SERVICE, descricao: 'Vistoria de entrada do imóvel' };
    this.#book.keep('nota_fiscal', 'denied', keepNota(this.#services, this.#database, { ...nota, servico }, false));
  }

  /**
   * Gives nothing for other stories or without contacts, so that no customer is looked up in a
   * book that doesn't have them.
   */
  #customer(key: string): number | undefined {
    return this.#book.all<StoredContact>('contact').length && this.#story === 'services'
      ? this.#book.find<StoredContact>('contact', key).db_id
      : undefined;
  }

  /** Most customers pay on time, some late, some not at all. */
  #habit(due: Day, always: boolean): Paid {
    // Drawn before any return, so that each call uses one number whatever the result.
    const chance = this.#random();
    if (due >= this.#book.today) return 'open';
    if (always) return 'paid';
    // Limited to the last 40 days, so no old debts are left: a draw of 0.05 makes an invoice from
    // 20 days ago overdue, but one from 50 days ago paid.
    if (due > this.#book.day(-40) && chance < 0.08) return 'overdue';
    // A late payment comes up to 11 days after the due date, so an invoice needs to be over 14
    // days old for that day to have passed.
    return chance > 0.9 && due < this.#book.day(-14) ? 'late' : 'paid';
  }

  #ofLease(asked: LeaseInvoice, paid: Paid, held = false): StoredInvoice {
    const { today } = this.#book;
    const invoice = this.#write(fromLease(this.#services, this.#database, asked), asked.generate_in, paid);
    bookManagedBills(this.#services, this.#database, invoice);
    // Bills that have come due are paid on their due date. Those of a landlord are left alone, and
    // so are later ones.
    for (const bill of transactionsOfInvoice(this.#services, this.#database, invoice.db_id))
      if (bill.transaction_type === 'expense' && !bill.paid && !bill.landlord && bill.due_date <= today)
        changeTransaction(this.#services, this.#database, bill.db_id, { paid: true, paid_at: bill.due_date });
    // An unpaid invoice has nothing to pass on. A rent paid on the 10th is passed on with the date
    // of the 13th, which can lie ahead of today for a recent payment.
    if (invoice.paid_at && !held)
      passOn(
        this.#services,
        this.#database,
        invoice,
        addDays(invoice.paid_at, ONLENDING_DAYS),
        'debit_balance_discount',
      );
    return invoice;
  }

  #write(draft: InvoiceInput, day: Day, paid: Paid): StoredInvoice {
    const { today } = this.#book;
    // An invoice can be planned for a later day, but it can't have been created after today.
    const created = day < today ? day : today;
    const created_at = this.#book.written(created, '08:00');
    const invoice = addInvoice(
      this.#services,
      this.#database,
      { ...draft, created_at, ...(draft.send_by_email && { sent_at: created_at }) },
      created,
    );
    tellInvoice(this.#services, this.#database, invoice, 'created', '', created_at);
    // Open and overdue invoices are stored alike; the due date makes the difference.
    if (paid === 'open' || paid === 'overdue') return invoice;
    // Late means 5 to 11 days after the due date, and otherwise the payment comes up to 3 days
    // before it. A draw of 0.5 gives 8 days late or 2 days early.
    const days = paid === 'late' ? 5 + Math.floor(this.#random() * 7) : -Math.floor(this.#random() * 4);
    const wished = addDays(draft.due_date, days);
    // The payment can't come before the invoice exists, nor, by the next line, after today. As the
    // creation is never later than today, both limits hold together.
    const first = wished < created ? created : wished;
    const paid_at = first > today ? today : first;
    const done = payInvoice(this.#services, this.#database, invoice, { paid_at });
    tellInvoice(this.#services, this.#database, done, 'paid', '', this.#book.written(paid_at));
    // Returns the invoice as it is after the nota was issued, so callers keep its latest state.
    return paid_at > this.#issuing
      ? issueFor(this.#services, this.#database, done, this.#book.written(paid_at, '09:30'))
      : done;
  }

  /** Stays are paid before they begin. Future ones haven't been billed. */
  #writeStays(): void {
    const records = leaseRecords(this.#services);
    for (const { db_id, code } of this.#book
      .all<StoredLease>('lease')
      .filter((one) => one.lease_type === 'vacation_rental' && one.start_at.slice(0, 10) <= this.#book.today)) {
      let lease = records.get(this.#database, db_id)!;
      // Goes on until the lease has nothing more to bill. That works because the end of the loop
      // replaces the lease with its next state; without it, the same invoice would come up
      // forever.
      for (
        let asked = nextInvoiceOf(this.#services, this.#database, lease), i = 0;
        asked;
        asked = nextInvoiceOf(this.#services, this.#database, lease), i++
      ) {
        // The creation is set to five days before the due date. What was due before today is paid,
        // and the rest stays open.
        const invoice = this.#ofLease(
          { ...asked, generate_in: addDays(asked.due, -5) },
          asked.due < this.#book.today ? 'paid' : 'open',
        );
        this.#book.keep('invoice', `lease-${code}-${i}`, invoice);
        lease = leaseInvoiced(this.#services, this.#database, lease, asked, String(invoice.db_id));
      }
    }
  }

  /**
   * Each month, invests the agency's surplus instead of leaving it on the account for rents. The agency for
   * condominiums spends most of it on its teams.
   */
  #invest(): void {
    const teams = {
      category: 'Operação',
      subcategory: 'Terceirizados',
      description: 'Equipes terceirizadas dos condomínios',
    };
    const [{ db_id: digital, initial_value }, { db_id: savings }] = ['digital', 'savings'].map((key) =>
      this.#book.find<StoredAccount>('financial_account', key),
    ) as [StoredAccount, StoredAccount];
    // Goes through the ends of months from the earliest on. Taking the last day again after each
    // step matters: 31 January leads to the end of February, and from there to 31 March, not 28
    // March.
    for (
      let day = lastOfMonth(addMonths(this.#from, 1));
      day < this.#book.today;
      day = lastOfMonth(addMonths(day, 1))
    ) {
      // The balance on that day already contains the transfers booked for earlier months, so the
      // same surplus isn't invested twice.
      const { balance } = ledgerOf(this.#services).balance(this.#database, 'account', day, digital);
      // Leaves twice the initial balance on the account and rounds down to whole thousands: with
      // 47,300 and an initial 10,000, that is 27,000.
      const value = Math.floor((balance - 2 * initial_value) / 1000) * 1000;
      // Also skips months in which the account holds less than it should keep, where the value is
      // negative.
      if (value < 1000) continue;
      const what = { description: 'Aplicação do excedente da conta digital', debit: digital, credit: savings };
      const when = {
        due_date: day,
        paid: true,
        paid_at: day,
        created_by: this.#administrator,
        created_at: this.#book.written(day, '14:00'),
      };
      // Of 27,000, the agency for condominiums spends 22,950 on its teams and invests 4,050.
      // Others invest all of it.
      const wages = this.#story === 'services' ? Math.round(value * 0.85) : 0;
      if (wages)
        bookTransaction(this.#services, this.#database, {
          transaction_type: 'expense',
          value: wages,
          ...teams,
          debit: digital,
          ...when,
        });
      bookTransaction(this.#services, this.#database, {
        transaction_type: 'transference',
        value: value - wages,
        ...what,
        ...when,
      });
    }
  }
}
