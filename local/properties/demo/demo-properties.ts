/*
 * Fills the demo agency with properties: those the story names, a number of invented ones and
 * finally two developments with their units. Story homes are first brought into the same form as
 * invented ones, so a single loop can convert, store and record them from the oldest to the
 * newest. One random sequence runs through inventing, features and conversion, which makes the
 * order of these steps part of the result. Contacts must exist beforehand, and the pending count
 * and adverts come last because they work on the stored properties.
 */
import type { DemoAgency } from '#local/demo/agencies';
import { type DemoBook, randomNumbers } from '#local/demo/book';
import { homes, people } from '#local/demo/story';
import { contactRecords } from '#local/contacts/contact-records';
import { placeInAdvert } from '#local/integrations/advert-records';
import type { Services } from '#local/services';
import { propertyFeatures } from '#local/settings/property-catalogue';
import { type HistoryEntry, tellHistory } from '#local/timeline/history';
import { demoPlaces } from './demo-places.ts';
import { shownBy, writeDemoBuildings } from './demo-buildings.ts';
import { demoMedia } from './demo-media.ts';
import { demoPhotos } from './demo-photos.ts';
import { describe, featuresOf, siteAddress, titleOf } from './demo-words.ts';
import { type DemoHome, inventHome } from './invented-homes.ts';
import { newProperty } from '../new-property.ts';
import { countPending } from '../property-lists.ts';
import { listedBy, propertyRecords, type StoredProperty } from '../property-records.ts';

const MORE = 84;

/** How many days ago the story's properties were listed and last changed. */
const LISTED: Record<string, [since: number, touched: number]> = {
  pinheiros: [476, 425],
  'bela-vista': [318, 274],
  paulista: [905, 730],
  'vila-madalena': [648, 577],
  aspicuelta: [41, 3],
  perdizes: [188, 92],
  sumare: [66, 9],
  moema: [214, 93],
};

/** The one property of which all fields are filled in. */
const TOLD_IN_FULL: Record<string, Pick<StoredProperty, 'description' | 'nearby' | 'values'>> = {
  sumare: {
    description:
      '<p>No térreo ficam a sala em dois ambientes, o lavabo e a cozinha, que se abre para o quintal. Em cima, os quartos recebem o sol da manhã, e a suíte principal tem varanda sobre o jardim.</p>' +
      '<p><b>Reformada em 2021:</b></p><ul><li>telhado, elétrica e hidráulica novos</li><li>aquecimento solar</li><li>janelas com vidro duplo</li></ul>' +
      '<p>A documentação está em ordem, e os proprietários estudam permuta por apartamento de menor valor.</p>',
    nearby: [
      'Feira de sábado',
      'Escola infantil',
      'Padaria',
      'Ciclovia da Sumaré',
      'Supermercado',
      'Hospital São Camilo',
    ],
    values: {
      matricula: '148.302, 2º Registro de Imóveis',
      aceita: ['Financiamento', 'Permuta'],
      valor_avaliacao: 2_410_000,
    },
  },
};

/** Writes the properties of the story and many invented ones. */
export function writeDemoProperties(
  services: Services,
  { database, story, realEstate }: DemoAgency,
  book: DemoBook,
): void {
  // Agencies with another story get no properties from here.
  if (story !== 'homes') return;
  const random = randomNumbers(4127);
  const ids = (key: string): number => book.find('contact', key).db_id;
  // The pool from which invented homes take their owners: people of the story first, then contacts
  // in the database with the same tag.
  const owners = [
    ...people.filter((person) => person.tags.includes('property-owner')).map((person) => ids(person.key)),
    ...otherOwners(services, database),
  ];
  // The fields after the spread replace those of the story, turning owner keys into contact ids. A
  // home without an entry in LISTED counts as listed 120 days ago and changed 20 days ago.
  const told = homes.map((home): DemoHome => {
    const [since, touched] = LISTED[home.key] ?? [120, 20];
    const nearby = demoPlaces.find((place) => place.neighborhood === home.neighborhood)?.nearby ?? [];
    return {
      ...home,
      owners: home.owners.map(([key, share]) => [ids(key), share]),
      active: true,
      since,
      touched,
      nearby,
    };
  });
  // Inventing uses up random draws before the loop below makes its own, so a change to MORE also
  // alters features and publication of the story's homes.
  const all = [...told, ...Array.from({ length: MORE }, (_, i) => inventHome(random, i, owners))];

  const records = propertyRecords(services);
  const photosOf = demoPhotos(services);
  // Maps a name to the short form that a property stores, so features can be chosen by name.
  const features = new Map(
    propertyFeatures(services)
      .all(database)
      .map(({ name, db_id }) => [name, { db_id, name }]),
  );
  // Older properties get lower codes.
  for (const [i, home] of all.sort((a, b) => b.since - a.since).entries()) {
    // The Set removes names chosen twice, which would otherwise be stored twice. Names missing
    // from the catalogue are dropped.
    const chosen = [...new Set(featuresOf(home, random))].flatMap((name) => features.get(name) ?? []);
    // Homes at positions 11, 34, 57 and so on have no photos, which gives the demo some incomplete
    // properties. Those in LISTED are exempt, and demoMedia needs their pictures.
    const photos = i % 23 === 11 && !LISTED[home.key] ? [] : photosOf(home, i);
    const site_url = siteAddress(realEstate.site, titleOf(home), i + 1);
    // The order of the spreads matters: demoMedia comes after shownBy so that its last_media,
    // which includes video and tour, is the one kept.
    const stored = records.insert(database, {
      ...toStored(home, book, i, random),
      ...shownBy(photos),
      ...demoMedia(services, home.key, photos),
      features: chosen,
      site_url,
    });
    // Later demo data looks the property up in the book by this key.
    book.keep('property', home.key, stored);
    tellStory(services, database, stored, home, book);
  }
  // Runs after the loop because the buildings number their site addresses from the count of
  // records so far.
  writeDemoBuildings(services, database, book, { photosOf, features, site: realEstate.site });
  countPending(services, database);
  // Has to follow both groups, since it chooses from what the database holds by then.
  advertise(services, database);
}

