/*
 * Keeps the neighborhoods of each agency and offers them to pickers and filters. Entries get in by
 * three ways: clients save them through the kept list, where `checked` validates them; a property
 * that names an unknown place adds it through `listNeighborhood`; and `writeNeighborhoods` fills
 * in the start list. The last two insert directly, without passing `checked`. Names are looked up
 * in folded form, so accents don't make two entries out of one place. The same name may stand once
 * for each city.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import { shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import type { Property } from '#properties/property';
import type { Neighborhood } from '#settings/neighborhood';
import { namedOr400, registerKeptList } from './kept-list.ts';
import { openOnce } from '#local/store/open-once';
import { states } from './states.ts';

export type StoredNeighborhood = Omit<Neighborhood, 'db_id'> & Stored;

/** The neighborhoods where an agency works. Properties store the names of their neighborhood and city. */
export const neighborhoods = openOnce<StoredNeighborhood>({
  name: 'neighborhood',
  columns: { name: (one) => foldAccents(one.name), city: (one) => one.city.name, active: (one) => one.active },
  orders: [['name']],
  // Searches look at name, zone and city, but not at the country. Otherwise "bras" would match
  // every entry in "Brasil".
  words: (one) => [one.name, one.zone, one.city.name],
});

export function registerNeighborhoods(services: Services): void {
  const records = neighborhoods(services);
  registerKeptList<StoredNeighborhood>(services, {
    records,
    plural: '/neighborhoods',
    single: '/neighborhoods',
    wrap: shapeOf<StoredNeighborhood>('neighborhood'),
    read: ({ database, query }) => {
      const { search_text: search = '', city, cursor = '', with_inactives } = query;
      // A missing or empty city adds no condition. Only the exact text "true" lifts the limit to
      // active entries.
      const where = { ...(city && { city }), ...(with_inactives !== 'true' && { active: true }) };
      const { rows, ...page } = records.page(database, { where, search, cursor, order: ['name'], limit: 200 });
      return { neighborhoods: rows, ...page };
    },
    nameOf: ({ name }) => name,
    logged: true,
    // The result is built from named fields alone, so whatever else a client sends is dropped
    // here.
    checked: ({ active = true, zone, city, ...sent }, database, before) => {
      const name = namedOr400(sent.name);
      const { administrative_area_level_1 = '', country = 'Brasil' } = city ?? {};
      const place = { name: namedOr400(city?.name), administrative_area_level_1, country };
      // The name is compared folded and the city as written: "Bras" in "São Paulo" meets an
      // existing "Brás" there, while "Pompeia" in "Santos" doesn't meet the one in "São Paulo".
      const taken = records.all(database, { name: foldAccents(name), city: place.name });
      // For a new entry `before` is undefined, so one match is enough to refuse. An edited entry
      // finds itself and must not count.
      if (taken.some((other) => other.db_id !== before?.db_id)) refuse(409, 'Neighborhood already exists');
      return { name, active, zone: zone ?? '', city: place };
    },
  });
}

/** Adds a property's neighborhood, so that searches and filters can offer it. An inactive one stays inactive. */
export function listNeighborhood(
  services: Services,
  database: string,
  { neighborhood, city, state, country }: Pick<Property, 'neighborhood' | 'city' | 'state' | 'country'>,
): void {
  const [name, town] = [neighborhood.trim(), city.trim()];
  if (!name || !town) return;
  const records = neighborhoods(services);
  // Inactive namesakes are looked up too. If only active ones were, saving a property would add a
  // second, active entry beside the one that the agency switched off.
  const namesakes = records.all(database, { name: foldAccents(name) });
  if (namesakes.some((one) => foldAccents(one.city.name) === foldAccents(town))) return;
  // Entries hold the full name of the state, as in `PLACES`. An acronym that `states` doesn't list
  // is stored as it came.
  const administrative_area_level_1 = states.find(({ acronym }) => acronym === state)?.name ?? state;
  const place = { name: town, administrative_area_level_1, country: country || 'Brasil' };
  records.insert(database, { name, zone: '', active: true, city: place });
}

/** By state and city, then by zone. */
const PLACES: Record<string, Record<string, Record<string, string>>> = {
  'São Paulo': {
    'São Paulo': {
      'Zona Oeste':
        'Alto de Pinheiros, Barra Funda, Butantã, Cerqueira César, Jardim América, Jardim Europa, Jardim Paulista, Jardim Paulistano, Lapa, Perdizes, Pinheiros, Pompeia, Sumaré, Vila Leopoldina, Vila Madalena, Vila Romana',
      'Zona Sul':
        'Brooklin, Campo Belo, Chácara Klabin, Chácara Santo Antônio, Ibirapuera, Ipiranga, Itaim Bibi, Jabaquara, Moema, Morumbi, Paraíso, Planalto Paulista, Santo Amaro, Saúde, Vila Clementino, Vila Mariana, Vila Nova Conceição, Vila Olímpia',
      Centro:
        'Aclimação, Bela Vista, Campos Elíseos, Cambuci, Consolação, Higienópolis, Liberdade, República, Santa Cecília, Vila Buarque',
      'Zona Norte': 'Casa Verde, Jardim São Paulo, Mandaqui, Santana, Tucuruvi, Vila Guilherme',
      'Zona Leste': 'Anália Franco, Belém, Brás, Mooca, Penha, Tatuapé, Vila Prudente',
    },
    Santos: {
      Orla: 'Aparecida, Boqueirão, Embaré, Gonzaga, José Menino, Pompeia, Ponta da Praia',
      '': 'Campo Grande, Centro, Encruzilhada, Macuco, Marapé, Vila Belmiro, Vila Mathias',
    },
  },
  'Minas Gerais': {
    'Belo Horizonte': {
      'Centro-Sul':
        'Anchieta, Belvedere, Carmo, Centro, Cruzeiro, Funcionários, Lourdes, Mangabeiras, Santo Agostinho, Santo Antônio, São Pedro, Savassi, Serra, Sion',
      Oeste: 'Buritis, Estoril, Gutierrez, Prado',
      Pampulha: 'Castelo, Ouro Preto, São Luiz',
    },
  },
};

/** Adds all neighborhoods of the agency's state. */
export function writeNeighborhoods(services: Services, database: string, homeCity: string): void {
  // "Santos" selects "São Paulo" and so adds the neighborhoods of both cities listed there. For a
  // city that isn't listed, the fallback has no cities and nothing is inserted. Existing entries
  // aren't looked up first, so this is meant for an agency whose list is still empty.
  const [state, cities] = Object.entries(PLACES).find(([, places]) => homeCity in places) ?? ['', {}];
  for (const [city, zones] of Object.entries(cities))
    for (const [zone, names] of Object.entries(zones))
      for (const name of names.split(', '))
        neighborhoods(services).insert(database, {
          name,
          zone,
          active: name !== 'Brás',
          city: { name: city, administrative_area_level_1: state, country: 'Brasil' },
        });
}
