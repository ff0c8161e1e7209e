/*
 * Turns planned demo deals into stored records, together with their histories, reserves and
 * planned activities. Boards, reasons and rotations are written first, because the deals find
 * their group and stages in the demo book and the invented ones draw on the reasons. Plans are
 * then written from oldest to newest, and each takes its number from a counter on the group object
 * in the book. Links and saved filters follow at the end, as they refer to deals and boards kept
 * by then. The 'crowd' story leaves this path early and gets a simple bulk of deals instead.
 */
import { percentOf, sumMoney } from '#core/money/money';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { applyHomeState } from '#local/homes/home-state';
import type { Services } from '#local/services';
import { tellHistory } from '#local/timeline/history';
import { contactRecords } from '#local/contacts/contact-records';
import { commissionsOf, type DemoDeal } from './demo-plans.ts';
import { writeDemoFilters } from './demo-filters.ts';
import { type DemoPipeline, writeDemoPipelines, writeDemoReasons, writeDemoRotations } from './demo-pipelines.ts';
import { dealRecords, newDeal, type StoredDeal } from '../deal-records.ts';
import { tellOfDeal } from '../deal-saving.ts';
import { inventDeals } from './invented-deals.ts';
import { inventProposals } from './invented-proposals.ts';
import { pipelineGroups } from '../pipelines/pipeline-records.ts';
import { reserveRecords } from '../reserves/reserve-records.ts';
import { tellOfReserve } from '../reserves/reserve-histories.ts';
import { storyDeals } from './story-deals.ts';

const CROWD = 200;

/** Writes the pipeline groups, the deals of the story, and invented ones. */
export function writeDemoDeals(services: Services, agency: DemoAgency, book: DemoBook): void {
  writeDemoPipelines(services, agency, book);
  const reasons = writeDemoReasons(services, agency);
  writeDemoRotations(services, agency, book);
  // The crowd needs volume and not a story, so plans, links and filters are skipped for it.
  if (agency.story === 'crowd') return writeCrowd(services, agency, book);
  const plans =
    agency.story === 'homes'
      ? [...storyDeals(book), ...inventDeals(services, agency, book, reasons)]
      : inventProposals(services, agency, book, reasons);
  // Write the oldest deals first, because their numbers count up.
  for (const plan of plans.sort((a, b) => b.since - a.since)) writeDeal(services, agency.database, book, plan);
  // writeDeal raises group.next on the object held by the book, not in the database. This stores
  // the final counter once per group; without it the next new deal would reuse a number.
  for (const { group } of book.all<DemoPipeline>('pipeline'))
    pipelineGroups(services).update(agency.database, group.db_id, { next: group.next });
  linkDeals(services, agency, book);
  if (agency.story === 'homes') writeDemoFilters(services, agency, book);
}

/**
 * Writes one plan with everything that hangs on it. The deal is inserted first, since its history,
 * reserve and activity need its id.
 */
function writeDeal(services: Services, database: string, book: DemoBook, plan: DemoDeal): void {
  const { group, stages } = book.find<DemoPipeline>('pipeline', plan.pipeline);
  const open = typeof plan.stage === 'number';
  // The day count also seeds the time of day, so the result is repeatable. For 20 days, clock
  // gives hour 9 + 20 % 9 = 11 and minute 340 % 60 = 40, so 11:40.
  const at = book.written(book.day(-plan.since), clock(plan.since));
  const closed = open ? '' : book.written(book.day(-plan.touched), clock(plan.touched + 3));
  // A closed deal made its last move at the moment it closed, so both dates agree.
  const moved = open ? book.written(book.day(-plan.touched), clock(plan.touched)) : closed;
  // A won deal stands in the last stage. A lost one stays where it was given up, so a plan with
  // 'lost' must also set lostAt.
  const place =
    plan.stage === 'win' ? stages.at(-1)! : stages[plan.stage === 'lost' ? plan.lostAt! : (plan.stage as number)]!;
  const { commission, commission_percent, commissions } = commissionsOf(plan, book);
  // Commissions and search profiles share one run of entry ids: two commissions take 1 and 2, the
  // first profile gets 3, and last_entry is then 3. The net commission is what the shares leave
  // over: for a sale of 1,000,000 at 6 percent with one share of 45 percent, 60,000 - 27,000 =
  // 33,000. The down payment and income are set just for purchases on a 'default' board.
  const given: Partial<StoredDeal> & Pick<StoredDeal, 'group' | 'number' | 'stage'> = {
    title: plan.title,
    description: plan.description ?? '',
    group: group.db_id,
    number: group.next++,
    stage: place.db_id,
    status: open ? 'in progress' : (plan.stage as 'win' | 'lost'),
    date_close: closed,
    lost_reason: plan.reason ?? '',
    lost_comment: plan.comment ?? '',
    interest: plan.interest,
    value: plan.value,
    ...(plan.interest === 'buy' &&
      group.pipeline_type === 'default' && {
        entry_value: percentOf(plan.value, 20),
        monthly_income: plan.income ?? null,
      }),
    ...(plan.stay && { vacation_start: book.at(plan.stay[0], '14:00'), vacation_end: book.at(plan.stay[1], '12:00') }),
    commission,
    commission_percent,
    commissions,
    net_commission: sumMoney([commission, ...commissions.map((entry) => -entry.value)]),
    last_entry: commissions.length + (plan.profile?.length ?? 0),
    profile: (plan.profile ?? []).map((profile, i) => ({ ...profile, db_id: commissions.length + i + 1 })),
    contact_id: plan.contact,
    user: plan.user,
    favorite: plan.favorite ?? 0,
    participants: plan.participants ?? [],
    properties_presented: plan.presented ?? [],
    values: plan.values ?? {},
    send_property_match: plan.since % 3 === 0,
    moved: { at: moved, by: plan.user, stage: place.db_id, status: 'in progress' },
    updated_at: moved,
  };
  const deal = dealRecords(services).insert(database, newDeal(given, plan.user, at));
  if (plan.key) book.keep('deal', plan.key, deal);
  // The status is passed explicitly, because the stored deal may already be won or lost while this
  // entry tells of its start.
  tellOfDeal(services, database, deal, 'deal_created', plan.user, { at, status: 'in progress' });
  if (!open)
    tellOfDeal(services, database, deal, plan.stage === 'win' ? 'deal_win' : 'deal_lost', plan.user, {
      at: closed,
      description: deal.lost_comment,
    });
  if (plan.hold) writeReserve(services, database, book, deal, plan.hold);
  if (plan.task) writeTask(services, database, book, deal, plan.task);
}

