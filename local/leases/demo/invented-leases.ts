/*
 * Invents lease plans that fit the homes and contacts of the demo agency: running, past and
 * upcoming leases, and vacation stays. Nothing is stored here; the plans go back to the caller.
 * ordinaryLease builds the common base, and the other functions override parts of it by spreading
 * their fields later. inventLeases hands one random function to its helpers, so adding or moving a
 * draw changes the leases planned after it. Tenants stay empty until withPeople assigns them at
 * the end, when all start dates are known.
 */
import { addDays, addMonths, addYears, type Day, daysBetween, firstOfMonth, lastDayOf } from '#core/dates/day';
import { percentOf, toCents } from '#core/money/money';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import type { StoredContact } from '#local/contacts/contact-records';
import type { StoredProperty } from '#local/properties/property-records';
import { WITHOUT_READJUSTMENT } from '#leases/lease';
import { fillLeaseItem, type LeaseItem } from '#leases/lease-item';
import { type DemoLease, fireInsurance, guaranteeOf, indexNamed } from './demo-terms.ts';

export interface DemoParties {
  /** Contacts who rent, oldest first. */
  renters: StoredContact[];
  /**
   * Used up one by one in withPeople, and just for some of the running leases with a high rent.
   */
  companies: StoredContact[];
  /**
   * Must not be empty, because ordinaryLease draws one for every plan, even if the plan ends up
   * with another guarantee.
   */
  guarantors: StoredContact[];
  /**
   * The contact id of the insurer, used as the sponsor of surety bonds.
   */
  insurer: number;
}

/**
 * Must stay below 1, or the draw in ordinaryLease would reach past the end of its list.
 */
type Random = () => number;

/**
 * Repeated entries weigh the draw: 5 and 10 come up twice as often as 1, 15 or 20.
 */
const DUE_DAYS = [1, 5, 5, 10, 10, 15, 20];
const INDEXES = ['IGP-M', 'IGP-M', 'IPCA', 'IVAR'];
const BY = ['leticia-prado', 'leticia-prado', 'ana-martins'];

/** Creates leases for rented homes, past leases, and some that will start soon. */
export function inventLeases(book: DemoBook, parties: DemoParties, taken: ReadonlySet<number>): DemoLease[] {
  const random = randomNumbers(9103);
  // Homes without a rent are dropped here, which the later uses of rental_value rely on.
  const homes = book
    .all<StoredProperty>('property')
    .filter((home) => !home.building && home.active && home.rental_value && !taken.has(home.db_id));
  const let_ = homes.filter((home) => home.status === 'rented');
  const free = homes.filter((home) => home.status === 'available' && !home.vacation_rental);
  const listed = (home: StoredProperty): Day => home.created_at.slice(0, 10);
  const old = (home: StoredProperty, days: number): boolean => daysBetween(listed(home), book.today) > days;
  const plans: DemoLease[] = [];

  for (const [i, home] of let_.entries()) {
    // Keeps the start after the listing for homes that were listed long enough ago. With 400 days
    // since the listing, days is 388 and the lease began between 97 and 369 days ago.
    const days = Math.max(daysBetween(listed(home), book.today) - 12, 6);
    // Most leases start on the first of a month.
    const near = addDays(book.today, -Math.round(days * (0.25 + random() * 0.7)));
    // Every fourth home keeps its uneven day, and so does a home whose listing is not older than
    // the first of that month.
    const start = i % 4 !== 2 && firstOfMonth(near) > listed(home) ? firstOfMonth(near) : near;
    const plan = ordinaryLease(home, start, book.today, random, parties, i);
    // The urgent dates are spread last, so they replace the guarantee, insurances or end of the
    // ordinary plan.
    plans.push({ ...plan, ...withUrgentDates(i, home, book, parties.insurer) });
    // Add a previous tenant.
    if (i % 2 === 0 && daysBetween(listed(home), start) > 260)
      plans.push(pastLease(home, addDays(start, -35), 7, random, parties));
  }
  // These homes are free now but were let before: the lease ended 30 to 150 days ago.
  for (const home of free.filter((one) => old(one, 420)).slice(0, 6))
    plans.push(pastLease(home, addDays(book.today, -30 - Math.round(random() * 120)), 11, random, parties));
  // The limits of 300 and 420 days keep the two groups apart, so no free home gets both a past and
  // an upcoming lease. upcomingLeases has values for five homes, hence the slice.
  plans.push(...upcomingLeases(book, free.filter((home) => !old(home, 300)).slice(0, 5), random, parties));
  // Changes the third ended plan in place, which must happen before withPeople copies the plans.
  // With fewer than three ended plans, none is canceled.
  const canceled = plans.filter((plan) => plan.status === 'ended')[2];
  if (canceled) {
    canceled.status = 'canceled';
    const reason = 'O inquilino foi transferido para outra cidade.';
    canceled.termination = {
      move_out_date: canceled.end_at!,
      reason,
      calculate_proportional_days: true,
      installments: [],
    };
  }
  return withPeople(plans, parties);
}

