/*
 * Writes two residential developments into the demo database, each as a building record followed
 * by a unit for every combination of block, floor and home. The building goes first because its
 * units store its db_id. Fields common to a development are prepared once and spread into each of
 * its records, while status, prices and photos are worked out per unit. The contacts that own the
 * buildings must already be in the book.
 */
import { type DemoBook, randomNumbers } from '#local/demo/book';
import type { Services } from '#local/services';
import type { PropertyStatus } from '#properties/property';
import { siteAddress } from './demo-words.ts';
import type { demoPhotos } from './demo-photos.ts';
import { demoPlaces } from './demo-places.ts';
import { newProperty } from '../new-property.ts';
import { listedBy, propertyRecords, type StoredPhoto, type StoredProperty } from '../property-records.ts';

interface Development {
  /**
   * Names the building in the book and begins the keys of its units, so it must be unique among
   * the properties kept there.
   */
  key: string;
  name: string;
  neighborhood: string;
  address: string;
  zipCode: string;
  latitude: number;
  longitude: number;
  stage: 'in_construction' | 'ready';
  /** The year in which the building is finished, relative to the present one. */
  handover: number;
  /**
   * Needs at least one entry, because units are made per block and an empty list would give none.
   */
  blocks: string[];
  floors: number;
  /** Area and bedrooms of the units on each floor, the most expensive last. */
  homes: [area: number, bedrooms: number][];
  /** The price per square metre on the first floor. It rises with each floor. */
  price: number;
  /**
   * Decides which list of statuses the units draw from and whether they have a rent, a condominium
   * fee and property tax.
   */
  rents: boolean;
  /** The company that builds it. */
  owner: string;
  broker: string;
  /**
   * Days since the building was listed. Its units follow one day later.
   */
  since: number;
  description: string;
  /**
   * Names from the feature catalogue. A name that is not in it is left out without an error.
   */
  features: string[];
}

const DEVELOPMENTS: readonly Development[] = [
  {
    key: 'jacaranda',
    name: 'Residencial Jacarandá',
    neighborhood: 'Vila Mariana',
    address: 'Rua Joaquim Távora, 1180',
    zipCode: '04015-013',
    latitude: -23.5893,
    longitude: -46.6402,
    stage: 'in_construction',
    handover: 2,
    blocks: ['A', 'B'],
    floors: 5,
    homes: [
      [62, 2],
      [87, 3],
    ],
    price: 13_400,
    rents: false,
    owner: 'ipe',
    broker: 'thiago-barreto',
    since: 260,
    description:
      '<p>Duas torres baixas em volta de um jardim com jacarandás, a sete minutos do metrô Vila Mariana.</p><p>Entrega prevista em dois anos.</p>',
    features: [
      'Piscina',
      'Academia',
      'Bicicletário',
      'Coworking',
      'Salão de festas',
      'Espaço pet',
      'Portaria 24 horas',
    ],
  },
  {
    key: 'aurora',
    name: 'Edifício Aurora Pinheiros',
    neighborhood: 'Pinheiros',
    address: 'Rua Artur de Azevedo, 1767',
    zipCode: '05404-014',
    latitude: -23.5648,
    longitude: -46.6859,
    stage: 'ready',
    handover: -3,
    blocks: [''],
    floors: 7,
    homes: [
      [33, 1],
      [48, 1],
    ],
    price: 15_800,
    rents: true,
    owner: 'ipe',
    broker: 'sofia-camargo',
    since: 520,
    description:
      '<p>Prédio novo de studios e apartamentos de um quarto, com lavanderia, coworking e terraço com vista para Pinheiros.</p>',
    features: ['Lavanderia coletiva', 'Coworking', 'Academia', 'Bicicletário', 'Elevador', 'Vigilância por câmeras'],
  },
];

/**
 * Repeats act as weights: of nine entries four are available and three are sold, so a draw gives
 * "available" in about 44% of cases.
 */
const SOLD: PropertyStatus[] = [
  'solded',
  'available',
  'solded',
  'available',
  'reserved',
  'available',
  'with_proposal',
  'solded',
  'available',
];
/**
 * The same for the building with rentals: three of seven entries are rented and one is sold.
 */
const LET: PropertyStatus[] = ['rented', 'available', 'solded', 'rented', 'available', 'rented', 'reserved'];

interface Shared {
  photosOf: ReturnType<typeof demoPhotos>;
  features: ReadonlyMap<string, StoredProperty['features'][number]>;
  site: string | undefined;
}

