/*
 * Fills a demo agency's cash book with a year of entries around the book's current day: monthly
 * bills, a purchase in installments, income from sales or jobs, taxes and transfers between
 * accounts. New entries go through #add, which decides from the date whether they are paid; the
 * later entries of a repeated booking are then settled through changeTransaction. The income
 * methods return totals per month, which #taxes turns into bills, so they have to run first.
 * Random choices come from one shared sequence, so a change in the order of draws changes later
 * amounts, days and contacts. The accounts must be in the book before write is called.
 */
import { addDays, addMonths, type Day, firstOfMonth } from '#core/dates/day';
import { percentOf, shareOut, sumMoney, toCents } from '#core/money/money';
import type { EntryContact } from '#financial/financial-transaction';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { dealRecords, type StoredDeal } from '#local/deals/deal-records';
import type { Services } from '#local/services';
import { agencyDay } from '#local/settings/agency-day';
import type { StoredAccount } from '../account-records.ts';
import { type Booking, bookTransaction, changeTransaction, followersOf } from '../cash-book.ts';
import { incomeOf, shareOf } from '../deal-commissions.ts';
import { type AccountKey, JOBS, REGULARS, type Regular } from './demo-plans.ts';
import type { StoredTransaction } from '../transaction-records.ts';

/**
 * Loops from -MONTHS to 0 inclusive cover 13 calendar months, the current one among them. The
 * savings yields use it as a count instead and end with the month before.
 */
const MONTHS = 12;

/**
 * The keys end up as the db_id of the commission's contact, so they have to be user ids, not
 * display names.
 */
const BROKERS: Record<string, string> = {
  'bruno-nakamura': 'Bruno Nakamura',
  'sofia-camargo': 'Sofia Camargo',
  'thiago-barreto': 'Thiago Barreto',
};
const user = (db_id: string, name: string): EntryContact => ({ db_id, type: 'user', name, fullname: name });
/**
 * An entry's contact holds its id as a string, while the stored contact's id needs converting.
 */
const contactOf = ({ db_id, type, name }: StoredContact): EntryContact => ({ db_id: String(db_id), type, name });

/** A year of transactions up to today, and some future ones. Other areas add those of rents and contracts. */
export class DemoCashBook {
  readonly #services: Services;
  readonly #database: string;
  readonly #story: 'homes' | 'services';
  readonly #book: DemoBook;
  /**
   * Shared by #regular, #sales and #jobs. One more draw in any of them shifts the values that all
   * later draws receive.
   */
  readonly #random: () => number;

  constructor(services: Services, database: string, story: 'homes' | 'services', book: DemoBook) {
    this.#services = services;
    this.#database = database;
    this.#story = story;
    this.#book = book;
    // The length tells the stories apart: 5 for homes gives 523,645 and 8 for services gives
    // 837,832. Two stories with names of equal length would get the same number.
    this.#random = randomNumbers(story.length * 104_729);
  }