/** Gives some leases dates that need attention soon, so that the smart lists have rows. */
function withUrgentDates(index: number, home: StoredProperty, book: DemoBook, insurer: number): Partial<DemoLease> {
  const rent = home.rental_value!;
  // A yearly bond that runs out on the given day.
  const bond = (end: Day): DemoLease['guarantee'] =>
    guaranteeOf('surety_bond', addYears(end, -1), end, [insurer], {
      surety_bond_number: `0746.33.${index}18-2`,
      value: rent,
      capital_value: rent * 30,
    });
  // fireInsurance adds a year to its start, so this one ends 17 days from today.
  if (index === 0) return { insurances: [fireInsurance(rent, addYears(book.day(17), -1))] };
  if (index === 7) return { status: 'suspended' };
  // This bond ran out six days ago while the lease goes on.
  if (index === 10) return { guarantee: bond(book.day(-6)) };
  if (index === 12) {
    // The yearly price is twelve monthly payments: a rent of 2000 gives 166 a month and 1992 a
    // year.
    const [recurrent_value, end] = [percentOf(rent, 8.3), book.day(9)];
    const price = { value: toCents(recurrent_value * 12), recurrent_total: 12, recurrent_value };
    const details = { surety_bond_number: '0746.33.1218-2', ...price, property_damage: true, contract_fine: true };
    return { guarantee: guaranteeOf('migra_surety_bond', addYears(end, -1), end, [insurer], details) };
  }
  // The given end_at wins over the end that termsToday would work out from the months.
  return index === 13 ? { end_at: book.day(19), months: 14, indeterminate: false } : {};
}

/** The end of the current yearly insurance. If `forgotten`, the last renewal is missing. */
function lastYear(start: Day, until: Day, forgotten: boolean): Day {
  // Counts full years since the start. From 2021-03-10 to 2024-06-01 that is 3, so the result is
  // 2024-03-10, or 2023-03-10 if forgotten. A start in the future or a first year gives the start
  // itself.
  const years = Math.floor(daysBetween(start, until) / 365.25);
  return addYears(start, Math.max(years - Number(forgotten), 0));
}

/**
 * The base of a plan. `until` is the day up to which yearly contracts were renewed: today, or the
 * end of a past lease. The index spreads guarantees, items and missing renewals over the list.
 */