/** Writes the first history entries of a property. Deals, leases and visits add theirs. */
function tellStory(
  services: Services,
  database: string,
  property: StoredProperty,
  { key, broker, sale }: DemoHome,
  book: DemoBook,
): void {
  const of: HistoryEntry['of'] = [['property', property.db_id]];
  tellHistory(services, database, {
    of,
    type: 'system',
    details: { title: 'property_created' },
    by: broker,
    at: property.created_at,
  });
  // The change is dated 24 days ago, between the listing of this home 66 days ago and its last
  // change 9 days ago. The new price in the text is fixed and does not follow home.sale.
  if (key === 'sumare' && sale) {
    const details = { title: 'property_sale_value_changed', content: 'R$ 2.480.000,00 → <b>R$ 2.350.000,00</b>' };
    tellHistory(services, database, { of, type: 'system', details, by: broker, at: book.at(-24, '16:10') });
  }
  // Homes with changes from the owner get the matching review in their history, so the flag has an
  // entry behind it.
  if (property.owner_changes) {
    const details = {
      title: 'property_review',
      has_change: true,
      property_status: 'available',
      property_observation: 'Pode mostrar também aos sábados.',
    };
    tellHistory(services, database, { of, type: 'property_review', details, at: book.at(-3, '19:42') });
  }
}

/** Places the latest published properties in the adverts of portals. */
function advertise(services: Services, database: string): void {
  // Having at least one photo is a condition, so an advert is never placed without a picture.
  const published = propertyRecords(services).all(
    database,
    { building: false, active: true, published: true, status: 'available', photos: { from: 1 } },
    ['touched'],
  );
  // The slices below take 1, 4 and 24 properties for the first portal without overlap. The second
  // portal takes positions 8 to 13, which are also in the first one's largest group. With fewer
  // properties the later slices are shorter or empty.
  const keys = published.map((property) => property.db_id);
  placeInAdvert(services, database, 'ZAP', 'Super destaque', keys.slice(0, 1));
  placeInAdvert(services, database, 'ZAP', 'Destaque', keys.slice(1, 5));
  placeInAdvert(services, database, 'ZAP', 'Padrão', keys.slice(5, 29));
  placeInAdvert(services, database, 'Imovelweb', 'Simples', keys.slice(8, 14));
}

/** The keys of some contacts who own the invented properties. */
function otherOwners(services: Services, database: string): number[] {
  return contactRecords(services)
    .all(database, { tags: { has: 'property-owner' } })
    .map((contact) => contact.db_id);
}

/**
 * Converts a home into a stored property without inserting it. The index, its rank by age, varies
 * details in a repeatable way through remainders, while the random draws decide publication and
 * deeds.
 */
