/*
 * Invents the bulk of the demo deals around the properties and contacts already in the database.
 * Properties that are sold, rented or reserved get a deal that explains their status, and
 * available ones serve as the wishes of searching customers. Listing cards and one holiday stay
 * are added, and a last pass moves deals away from leads. The result is a list of plans; nothing
 * is stored here. One seeded number source drives the choices, so the order of the draws is part
 * of the outcome.
 */
import { priceOf } from '../asked-price.ts';
import { contactRecords, type StoredContact } from '#local/contacts/contact-records';
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { homes, people } from '#local/demo/story';
import { propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import type { DemoDeal } from './demo-plans.ts';
import { profileFor, shown } from './demo-wishes.ts';

/** Deals in addition to those that hold a property. */
const SEARCHING = 135;
/**
 * The cards go round the four stages in turn, so the first two stages get four and the other two
 * get three.
 */
const CARDS = 14;

/**
 * A name listed twice is drawn twice as often. The first entry is also used directly for the
 * newest property and the holiday stay.
 */
const BROKERS = ['bruno-nakamura', 'bruno-nakamura', 'sofia-camargo', 'sofia-camargo', 'thiago-barreto', 'ana-martins'];
/** Cumulative shares of the deals in progress by stage. */
const SPREAD = [0.3, 0.56, 0.76, 0.88, 0.95, 1];
const TASKS: [type: NonNullable<DemoDeal['task']>['type'], title: string][] = [
  ['call', 'Ligar para saber da decisão'],
  ['task', 'Separar três opções na região'],
  ['whatsapp', 'Mandar as fotos novas'],
  ['task', 'Pedir a simulação do financiamento'],
  ['call', 'Confirmar a visita de sábado'],
  ['task', 'Conferir os documentos'],
];
const PAYMENT = ['Financiamento bancário', 'À vista', 'Financiamento bancário', 'Permuta', 'Consórcio'];
const ROLES = ['Cônjuge', 'Pai', 'Mãe', 'Procurador'];
const COMMENTS = ['Fica para o ano que vem.', '', 'O banco aprovou só 60% do valor.', '', 'Ligamos quatro vezes.'];

/** Invents the deals of an agency of this size. Sold, rented and reserved properties get matching deals. */
export function inventDeals(
  services: Services,
  { database }: DemoAgency,
  book: DemoBook,
  reasons: readonly string[],
): DemoDeal[] {
  // Adding, removing or moving a draw shifts the ones after it and so changes the later deals.
  const random = randomNumbers(90_210);
  // The list must not be empty: the index would be 0 and the result undefined despite the type.
  const one = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  // People and homes of the story have their own deals, so they are left out here to keep those
  // deals free of contradictions.
  const cast = new Set(people.map((person) => book.find('contact', person.key).db_id));
  const contacts = contactRecords(services)
    .all(database, { active: true })
    .filter((contact) => !cast.has(contact.db_id));
  const told = new Set(homes.map((home) => book.find('property', home.key).db_id));
  const properties = propertyRecords(services)
    .all(database, { building: false, active: true })
    .filter((property) => !told.has(property.db_id) && !property.vacation_rental);
  const free = properties.filter((property) => property.status === 'available');
  const newest = free.toSorted((a, b) => a.created_at.localeCompare(b.created_at)).at(-1);

  // Builds what the invented deals for a property have in common. The stage and the days are
  // starting values that the callers replace.
  const begin = (property: StoredProperty, interest: 'buy' | 'rent', contact: StoredContact): DemoDeal => {
    const price = priceOf(property, interest);
    // Four in ten deals are at the asking price. The rest get 93 to 99 percent of it, rounded to
    // 5,000 for a purchase or 50 for a rent: 3,000 at 96 percent is 2,880 and becomes 2,900.
    const value =
      random() < 0.4
        ? price
        : Math.round((price * (0.93 + random() * 0.06)) / (interest === 'buy' ? 5000 : 50)) *
          (interest === 'buy' ? 5000 : 50);
    const rooms =
      property.bedroom && property.property_type !== 'Studio'
        ? ` de ${property.bedroom} ${property.bedroom > 1 ? 'dormitórios' : 'dormitório'}`
        : '';
    return {
      pipeline: interest === 'buy' ? 'sales' : 'rentals',
      title: `${property.property_type}${rooms} em ${property.neighborhood}`,
      contact: contact.db_id,
      user: BROKERS.includes(contact.manager) ? contact.manager : one(BROKERS),
      interest,
      stage: 0,
      value,
      since: 1,
      touched: 1,
      ...(interest === 'buy' && {
        income: Math.round(value / 45 / 500) * 500,
        values: { forma_pagamento: one(PAYMENT) },
      }),
      profile: [profileFor(property, random() < 0.6 ? [`${property.neighborhood}, São Paulo`] : [])],
    };
  };
  // A purchase pays 6 percent of the price, and about three in ten share it with a second broker.
  // For a rental the commission equals the deal's value, of which the broker gets 40 percent.
  const split = (deal: DemoDeal): DemoDeal['commission'] =>
    deal.interest === 'buy'
      ? {
          percent: 6,
          split: [
            [deal.user, 'Corretor', 45],
            ...(random() < 0.3 ? [[one(BROKERS), 'Captador', 10] as [string, string, number]] : []),
          ],
        }
      : { percent: 100, split: [[deal.user, 'Corretor', 40]] };

  const taken = properties.flatMap((property): DemoDeal[] => {
    const { status, db_id } = property;
    if (!['solded', 'rented', 'with_proposal', 'reserved'].includes(status)) return [];
    // A rented property had a rental deal even if it also has a sale price. Otherwise a sale price
    // decides for a purchase.
    const interest = status === 'rented' || !property.sale_value ? 'rent' : 'buy';
    const deal = begin(property, interest, one(contacts));
    const presented = (days: number): DemoDeal['presented'] => [shown(property, book.at(-days, '11:00'))];
    if (status === 'solded' || status === 'rented') {
      // Squaring the draw favors recent deals: 0.5 gives 12 + 75 = 87 days. The start lies at
      // least 15 days before the end, so the visit 12 days before it falls within the deal.
      const touched = 12 + Math.floor(random() ** 2 * 300);
      const since = touched + 15 + Math.floor(random() * 60);
      const hold = { property: db_id, proposal: true, status: 'deal_win' as const, from: -touched - 9, to: -touched };
      return [
        { ...deal, stage: 'win', since, touched, commission: split(deal), presented: presented(touched + 12), hold },
      ];
    }
    // Still open, so the last move is one to six days old and the reserve runs on for 10 to 29
    // days.
    const touched = 1 + Math.floor(random() * 6);
    const hold = {
      property: db_id,
      proposal: status === 'with_proposal',
      status: 'active' as const,
      from: -touched,
      to: 10 + Math.floor(random() * 20),
    };
    const stage = status === 'with_proposal' ? 3 : 4;
    return [
      {
        ...deal,
        stage,
        since: touched + 20,
        touched,
        presented: presented(touched + 3),
        commission: split(deal),
        hold,
      },
    ];
  });

  const searching = Array.from({ length: SEARCHING }, (_, i): DemoDeal => {
    const wanted = one(free);
    // A property offered both ways is split evenly; with one price, that price decides.
    const interest = wanted.sale_value && (!wanted.rental_value || random() < 0.5) ? 'buy' : 'rent';
    const deal = begin(wanted, interest, one(contacts));
    const lost = random() < 0.27;
    const share = random();
    // Finds the first cumulative share above the draw: 0.6 passes 0.3 and 0.56 and stops at 0.76,
    // which is index 2. The last share is 1 and the draw stays below it, so there is a match.
    const stage = SPREAD.findIndex((end) => share < end);
    // Cubing keeps open deals fresh: a draw of 0.5 gives 4 days out of at most 31. Lost ones
    // spread evenly over 3 to 242 days.
    const touched = lost ? 3 + Math.floor(random() * 240) : Math.floor(random() ** 3 * 32);
    const since = touched + Math.floor(random() * 45);
    // The further a deal got, the more homes were shown, up to three; stage 0 has none. The first
    // is the wanted one, seen in person. The day is held at 0 or earlier, so a new deal has no
    // visit in the future.
    const presented = Array.from({ length: Math.min(3, stage) }, (_one, n) =>
      shown(n ? one(free) : wanted, book.at(-Math.max(0, since - 2 - n), '15:00'), n ? 'Site' : 'in person'),
    );
    const [type, title] = TASKS[i % TASKS.length]!;
    // A lost deal keeps the stage it had reached, capped at index 3, and gets no activity. Of the
    // open ones, three in five get one, due between three days ago and eight days ahead. Later
    // spreads override the fields taken from the shared start.
    return {
      ...deal,
      // Give deals that match the newest property to this broker: his notifications mention it.
      ...(wanted === newest && stage < 3 && { user: BROKERS[0]! }),
      stage: lost ? 'lost' : stage,
      ...(lost && { lostAt: Math.min(stage, 3), reason: one(reasons), comment: one(COMMENTS) }),
      since,
      touched,
      presented,
      ...(!lost && i % 5 < 3 && { task: { type, title, inDays: Math.floor(random() * 12) - 3 } }),
      ...(i % 7 === 3 && {
        participants: [{ participant_id: String(one(contacts).db_id), participant_type: 'person', type: one(ROLES) }],
      }),
      ...(stage > 2 && { commission: split(deal) }),
    };
  });
  const leads = new Set(contacts.filter(({ type }) => type === 'lead').map(({ db_id }) => db_id));
  // Holds the contact that stands in for a lead, beginning with the first contact that is not one.
  // Later it is the last such contact met in the list: with 9 as a lead, the contacts 7, 9, 12
  // become 7, 7, 12.
  let client = contacts.find(({ type }) => type !== 'lead')!.db_id;
  // A lead with a deal becomes a contact, so use another contact.
  return [
    ...taken,
    ...pinned(searching),
    ...listings(contacts, random),
    ...stays(services, database, book, contacts),
  ].map((deal) => ({ ...deal, contact: leads.has(deal.contact!) ? client : (client = deal.contact!) }));
}

/** A deal for a week in a holiday home, with its reserve. */
function stays(services: Services, database: string, book: DemoBook, contacts: readonly StoredContact[]): DemoDeal[] {
  const home = propertyRecords(services)
    .all(database, { building: false, active: true, status: 'available' })
    .findLast((property) => property.vacation_rental);
  // Without an available holiday home there is no stay, and the list simply lacks this deal.
  if (!home) return [];
  // The stay and its reserve use the same days. The rental value counts per night, so seven nights
  // at 400 make 2,800.
  const [from, to] = [150, 157];
  return [
    {
      pipeline: 'rentals',
      title: `Uma semana em ${home.neighborhood}`,
      description: 'Vem para um congresso e traz a família. Chega depois das 18h.',
      contact: contacts.at(-1)!.db_id,
      user: BROKERS[0]!,
      interest: 'vacation_rental',
      stage: 1,
      value: (home.rental_value ?? 0) * (to - from),
      stay: [from, to],
      since: 3,
      touched: 1,
      presented: [shown(home, book.at(-2, '11:00'))],
      hold: { property: home.db_id, proposal: false, status: 'active', from, to },
    },
  ];
}

/** Makes some deals in progress favorites. */
function pinned(deals: DemoDeal[]): DemoDeal[] {
  // Later deals overwrite earlier ones, so the map ends up with the last sales deal of each stage
  // after the first.
  const first = new Map<string, DemoDeal>();
  for (const deal of deals)
    if (typeof deal.stage === 'number' && deal.stage > 0 && deal.pipeline === 'sales')
      first.set(String(deal.stage), deal);
  // Compares the objects themselves, so one deal per stage is marked and others in the same stage
  // are not. Stage 3 is left without a favorite.
  return deals.map((deal) =>
    first.get(String(deal.stage)) === deal && deal.stage !== 3 ? { ...deal, favorite: 1 } : deal,
  );
}

/** Cards for properties that the agency would like to list. They have no value. */
function listings(contacts: readonly StoredContact[], random: () => number): DemoDeal[] {
  // At least one contact needs the tag 'property-owner'; with none, reading the owner's address
  // below would throw.
  const owners = contacts.filter((contact) => contact.tags.includes('property-owner'));
  return Array.from({ length: CARDS }, (_, i): DemoDeal => {
    const owner = owners[Math.floor(random() * owners.length)]!;
    const touched = Math.floor(random() * 20);
    // The title falls back to the owner's name if no address is known. The remainder of 4 has to
    // stay within the stages of the 'listings' group.
    return {
      pipeline: 'listings',
      title: String(owner.values['address'] ?? owner.name),
      description: `${owner.name} pensa em ${i % 2 ? 'alugar' : 'vender'}.`,
      contact: owner.db_id,
      user: BROKERS[i % BROKERS.length]!,
      interest: 'buy',
      stage: i % 4,
      value: 0,
      since: touched + 6,
      touched,
    };
  });
}