function ordinaryLease(
  property: StoredProperty,
  start: Day,
  until: Day,
  random: Random,
  { guarantors, insurer }: DemoParties,
  index: number,
): DemoLease {
  const one = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  const rent = property.rental_value!;
  const months = property.finality === 'commercial' ? 36 : 30;
  const end = lastDayOf(start, months);
  // Index 2 also gets the surety bond below, so its bond is the one with a missing renewal.
  const year = lastYear(start, until, index === 2);
  // All three are built and the index picks one, so the guarantor is drawn in any case. The
  // deposit has no sponsor yet; withPeople puts the tenant there.
  const guarantee = [
    guaranteeOf('guarantor', start, end, [one(guarantors).db_id], {
      guarantor_type: 'Pessoa física',
      value: rent * 12,
      description: 'Fiador com imóvel quitado',
    }),
    guaranteeOf('bail', start, end, [], {
      bail_type: 'Depósito em conta',
      value: rent * 3,
      description: 'Três aluguéis em poupança',
    }),
    guaranteeOf('surety_bond', year, addYears(year, 1), [insurer], {
      surety_bond_number: `0746.${10 + index}.${204 + index * 7}-${index % 10}`,
      value: rent,
      capital_value: rent * 30,
    }),
  ][index % 3]!;
  return {
    key: `home-${property.code}`,
    property,
    // A few days of rent wouldn't cover the agency's fee.
    first_rental_in_next_invoice: !start.endsWith('-01'),
    tenants: [],
    start,
    months,
    rent,
    dueDay: one(DUE_DAYS),
    fee: one([7, 8, 8, 8, 10]),
    follows: true,
    by: one(BY),
    lease_type: property.finality === 'commercial' ? 'commercial' : 'residential',
    annual_readjustment: index % 9 === 4 ? WITHOUT_READJUSTMENT : indexNamed(one(INDEXES)),
    guarantee,
    insurances: [fireInsurance(rent, lastYear(start, until, index % 7 === 3))],
    items: index % 3 === 1 ? monthlyItems(property, start) : index % 5 === 3 ? [punctual(rent)] : [],
  };
}

/**
 * Condominium fee and property tax, which the agency pays and the tenant pays back: the fee as long as the lease lasts, the
 * tax for a year at a time.
 */
function monthlyItems({ values }: StoredProperty, start: Day): LeaseItem[] {
  const item = (description: string, value: number, index: number): LeaseItem =>
    fillLeaseItem({
      description,
      value,
      repeat_value: value,
      behavior: 'charge_tenant_and_real_estate_manage',
      due_date: start,
      recurrent: true,
      repeat_index: index,
      repeat_total: 12,
      created_at: start,
    });
  // A missing or unreadable amount becomes 0 and gets no item. The tax is stored per year, so 1200
  // becomes 100 a month.
  const [condominium, iptu] = [Number(values['condominium']) || 0, Math.round(Number(values['iptu']) / 12) || 0];
  return [
    ...(condominium ? [{ ...item('Condomínio', condominium, 5), ongoing: true }] : []),
    ...(iptu ? [item('IPTU', iptu, 8)] : []),
  ];
}

/**
 * The value is negative because it lowers what the tenant pays: a rent of 2000 gives -100.
 */
const punctual = (rent: number): LeaseItem =>
  fillLeaseItem({
    description: 'Bonificação por pontualidade',
    value: -Math.round(rent * 0.05),
    behavior: 'credit_tenant_and_charge_landlord',
    until_due_date: true,
    include_in_dimob: true,
    recurrent: true,
    repeat_index: 4,
    repeat_total: 30,
  });

/** A lease that ended on the given day. */
function pastLease(
  property: StoredProperty,
  end: Day,
  months: number,
  random: Random,
  parties: DemoParties,
): DemoLease {
  // An end on 2024-05-20 with 7 months gives a start on 2023-10-01. October to May touches eight
  // months, which is why months is one higher below.
  const start = firstOfMonth(addMonths(end, -months));
  const plan = ordinaryLease(property, start, end, random, parties, Math.floor(random() * 9));
  // The earlier rent is 6 percent lower, rounded to steps of 50: 3000 becomes 2800.
  return {
    ...plan,
    key: `${plan.key}-before`,
    months: months + 1,
    rent: Math.round((plan.rent * 0.94) / 50) * 50,
    items: [],
    status: 'ended',
    end_at: end,
    indeterminate: false,
  };
}

/** Leases that wait for signatures and keys. Two of them were made online. */
function upcomingLeases(
  book: DemoBook,
  homes: readonly StoredProperty[],
  random: Random,
  parties: DemoParties,
): DemoLease[] {
  // The lists of days and steps are read by position, so more than five homes would get undefined
  // values.
  return homes.map((home, i) => {
    const plan = ordinaryLease(home, book.monthDay(1, [1, 5, 10, 1, 15][i]!), book.today, random, parties, i);
    const status = i === 3 ? 'not_approved' : 'in_progress';
    return {
      ...plan,
      status,
      steps: [1, 2, 4, 0, 3][i]!,
      items: [],
      insurances: [],
      ...(i < 2 && { source: 'digital_real_estate' }),
    };
  });
}