/** Two developments with their units. */
export function writeDemoBuildings(
  services: Services,
  database: string,
  book: DemoBook,
  { photosOf, features, site }: Shared,
): void {
  const records = propertyRecords(services);
  // Each unit takes two draws from this sequence, one for its status and one for its last change.
  // An extra draw in between changes the units that follow.
  const random = randomNumbers(311);
  for (const [i, one] of DEVELOPMENTS.entries()) {
    // The neighborhood must be spelled exactly as in demoPlaces; otherwise nothing is found and
    // reading nearby throws.
    const place = {
      address: one.address,
      neighborhood: one.neighborhood,
      city: 'São Paulo',
      state: 'SP',
      zipcode: one.zipCode,
      latitude: one.latitude,
      longitude: one.longitude,
      nearby: demoPlaces.find((known) => known.neighborhood === one.neighborhood)!.nearby,
    };
    // The year in built is the present one plus the handover, so a handover of 2 lies two years
    // ahead and -3 three years back.
    const shared: Partial<StoredProperty> = {
      ...place,
      building_name: one.name,
      finality: 'residential',
      property_type: 'Apartamento',
      stage: one.stage,
      built: Number(book.today.slice(0, 4)) + one.handover,
      description: one.description,
      site_description: one.description,
      site_publish: true,
      features: one.features.flatMap((name) => features.get(name) ?? []),
      owners: [{ id: book.find('contact', one.owner).db_id, percentage: 100 }],
      links: [listedBy(one.broker)],
    };
    // With no bedrooms the building gets no floor plan among its photos.
    const photos = photosOf({ type: 'building', bedrooms: 0 }, i + 3);
    // The update time comes after newProperty in the spread so that it replaces the one set there.
    const building = records.insert(database, {
      ...newProperty(
        {
          ...shared,
          ...shownBy(photos),
          building: true,
          site_title: one.name,
          site_url: siteAddress(site, one.name, records.count(database) + 1),
        },
        book.at(-one.since),
      ),
      updated_at: book.at(-6, '11:20'),
    });
    book.keep('property', one.key, building);

    for (const block of one.blocks)
      for (let floor = 1; floor <= one.floors; floor++)
        for (const [side, [area, bedrooms]] of one.homes.entries()) {
          // Floor first, then the position on it counted from 1: the second home on floor 3 is
          // "32".
          const unit = `${floor}${side + 1}`;
          const status = (one.rents ? LET : SOLD)[Math.floor(random() * (one.rents ? LET : SOLD).length)]!;
          // A sold unit has no rent, even in the building with rentals.
          const rents = one.rents && status !== 'solded';
          const title = `Apto. ${unit} no ${one.name}`;
          // For 62 m² on floor 1 at 13,400 the price is 62 * 13,400 * 1.012 = 840,769.6, rounded
          // to 841,000. On floor 5 the factor is 1.06 and the price 881,000. A rent for 33 m² is
          // 3,036, rounded to 3,050. The photo seed leaves out the block, so units in the same
          // place in two blocks show the same pictures.
          const given: Partial<StoredProperty> = {
            ...shared,
            ...shownBy(photosOf({ type: 'Apartamento', bedrooms }, i * 40 + floor * 2 + side)),
            building_id: building.db_id,
            property_block: block,
            property_unity: unit,
            address_complement: block ? `Bloco ${block} - Apto. ${unit}` : `Apto. ${unit}`,
            status,
            useful_area: area,
            area: Math.round(area * 1.15),
            bedroom: bedrooms,
            suite: bedrooms > 1 ? 1 : 0,
            bathroom: bedrooms > 1 ? 2 : 1,
            garage: bedrooms > 1 ? bedrooms - 1 : 0,
            sale_value: Math.round((area * one.price * (1 + floor * 0.012)) / 1000) * 1000,
            rental_value: rents ? Math.round((area * 92) / 50) * 50 : null,
            site_title: title.slice(0, 60),
            site_url: siteAddress(site, title, records.count(database) + 1),
            values: { condominium: one.rents ? area * 13 : null, iptu: one.rents ? area * 36 : null },
          };
          // The last change falls between today and 59 days ago.
          const made = {
            ...newProperty(given, book.at(-one.since + 1, '10:30')),
            updated_at: book.written(book.day(-Math.floor(random() * 60)), '15:10'),
          };
          // The key joins building, block and unit, as in "jacaranda-A11", and lets later demo
          // data find the unit.
          book.keep('property', `${one.key}-${block}${unit}`, records.insert(database, made));
        }
  }
}

/** The photos with the fields that depend on them. */
export function shownBy(photos: StoredPhoto[]): Pick<StoredProperty, 'photos' | 'cover_photo' | 'last_media'> {
  // The first photo is the cover, so the order of the list matters. An empty list gives a null
  // cover and a last_media of 0.
  const [cover] = photos;
  return { photos, cover_photo: cover ? { db_id: cover.db_id, url: cover.url } : null, last_media: photos.length };
}
