/*
 * Invents demo properties from a stream of random numbers and a list of owner keys. `inventHome`
 * picks a place and a kind first, and derives area, rooms, age, prices and costs from them, so
 * that the fields fit together. Each draw advances the shared stream, so adding, removing or
 * moving one changes the values of those that follow, also in later properties that use the same
 * stream.
 */
import type { StoryHome } from '#local/demo/story';
import { type DemoPlace, demoPlaces } from './demo-places.ts';

type Kind = StoryHome['type'] | 'Sobrado' | 'Conjunto comercial';

/** A property of the story or an invented one, with the fields that lists need. */
export interface DemoHome extends Omit<StoryHome, 'type' | 'status' | 'owners'> {
  /**
   * Wider than the type in the story, which is why the inherited field is omitted above.
   */
  type: Kind;
  status: StoryHome['status'] | 'with_proposal' | 'pending';
  /** Keys of contacts, with their shares. */
  owners: [contact: number, share: number][];
  active: boolean;
  /** How many days ago it was listed and last changed. */
  since: number;
  touched: number;
  nearby: string[];
}

/** The share of each kind among the properties, and the range of its area. */
const KINDS: [kind: Kind, share: number, from: number, to: number][] = [
  ['Apartamento', 0.6, 48, 165],
  ['Studio', 0.12, 24, 40],
  ['Casa', 0.07, 110, 320],
  ['Sobrado', 0.06, 100, 240],
  ['Cobertura', 0.05, 120, 260],
  ['Sala comercial', 0.05, 32, 90],
  ['Conjunto comercial', 0.03, 90, 240],
  ['Loja', 0.02, 60, 180],
];
/**
 * The shares add up to 1, as `weighed` expects.
 */
const STATUSES: [status: DemoHome['status'], share: number][] = [
  ['available', 0.73],
  ['rented', 0.12],
  ['solded', 0.07],
  ['with_proposal', 0.04],
  ['reserved', 0.02],
  ['pending', 0.02],
];
/**
 * A name that appears twice is drawn twice as often: 2 in 7 instead of 1 in 7.
 */
const BROKERS = [
  'bruno-nakamura',
  'bruno-nakamura',
  'sofia-camargo',
  'sofia-camargo',
  'thiago-barreto',
  'ana-martins',
  'leticia-prado',
];

const isWork = (kind: Kind): boolean => ['Sala comercial', 'Conjunto comercial', 'Loja'].includes(kind);
/**
 * For example, 1234 with a step of 50 gives 25 * 50 = 1250.
 */
const rounded = (value: number, step: number): number => Math.round(value / step) * step;

/** Invents a property in São Paulo at a realistic price. The same random numbers give the same property. */
export function inventHome(random: () => number, index: number, owners: readonly number[]): DemoHome {
  const one = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  // Gives whole numbers and includes both ends, hence the + 1.
  const between = (from: number, to: number): number => from + Math.floor(random() * (to - from + 1));
  const weighed = <T extends readonly [unknown, number, ...unknown[]]>(list: readonly T[]): T => {
    // Subtracts the shares until the rest falls below 0. With KINDS, 0.65 leaves 0.05 after
    // 'Apartamento' and -0.07 after 'Studio', so it picks 'Studio'. The first entry steps in if
    // rounding errors leave a rest at the end.
    let rest = random();
    return list.find(([, share]) => (rest -= share) < 0) ?? list[0]!;
  };
  const place: DemoPlace = one(demoPlaces);
  const [street, zipCode] = one(place.streets);
  const [type, , from, to] = weighed(KINDS);
  const area = between(from, to);
  const house = type === 'Casa' || type === 'Sobrado';
  const work = isWork(type);
  // An apartment of 100 square metres gives 100 / 34 = 2.94, shifted by -0.5 to 0.1, so it gets 2
  // or 3 bedrooms. The limits keep homes between 1 and 4.
  const bedrooms = work
    ? 0
    : type === 'Studio'
      ? 1
      : Math.min(4, Math.max(1, Math.round(area / (house ? 55 : 34) + random() * 0.6 - 0.5)));
  // Homes with several bedrooms keep at least one that is no suite.
  const suites = bedrooms > 1 ? between(area > 85 ? 1 : 0, Math.max(1, bedrooms - 1)) : 0;
  const built = type === 'Studio' ? between(2008, 2024) : between(house ? 1962 : 1976, 2024);
  // Newer buildings cost more. Houses cost less per square metre, as their area includes the ground.
  const level = (0.82 + (built - 1970) / 170 + random() * 0.16) * (house ? 0.74 : type === 'Cobertura' ? 1.12 : 1);
  // One draw decides both offers: below 0.28 only rent, from 0.4 only sale, and both in between.
  // Studios can be rented at any value.
  const offer = random();
  const [status] = weighed(STATUSES);
  const rents = status === 'rented' || (status !== 'solded' && (offer < 0.4 || type === 'Studio'));
  // `|| !rents` makes sure that each property has at least one of the two prices.
  const sells = status === 'solded' || (status !== 'rented' && (offer > 0.28 || !rents));
  // The exponent favours recent days: a draw of 0.5 gives 4 + 296 = 300 days, not 454.
  const since = 4 + Math.floor(random() ** 1.6 * 900);
  const couple = random() < 0.25;
  const first = one(owners);
  // Drawn even for a single owner. If both draws hit the same contact, it owns 100% alone.
  const second = one(owners);
  // Fields are evaluated from top to bottom, so their order is also the order of the draws.
  return {
    key: `invented-${index}`,
    type,
    address: `${street}, ${between(40, 1900)}`,
    complement: house ? '' : type === 'Loja' ? 'Loja' : `${work ? 'Conj.' : 'Apto.'} ${between(1, 18)}${between(1, 4)}`,
    neighborhood: place.neighborhood,
    zipCode,
    latitude: Number((place.latitude + (random() - 0.5) * 0.013).toFixed(6)),
    longitude: Number((place.longitude + (random() - 0.5) * 0.013).toFixed(6)),
    area,
    bedrooms,
    suites,
    bathrooms: work ? between(1, 2) : Math.max(1, suites + (area < 80 ? 1 : between(1, 2))),
    garages: type === 'Studio' || type === 'Loja' ? between(0, 1) : Math.min(4, Math.round(area / 75 + random())),
    built,
    ...(rents && { rent: rounded(place.rent * area * level * (area > 120 ? 0.82 : 1), 50) }),
    ...(sells && { sale: rounded(place.sale * area * level, 5000) }),
    condominium: house || type === 'Loja' ? 0 : rounded(area * (type === 'Studio' ? 15 : 10.5 + random() * 4), 10),
    iptu: rounded(area * place.sale * level * 0.0028, 12),
    owners:
      couple && first !== second
        ? [
            [first, 50],
            [second, 50],
          ]
        : [[first, 100]],
    broker: one(BROKERS),
    status,
    active: random() > 0.05,
    since,
    touched: Math.min(since, Math.floor(random() ** 2 * 160)),
    title: '',
    nearby: place.nearby,
  };
}