/** Gives each lease a tenant who was already a contact when it started, while there are any. */
function withPeople(plans: readonly DemoLease[], { renters, companies }: DemoParties): DemoLease[] {
  // Copies, because shift empties them and inventStays still reads the renters afterwards.
  const waiting = [...renters];
  const firms = [...companies];
  // The earliest lease takes the oldest contact, which keeps contacts from being younger than
  // their leases.
  return [...plans]
    .sort((one, other) => (one.start < other.start ? -1 : 1))
    .map((plan, i) => {
      // Some companies rent homes for their employees.
      const company =
        plan.status === undefined && plan.rent > 8000 && firms.length && i % 2 === 0 ? firms.shift() : undefined;
      // Once the waiting renters run out, renters are used again in turn.
      const tenant = company ?? waiting.shift() ?? renters[i % renters.length]!;
      const guarantee = plan.guarantee!.sponsors.length
        ? plan.guarantee!
        : { ...plan.guarantee!, sponsors: [tenant.db_id] };
      return {
        ...plan,
        guarantee,
        tenants: [tenant.db_id],
        ...(company && { irrf: true, lease_type: 'no_residential' }),
      };
    });
}

/** Vacation rentals: some past, one current, some in the future. */
export function inventStays(book: DemoBook, { renters }: DemoParties): DemoLease[] {
  const homes = book
    .all<StoredProperty>('property')
    .filter((home) => home.vacation_rental && home.active && home.status === 'available');
  // Days count from today, so [0, -2, 5, 2, 1] began two days ago and ends in three. The first
  // number is a position in homes.
  const stays: [home: number, from: number, nights: number, guests: number, installments: number][] = [
    [0, -48, 4, 2, 1],
    [1, -33, 6, 3, 2],
    [2, -19, 3, 2, 1],
    [0, -2, 5, 2, 1],
    [1, 12, 7, 4, 2],
    [3, 20, 10, 3, 3],
  ];
  return stays.flatMap(([place, from, nights, guests, parts], i) => {
    const home = homes[place];
    // With fewer vacation homes the stay is skipped, and the others keep their keys because these
    // count the rows.
    if (!home) return [];
    const [start, end] = [book.day(from), book.day(from + nights)];
    const total = home.rental_value! * nights;
    const due = (part: number): Day => addMonths(addDays(start, -12), part);
    // Turns 2024-05-09 into 09/05/24.
    const [first, last] = [start, end].map((day) => day.slice(2).split('-').toReversed().join('/'));
    // The first installment takes the remainder so that the parts add up to the total: 1000 in
    // three parts is 334, 333 and 333.
    const installments = Array.from({ length: parts }, (_, part) => ({
      value: part ? Math.floor(total / parts) : total - Math.floor(total / parts) * (parts - 1),
      due_date: due(part),
      description: `Parcela ${part + 1}/${parts}, ref. Locação temporada do(s) dia(s) ${first} 14:00h à ${last} 12:00h`,
      invoice_id: null,
    }));
    // A stay that ends today still counts as active, as do those in the future.
    const over = from + nights < 0;
    return {
      key: `stay-${i + 1}`,
      property: home,
      tenants: [renters[(i * 7 + 3) % renters.length]!.db_id],
      start,
      start_at: `${start}T14:00:00.000Z`,
      end_at: `${end}T12:00:00.000Z`,
      months: 0,
      duration: nights,
      duration_type: 'day',
      indeterminate: false,
      lease_type: 'vacation_rental' as const,
      status: over ? ('ended' as const) : ('active' as const),
      rent: total,
      daily_value: home.rental_value!,
      dueDay: 1,
      fee: 20,
      by: 'leticia-prado',
      annual_readjustment: WITHOUT_READJUSTMENT,
      guests,
      additional_guests: Math.max(guests - (home.vacation_charge_additional_guests ?? guests), 0),
      additional_value_guest: home.vacation_additional_value_guest,
      service_fee: home.service_fee,
      vacation_rental_receipt_option: {
        method: parts > 1 ? ('installments' as const) : ('in_cash' as const),
        installments,
      },
    };
  });
}