function toStored(
  home: DemoHome,
  book: DemoBook,
  index: number,
  random: () => number,
): Omit<StoredProperty, 'db_id' | 'code'> {
  const { type, area, bedrooms, owners, since, touched, status } = home;
  // No bedrooms means a commercial property.
  const work = !bedrooms;
  const house = type === 'Casa' || type === 'Sobrado';
  const title = titleOf(home);
  const description = describe(home, index) + (TOLD_IN_FULL[home.key]?.description ?? '');
  // The index sets the time of day: 10 gives 10:10, from 9 + 10 % 9 hours and 130 % 60 minutes.
  // Hours stay between 9 and 17.
  const at = (days: number): string =>
    book.written(
      book.day(-days),
      `${String(9 + (index % 9)).padStart(2, '0')}:${String((index * 13) % 60).padStart(2, '0')}`,
    );
  // Studios that are available and have a rent become holiday lets when their index is divisible
  // by 3, except for one home of the story.
  const vacation =
    type === 'Studio' && status === 'available' && !!home.rent && index % 3 === 0 && home.key !== 'aspicuelta';
  const open = status === 'available' || status === 'with_proposal';
  // The draw happens only for active homes that are open, because && stops early. Changing a
  // home's status therefore shifts the draws of those after it.
  const published = home.active && open && random() < 0.86;
  // A monthly rent of 3,000 becomes 330 per night: 3,000 / 90 rounds to 33, times 10. A flat of
  // 100 m² gets a total area of 112, a house keeps 100 and gets a plot of 115. The unit number is
  // the digits that end the complement, so "Apto. 52" gives "52". A condominium fee of 0 is stored
  // as null. The values told in full come last and win over the general ones.
  const given: Partial<StoredProperty> = {
    status,
    // The other states follow from deals and leases, which other areas write later.
    set_status: status === 'pending' ? status : 'available',
    active: home.active,
    finality: work ? 'commercial' : 'residential',
    property_type: type,
    useful_area: area,
    area: Math.round(area * (house ? 1 : 1.12)),
    lot_area: house ? Math.round(area * 1.15) : null,
    bedroom: bedrooms,
    suite: home.suites,
    bathroom: home.bathrooms,
    garage: home.garages,
    built: home.built,
    sun_position: (['north face', 'east face', 'none', 'west face', 'south face'] as const)[index % 5]!,
    address: home.address,
    address_complement: home.complement,
    property_unity: /(\d+)$/.exec(home.complement)?.[1] ?? '',
    neighborhood: home.neighborhood,
    city: 'São Paulo',
    state: 'SP',
    zipcode: home.zipCode,
    latitude: home.latitude,
    longitude: home.longitude,
    sale_value: home.sale ?? null,
    // The price per night.
    rental_value: vacation ? Math.round(home.rent! / 90) * 10 : (home.rent ?? null),
    ...(vacation && {
      vacation_rental: true,
      vacation_rental_guests: 3,
      vacation_charge_additional_guests: 2,
      vacation_additional_value_guest: 60,
      service_fee: 120,
      house_rules: '<p>Entrada a partir das 15h, saída até as 11h. Silêncio depois das 22h. Não é permitido fumar.</p>',
      // Local time at the property, in spite of the "Z".
      property_calendar: [
        { initial_date: `${book.day(6)}T15:00:00.000Z`, final_date: `${book.day(10)}T11:00:00.000Z` },
      ],
    }),
    property_situation: home.sale && random() < 0.7 ? 'with_deed' : '',
    available_digital_real_estate: !!home.rent && !work && !vacation && status === 'available',
    visit_time: index % 3 ? '' : 'De segunda a sexta, das 9h às 18h',
    visit_only_realtor: index % 4 === 0,
    nearby: [...home.nearby, ...(TOLD_IN_FULL[home.key]?.nearby ?? [])],
    description,
    site_title: title.slice(0, 60),
    site_description: description,
    site_meta_description: `${title}, ${area} m². Agende uma visita com a Serra Azul Imóveis.`.slice(0, 130),
    site_publish: published,
    site_highlights_section: published && index % 9 === 0,
    send_owner_property_review: index % 5 !== 0,
    owner_changes: home.key === 'aspicuelta' || (open && index % 29 === 0),
    owners: owners.map(([id, percentage]) => ({ id, percentage })),
    links: [listedBy(home.broker)],
    values: {
      condominium: home.condominium || null,
      iptu: home.iptu,
      value_to_fire_insurance: home.rent ? home.rent * 100 : null,
      with_plaque: index % 4 === 1,
      exclusivity: index % 6 === 1,
      high_standard: (home.sale ?? 0) > 2_500_000 || (home.rent ?? 0) > 12_000,
      // The agency's own copy, which it keeps while the property is let.
      chaves: index % 2 ? 'Na imobiliária' : 'Na portaria',
      ...(home.rent && !vacation && { guarantor: index % 2 === 0, bail: index % 3 === 0, surety_bond: true }),
      ...TOLD_IN_FULL[home.key]?.values,
    },
  };
  // newProperty receives the listing date, and the date of the last change is set over its result.
  return { ...newProperty(given, at(since)), updated_at: at(touched) };
}