/** A plausible time within office hours. */
const clock = (seed: number): string =>
  `${String(9 + (seed % 9)).padStart(2, '0')}:${String((seed * 17) % 60).padStart(2, '0')}`;

function writeReserve(
  services: Services,
  database: string,
  book: DemoBook,
  deal: StoredDeal,
  hold: NonNullable<DemoDeal['hold']>,
): void {
  // A reserve without a proposal has value 0 and no guarantee. Its creation day is capped at
  // yesterday: a hold from day 150 was created on day -1, one from day -5 on day -5.
  const reserve = reserveRecords(services).insert(database, {
    proposal: hold.proposal,
    status: hold.status,
    finality: deal.interest === 'buy' ? 'sale' : deal.interest,
    start: book.at(hold.from, '10:00'),
    end: book.at(hold.to, '23:59'),
    value: hold.proposal ? deal.value : 0,
    guarantee: hold.proposal && deal.interest === 'rent' ? { surety_bond: true } : {},
    description: hold.note ?? '',
    property_id: hold.property,
    contact_id: deal.contact_id,
    deal_id: deal.db_id,
    user: hold.user ?? deal.user,
    created_at: book.at(Math.min(hold.from, -1), '10:00'),
  });
  if (hold.key) book.keep('reserve', hold.key, reserve);
  tellOfReserve(services, database, reserve, reserve.user);
  // This comes after the insert because the call is given the property's id and not the reserve
  // itself.
  if (deal.interest === 'vacation_rental') applyHomeState(services, database, reserve.property_id);
}

/** A planned activity is in the histories until it is done. */
function writeTask(
  services: Services,
  database: string,
  book: DemoBook,
  deal: StoredDeal,
  { type, title, inDays }: NonNullable<DemoDeal['task']>,
): void {
  const contact = deal.contact_id ? contactRecords(services).get(database, deal.contact_id) : undefined;
  // The deal number seeds the time, which spreads the activities over the day: number 10 gives
  // 10:50.
  const initial_date = book.at(inDays, clock(deal.number));
  // The entry is filed under the deal and, if there is one, under its contact. An activity planned
  // for today (0) still counts as scheduled; negative days are overdue.
  tellHistory(services, database, {
    of: [['deal', deal.db_id], ...(contact ? [[contact.type, contact.db_id] as [typeof contact.type, number]] : [])],
    type,
    details: { title, description: title, initial_date, date_status: inDays < 0 ? 'overdue' : 'scheduled' },
    links: { type: 'Deal', link_id: String(deal.db_id), title: deal.title },
    by: deal.user,
    at: deal.updated_at,
    future: true,
  });
}

function linkDeals(services: Services, { database, story }: DemoAgency, book: DemoBook): void {
  if (story !== 'homes') return;
  const [studio, flat] = [
    book.find<StoredDeal>('deal', 'tatiana-aspicuelta'),
    book.find<StoredDeal>('deal', 'tatiana-perdizes'),
  ];
  // Each deal stores its own list of links, so the relation is written from both sides.
  dealRecords(services).update(database, studio.db_id, { links: [{ type: 'related', deal_id: flat.db_id }] });
  dealRecords(services).update(database, flat.db_id, { links: [{ type: 'related', deal_id: studio.db_id }] });
}

/** Writes a group whose stages have more than one page. */
function writeCrowd(services: Services, { database, administrator }: DemoAgency, book: DemoBook): void {
  const { group, stages } = book.find<DemoPipeline>('pipeline', 'sales');
  const contacts = contactRecords(services).all(database, { type: ['person', 'organization'] });
  // The fixed seed makes runs repeatable. Value and stage draw from it in turn, so swapping them
  // changes the data.
  const random = randomNumbers(2000);
  const records = dealRecords(services);
  for (let number = 1; number <= CROWD; number++) {
    // Spreads the deals evenly over 400 days, two days apart: number 1 is 398 days old and number
    // 200 is from day 0. Higher numbers are therefore newer.
    const since = Math.round(((CROWD - number) / CROWD) * 400);
    const at = book.written(book.day(-since), clock(number));
    const contact = contacts[number % contacts.length]!;
    // Gives 200,000 to 2,150,000 in steps of 50,000.
    const value = 50_000 * (4 + Math.floor(random() * 40));
    // The exponent pushes deals towards the early stages: with five stages, a draw of 0.5 becomes
    // about 0.35 and lands on index 1 instead of 2.
    const stage = stages[Math.floor(random() ** 1.5 * stages.length)]!.db_id;
    records.insert(
      database,
      newDeal(
        { group: group.db_id, number, stage, title: `Compra ${number}`, contact_id: contact.db_id, value },
        administrator,
        at,
      ),
    );
  }
  pipelineGroups(services).update(database, group.db_id, { next: CROWD + 1 });
}
