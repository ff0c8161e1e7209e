import { isMeeting } from '#calendar/appointment-kinds';
import { plainAddress, propertyRecords, type StoredProperty } from '#local/properties/property-records';
import type { Services } from '#local/services';
import { addressLine } from '#properties/address-line';
import type { StoredItem } from './calendar-records.ts';

const BETWEEN_HOMES = '; ';

/** Where the participants meet: the typed place, or every home that they visit. `homes` are homes as they were. */
export function placeOf(
  services: Services,
  database: string,
  { kind, location, properties }: StoredItem,
  homes: readonly StoredProperty[],
): string {
  if (!isMeeting(kind)) return '';
  if (location?.address) return location.address;
  const places = properties.map(({ id }) => {
    const home = homes.find(({ db_id }) => db_id === id) ?? propertyRecords(services).get(database, id);
    return [addressLine(home), home?.neighborhood].filter(Boolean).join(', ');
  });
  return [...new Set(places.filter(Boolean))].join(BETWEEN_HOMES);
}

export const hasSeveralHomes = (place: string): boolean => place.includes(BETWEEN_HOMES);

const ABBREVIATED: Readonly<Record<string, string>> = {
  r: 'rua',
  av: 'avenida',
  al: 'alameda',
  pc: 'praca',
  pca: 'praca',
  tv: 'travessa',
  trav: 'travessa',
  est: 'estrada',
  estr: 'estrada',
  rod: 'rodovia',
  lgo: 'largo',
  dr: 'doutor',
  dra: 'doutora',
  prof: 'professor',
  profa: 'professora',
  eng: 'engenheiro',
  cel: 'coronel',
  cap: 'capitao',
  gen: 'general',
  gal: 'general',
  mal: 'marechal',
  sta: 'santa',
  sto: 'santo',
  ap: 'apartamento',
  apt: 'apartamento',
  apto: 'apartamento',
  bl: 'bloco',
  jd: 'jardim',
  vl: 'vila',
};

/** The street, the number, the unit and the neighborhood, each in one spelling. */
const partsOf = (home: string): string[] =>
  home
    .split(/,| - |\s(?=\d)/)
    .map((part) =>
      plainAddress(part)
        .split(' ')
        .map((word) => ABBREVIATED[word] ?? word)
        .join(' '),
    )
    .filter(Boolean);

/** A house number, a unit or a block. */
const LEADS_THERE = /\d|^bloco\b/;

/**
 * Whether visitors who know only the first place would miss the second. Another spelling and an added neighborhood
 * don't lead them elsewhere.
 */
export function leadsElsewhere(was: string, now: string): boolean {
  const [before, after] = [was, now].map((place) => place.split(BETWEEN_HOMES).map(partsOf)) as [
    string[][],
    string[][],
  ];
  if (before.length !== after.length) return true;
  return before.some((parts, index) => {
    const gone = parts.filter((part) => !after[index]!.includes(part));
    const added = after[index]!.filter((part) => !parts.includes(part));
    return (gone.length > 0 && added.length > 0) || [...gone, ...added].some((part) => LEADS_THERE.test(part));
  });
}