  write(): void {
    for (const plan of REGULARS[this.#story]) this.#regular(plan);
    this.#notebooks();
    const income = this.#story === 'homes' ? this.#sales() : this.#jobs();
    this.#taxes(income);
    this.#transfers();
  }

  #account(key: AccountKey): number {
    return this.#book.find<StoredAccount>('financial_account', key).db_id;
  }

  /** Adds a transaction, paid if its day has come. */
  #add(booking: Booking, day: Day): StoredTransaction {
    // Days are year-first strings, so comparing them as text follows the calendar. An entry due
    // today counts as paid. The booking is spread last below, so a caller's own fields win over
    // these defaults.
    const paid = day <= this.#book.today;
    return bookTransaction(this.#services, this.#database, {
      created_by: 'ana-martins',
      created_at: this.#book.written(day),
      due_date: day,
      paid,
      ...booking,
    });
  }

  #regular({
    description,
    category,
    subcategory,
    payee,
    day,
    value,
    varies = 0,
    method,
    tags = [],
    account = 'operating',
  }: Regular): void {
    const first = this.#book.monthDay(-MONTHS, day);
    const debit = this.#account(account);
    const named = {
      description,
      category,
      subcategory,
      tags,
      payment_method: method,
      contact: { name: payee, fullname: payee },
      debit,
    };
    // The first entry lies twelve months back, so #add books it as paid with the plain value. The
    // repeat fields make it a series, whose later entries are fetched next.
    const start = this.#add(
      { transaction_type: 'expense', value, ...named, repeat_type: 'recurrent', repeat_frequency: 'monthly' },
      first,
    );
    const past = followersOf(this.#services, this.#database, start).filter((next) => next.due_date <= this.#book.today);
    // Leave one bill unpaid although the bank statement contains its payment.
    const forgotten =
      subcategory === 'Contabilidade' ? past.findLast((next) => next.due_date < this.#book.today) : undefined;
    // Entries after today aren't in this list and stay as they were booked.
    for (const { db_id, due_date } of past) {
      if (db_id === forgotten?.db_id) continue;
      // The factor runs from 1 - varies to just under 1 + varies. For 640 with varies 0.2, a draw
      // of 0.25 gives 0.9 and so 576. Without varies nothing is drawn and the value stays out of
      // the change.
      const changed = varies ? { value: toCents(value * (1 - varies + 2 * varies * this.#random())) } : {};
      changeTransaction(this.#services, this.#database, db_id, { ...changed, paid: true, paid_at: due_date });
    }
  }

  #notebooks(): void {
    const start = this.#book.monthDay(-4, 16);
    const what = {
      description: 'Notebooks da equipe',
      category: 'Escritório',
      subcategory: 'Equipamentos',
      payment_method: 'Cartão de Crédito',
    };
    const contact = { name: 'Casa do Computador', fullname: 'Casa do Computador' };
    const repeated = { repeat_type: 'installment', repeat_frequency: 'monthly', repeat_total: 10 } as const;
    const first = this.#add(
      { transaction_type: 'expense', value: 749.9, ...what, contact, ...repeated, debit: this.#account('operating') },
      start,
    );
    // Ten installments started four months ago, so some are due and the rest lie ahead. Only those
    // due by today are settled, each on its due date.
    for (const { db_id, due_date } of followersOf(this.#services, this.#database, first)) {
      if (due_date <= this.#book.today)
        changeTransaction(this.#services, this.#database, db_id, { paid: true, paid_at: due_date });
    }
  }

  /** Commissions on sales, with the brokers' shares some days later, and income from appraisals. */
  #sales(): Map<Day, number> {
    // At least one contact has to match, because sellers and clients are picked from this list and
    // their names are read at once.
    const owners = contactRecords(this.#services).page(this.#database, {
      where: { type: 'person', tags: { has: 'property-owner' } },
      limit: 80,
    }).rows;
    const credit = this.#account('operating');
    const income = new Map<Day, number>();
    const earn = (on: Day, booking: Booking): void => {
      this.#add({ credit, ...booking }, on);
      // The entry is booked in either case, but future income stays out of the totals, so no tax
      // is charged on it. The first income of a month finds no total yet and adds to undefined.
      if (on <= this.#book.today) income.set(firstOfMonth(on), sumMoney([income.get(firstOfMonth(on)), booking.value]));
    };
    const won = dealRecords(this.#services).all(this.#database, { status: 'win' }, ['closed']);
    for (const deal of won) this.#deal(deal, earn);
    // Only purchases count here, cut to year and month. A month with rentals alone still gets its
    // two sales below.
    const sales = won.filter((deal) => deal.interest === 'buy').map((deal) => agencyDay(deal.date_close).slice(0, 7));

    const brokers = Object.entries(BROKERS);
    for (let month = -MONTHS; month <= 0; month++) {
      // Add sales that don't belong to a deal.
      const known = sales.filter((sold) => this.#book.monthDay(month, 1).startsWith(sold)).length;
      // Tops the month up to two sales. With one known deal the loop runs once; with two or more
      // it doesn't run.
      for (let n = known; n < 2; n++) {
        const seller = owners[Math.floor(this.#random() * owners.length)]!;
        const day = this.#book.monthDay(month, 4 + Math.floor(this.#random() * 22));
        // Prices run from 380,000 to 900,000 in steps of 10,000. A draw of 0.5 gives 640,000, a
        // commission of 38,400 at 6 percent, and a broker's share of 15,360 at 40 percent.
        const value = percentOf(10_000 * Math.round(38 + 52 * this.#random()), 6);
        const sale = {
          description: `Comissão da venda de ${seller.name}`,
          category: 'Vendas',
          subcategory: 'Comissão de venda',
          tags: ['vendas'],
        };
        earn(day, { transaction_type: 'income', value, contact: contactOf(seller), ...sale, payment_method: 'TED' });
        const [uid, name] = brokers[Math.floor(this.#random() * brokers.length)]!;
        const share = {
          description: `Comissão: ${seller.name}`,
          category: 'Comissões',
          subcategory: 'Comissão de corretor',
          contact: user(uid, name),
        };
        // Five days after a recent sale can be later than today. The share is then booked unpaid
        // although the commission has been received.
        this.#pay({ transaction_type: 'expense', value: percentOf(value, 40), ...share }, addDays(day, 5));
      }
      const client = owners[Math.floor(this.#random() * owners.length)]!;
      const appraisal = {
        description: `Avaliação do imóvel de ${client.name}`,
        category: 'Serviços prestados',
        subcategory: 'Avaliação de imóvel',
      };
      // Fees are multiples of 50 from 900 to 1,700; a draw of 0.5 gives 1,300.
      const value = 50 * Math.round(18 + 16 * this.#random());
      earn(this.#book.monthDay(month, 17), {
        transaction_type: 'income',
        value,
        contact: contactOf(client),
        ...appraisal,
        payment_method: 'Pix',
      });
    }
    return income;
  }

  /** A sale pays the agency on the day it closes. For a rental, the first invoice does. */
  #deal(deal: StoredDeal, earn: (on: Day, booking: Booking) => void): void {
    const [services, database] = [this.#services, this.#database];
    const sold = deal.interest === 'buy';
    const commissions = deal.commissions.map((commission) => ({ ...commission, has_transaction: true }));
    // Both flags are true for a purchase and false for a rental, in step with whether income is
    // booked here.
    const settled = { ...deal, commissions, generate_financial_income: sold, generate_gross_receipt: sold };
    if (sold)
      earn(agencyDay(deal.date_close), {
        ...incomeOf(services, database, settled),
        tags: ['vendas'],
        payment_method: 'TED',
      });
    // Shares are booked for rentals too. Each commission needs a due date, which becomes the day
    // of the payment.
    for (const commission of commissions)
      this.#pay(shareOf(services, database, deal, commission), commission.due_date!);
    // Stores the commissions with has_transaction set, once their entries have been booked.
    dealRecords(services).update(database, deal.db_id, settled);
  }

  #pay(share: Booking, day: Day): void {
    // The fixed fields come after the share, so they replace any tags, method or debit account it
    // brings. In #add the booking wins instead.
    this.#add({ ...share, tags: ['vendas'], payment_method: 'Pix', debit: this.#account('operating') }, day);
  }

  /** Jobs for condominiums outside of contracts. */
  #jobs(): Map<Day, number> {
    const clients = contactRecords(this.#services).page(this.#database, {
      where: { type: 'organization' },
      limit: 80,
    }).rows;
    const income = new Map<Day, number>();
    for (let month = -MONTHS; month <= 0; month++) {
      // Four jobs in each of 13 months make 52, alternating between Boleto and Pix. Their days
      // fall between the 3rd and the 26th, so some in the current month may still be ahead.
      for (let n = 0; n < 4; n++) {
        const [description, value] = JOBS[Math.floor(this.#random() * JOBS.length)]!;
        const contact = contactOf(clients[Math.floor(this.#random() * clients.length)]!);
        const on = this.#book.monthDay(month, 3 + Math.floor(this.#random() * 24));
        const what = {
          description,
          category: 'Receitas',
          subcategory: 'Serviço avulso',
          payment_method: n % 2 ? 'Pix' : 'Boleto',
        };
        this.#add({ transaction_type: 'income', value, ...what, contact, credit: this.#account('operating') }, on);
        if (on <= this.#book.today) income.set(firstOfMonth(on), sumMoney([income.get(firstOfMonth(on)), value]));
      }
    }
    return income;
  }

  /** Every month the taxes of the month before. */
  #taxes(income: ReadonlyMap<Day, number>): void {
    const what = {
      category: 'Impostos e taxas',
      subcategory: 'Simples Nacional',
      payment_method: 'Boleto',
      contact: { name: 'Receita Federal', fullname: 'Receita Federal' },
    };
    for (const [month, earned] of income) {
      // Keys are first days of months. Income of March leads to April 1st, and 19 days more to
      // April 20th. The tax on the current month's income is therefore still unpaid.
      const day = addDays(addMonths(month, 1), 19);
      // Turns the year and month around, so that March reads as 03, a slash and the year.
      const description = `Simples Nacional ${month.slice(0, 7).split('-').toReversed().join('/')}`;
      this.#add(
        {
          transaction_type: 'expense',
          value: percentOf(earned, 8.2),
          description,
          ...what,
          debit: this.#account('operating'),
        },
        day,
      );
    }
  }

  #transfers(): void {
    const move = (description: string, from: AccountKey, to: AccountKey, value: number, day: Day): void => {
      this.#add(
        { transaction_type: 'transference', value, description, debit: this.#account(from), credit: this.#account(to) },
        day,
      );
    };
    for (let month = -MONTHS; month <= 0; month++) {
      move('Dinheiro para o caixa', 'operating', 'cash', 300, this.#book.monthDay(month, 3));
      // The remainder keeps the sign of a negative month, hence -1 and not 2. It matches the
      // months -10, -7, -4 and -1.
      if (month % 3 === -1)
        move('Receitas do trimestre', 'digital', 'operating', 4_500, this.#book.monthDay(month, 22));
      if (month % 2 === 0) move('Aplicação da reserva', 'operating', 'savings', 2_500, this.#book.monthDay(month, 26));
    }
    // Twelve equal weights. An even split would be 161.666…, and twelve rounded amounts of 161.67
    // would add up to 1,940.04, so the total is shared out as a whole.
    const yields = shareOut(
      1_940,
      Array.from({ length: MONTHS }, () => 1),
    );
    const what = {
      description: 'Rendimento da aplicação',
      category: 'Receitas financeiras',
      subcategory: 'Rendimentos',
    };
    for (const [i, value] of yields.entries())
      this.#add(
        { transaction_type: 'income', value, ...what, credit: this.#account('savings') },
        this.#book.monthDay(-MONTHS + i, 30),
      );
  }
}
