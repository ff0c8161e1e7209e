/*
 * Turns the deals of the demo story into complete deal plans. Each plan starts from the story's
 * deal, gains defaults derived from its home and its age, and is then overlaid with the
 * hand-written details stored under the same key. The demo book resolves keys to stored records
 * and offsets to dates, so the contacts and properties must be in the book before the plans are
 * made.
 */
import { type StoryDeal, deals, homes } from '#local/demo/story';
import type { DemoBook } from '#local/demo/book';
import type { StoredProperty } from '#local/properties/property-records';
import type { DemoDeal } from './demo-plans.ts';
import { profileFor, shown } from './demo-wishes.ts';

/**
 * A hold is written without its property, which planOf fills in from the deal's home. Its offsets
 * have the opposite sign to touched: a won deal touched 93 days ago has a hold that ends at -93.
 */
type More = Partial<Omit<DemoDeal, 'hold'>> & { hold?: Omit<NonNullable<DemoDeal['hold']>, 'property'> };

const ana = 'ana-martins';
const bruno = 'bruno-nakamura';

/** Details of the story's deals that the story itself doesn't have. */
const MORE: Record<string, More> = {
  'caio-pinheiros': {
    touched: 430,
    commission: { percent: 100, split: [[bruno, 'Corretor', 40]] },
    hold: { proposal: true, status: 'deal_win', from: -440, to: -430 },
  },
  'luiza-bela-vista': {
    touched: 276,
    commission: { percent: 100, split: [[bruno, 'Corretor', 100]] },
    hold: { proposal: true, status: 'deal_win', from: -284, to: -276 },
  },
  'rogerio-moema': {
    touched: 93,
    income: 78_000,
    commission: { percent: 6, split: [[ana, 'Corretora', 50]] },
    hold: { proposal: true, status: 'deal_win', from: -104, to: -93 },
  },
  'tatiana-aspicuelta': {
    touched: 4,
    favorite: 1,
    description: 'Trabalha na Vila Madalena e quer ir a pé. Mudança até o fim do próximo mês.',
    hold: {
      key: 'aspicuelta',
      proposal: false,
      status: 'expired',
      from: -4,
      to: -1,
      user: ana,
      note: 'Aguardando os documentos da locatária.',
    },
  },
  'andre-sumare': {
    touched: 3,
    favorite: 1,
    income: 54_000,
    values: { forma_pagamento: 'Financiamento bancário' },
    description: 'Casal com dois filhos. Precisa de quintal e de um cômodo para o escritório.',
    commission: { percent: 6, split: [[ana, 'Corretora', 50]] },
    hold: { proposal: false, status: 'active', from: -3, to: 12, note: 'Reservada até a resposta do banco.' },
  },
  'beatriz-perdizes': { touched: 2, income: 19_500, description: 'Primeiro imóvel, com FGTS na entrada.' },
  'paulo-aspicuelta': { touched: 2, description: 'Pediu fotos da vista e da área comum.' },
  'tatiana-perdizes': {
    touched: 30,
    lostAt: 2,
    reason: 'Preço acima do orçamento',
    comment: 'Preferiu alugar por mais um ano.',
  },
};

/** The next two commissions to be paid. */
const DUE = ['luiza-bela-vista', 'rogerio-moema'];

export function storyDeals(book: DemoBook): DemoDeal[] {
  return deals.map((deal) => planOf(deal, book));
}

function planOf({ key, contact, home, broker, interest, ...deal }: StoryDeal, book: DemoBook): DemoDeal {
  const property = book.find<StoredProperty>('property', home);
  // Hold and commission are taken out because they need additions below. A deal without an entry
  // yields an empty object and keeps the defaults.
  const { hold, commission, ...more } = MORE[key] ?? {};
  // The neighborhood is read from the story's home, so each deal must name a home that is in that
  // list.
  const listed = homes.find((one) => one.key === home)!;
  // The order of the spreads decides who wins: details in `more` replace the defaults above them,
  // such as touched, which otherwise equals since. The property is presented two days after the
  // start, but at least one day ago: since 10 gives -8, and since 2 gives -1. A due date is added
  // only to a commission that exists, so a key in DUE has no effect without one.
  return {
    ...deal,
    key,
    pipeline: interest === 'rent' ? 'rentals' : 'sales',
    contact: book.find('contact', contact).db_id,
    user: broker,
    interest,
    touched: deal.since,
    profile: [profileFor(property, [`${listed.neighborhood}, São Paulo`])],
    presented: [shown(property, book.at(-Math.max(1, deal.since - 2), '15:30'))],
    ...more,
    ...(commission && { commission: { ...commission, ...(DUE.includes(key) && { due: book.day(6) }) } }),
    ...(hold && { hold: { ...hold, property: property.db_id } }),
  };
}
