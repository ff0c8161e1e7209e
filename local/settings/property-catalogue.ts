/*
 * Keeps the property types and property features of each agency, both as kept lists with their own
 * validation in `checked`. Types are answered as one flat list, features grouped by category for
 * pickers. Finality and category are indexed by their position in a fixed list, which gives the
 * order on screens, so lookups have to pass that position and not the text.
 * `writePropertyCatalogue` inserts the start entries directly, without passing `checked`.
 */
import { foldAccents } from '#core/texts/fold-accents';
import { refuse } from '#local/refusal';
import { shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import type { PropertyFeature, PropertyFeatureGroups } from '#settings/property-feature';
import { propertyFinalities, type PropertyFinality, type PropertyType } from '#settings/property-type';
import { namedOr400, registerKeptList } from './kept-list.ts';
import { openOnce } from '#local/store/open-once';
import type { Say } from './starting-words.ts';

type StoredPropertyType = Omit<PropertyType, 'db_id'> & Stored;
/**
 * The category is stored with each feature, but clients read it as the key of a group.
 */
export type StoredFeature = Omit<PropertyFeature, 'db_id'> & Stored & { category: string };

/** In the order in which screens show them. */
const CATEGORIES = ['Imóvel', 'Áreas Comuns', 'Outros', 'features_by_url'];

/** The types of property that an agency works with. Properties store their type by name. */
const propertyTypes = openOnce<StoredPropertyType>({
  name: 'property_type',
  columns: {
    type: (type) => foldAccents(type.type),
    // Sorts by the order of `propertyFinalities` instead of by the alphabet. Queries on this
    // column need the index too.
    finality: (type) => propertyFinalities.indexOf(type.finality),
    active: (type) => type.active,
  },
  orders: [['finality', 'type']],
});

/** The features that properties can have. Properties store their keys and names. */
export const propertyFeatures = openOnce<StoredFeature>({
  name: 'property_feature',
  columns: {
    name: (feature) => foldAccents(feature.name),
    category: (feature) => CATEGORIES.indexOf(feature.category),
    active: (feature) => feature.active,
  },
  orders: [['category', 'name']],
});

/** The agency's features by category, for pickers. */
function featureGroups(services: Pick<Services, 'db'>, database: string, withInactives = false): PropertyFeatureGroups {
  // Without a prototype, a category can't run into an inherited key such as "constructor", and
  // `??=` sees only groups made here.
  const groups: PropertyFeatureGroups = Object.create(null);
  const features = propertyFeatures(services).all(database, withInactives ? {} : { active: true }, [
    'category',
    'name',
  ]);
  // Groups arise with their first feature. They therefore follow the order of `CATEGORIES`, and a
  // category without matching features is absent rather than empty.
  for (const { category, code: _, ...feature } of features) (groups[category] ??= []).push(feature);
  return groups;
}

export function registerPropertyCatalogue(services: Services): void {
  const types = propertyTypes(services);
  const features = propertyFeatures(services);
  registerKeptList<StoredPropertyType>(services, {
    records: types,
    plural: '/property-types',
    single: '/property-types',
    wrap: shapeOf<StoredPropertyType>('property_type'),
    read: ({ database, query }) =>
      types.all(database, query['with_inactives'] === 'true' ? {} : { active: true }, ['finality', 'type']),
    nameOf: ({ type }) => type,
    checked: ({ finality, active = true, ...sent }, database, before) => {
      const type = namedOr400(sent.type);
      // Must precede the lookup, where an unknown finality would turn into the index -1.
      if (!finality || !propertyFinalities.includes(finality)) refuse(400, 'Invalid request');
      // A name is taken only within its finality: "Terreno" may exist for residential and for
      // rural properties. Inactive types count as well.
      const taken = types.all(database, { type: foldAccents(type), finality: propertyFinalities.indexOf(finality) });
      // An edited type finds itself among the matches; only another key is a conflict.
      if (taken.some((other) => other.db_id !== before?.db_id)) refuse(409, 'Property type already exists');
      return { type, finality, active };
    },
  });
  registerKeptList<StoredFeature>(services, {
    records: features,
    plural: '/property-features',
    single: '/property-feature',
    wrap: shapeOf<StoredFeature>('property_feature'),
    read: ({ database, query }) => featureGroups(services, database, query['with_inactives'] === 'true'),
    nameOf: ({ name }) => name,
    // A feature sent without a category lands in "Outros".
    checked: ({ category = 'Outros', active = true, ...sent }, database, before) => {
      const name = namedOr400(sent.name);
      if (!CATEGORIES.includes(category)) refuse(400, 'Invalid request');
      // Like types within a finality, features must be unique within their category, and "Ofuro"
      // meets "Ofurô".
      const taken = features.all(database, { name: foldAccents(name), category: CATEGORIES.indexOf(category) });
      if (taken.some((other) => other.db_id !== before?.db_id)) refuse(409, 'Property feature already exists');
      // Only a real `true` counts; a text such as "true" is taken as false. With no use given,
      // both are false and the feature becomes commercial. With `type_rural` alone, it stays rural
      // only.
      const [type_residential, type_rural] = [sent.type_residential === true, sent.type_rural === true];
      // A feature without a chosen use is offered for commercial properties.
      return {
        name,
        category,
        active,
        type_residential,
        type_rural,
        type_commercial: sent.type_commercial === true || !(type_residential || type_rural),
      };
    },
  });
}

/**
 * Each finality needs an entry, because `writePropertyCatalogue` loops over `propertyFinalities`
 * and reads its list here.
 */
const TYPES: Record<PropertyFinality, readonly string[]> = {
  residential: [
    'Apartamento',
    'Casa',
    'Casa de condomínio',
    'Cobertura',
    'Flat',
    'Kitnet',
    'Loft',
    'Sobrado',
    'Studio',
    'Terreno',
  ],
  commercial: [
    'Casa comercial',
    'Conjunto comercial',
    'Galpão',
    'Loja',
    'Prédio comercial',
    'Sala comercial',
    'Terreno comercial',
  ],
  rural: ['Chácara', 'Fazenda', 'Haras', 'Sítio'],
};

/** "r", "c" and "u" select residential, commercial and rural properties. */
const FEATURES: Record<string, Record<string, string>> = {
  Imóvel: {
    rc: 'Ar-condicionado, Copa, Depósito, Mobiliado, Piso de madeira, Piso laminado, Piso porcelanato, Varanda, Vista livre, Aceita animais',
    r: 'Área de serviço, Armários embutidos, Armários na cozinha, Churrasqueira na varanda, Closet, Cozinha americana, Dependência de empregada, Despensa, Home office, Lareira, Lavabo, Varanda gourmet',
    c: 'Divisórias, Mezanino, Piso elevado, Recepção, Vitrine',
    ru: 'Quintal, Pomar, Poço artesiano, Energia solar',
    u: 'Casa de caseiro, Curral, Nascente, Pasto',
  },
  'Áreas Comuns': {
    rc: 'Acesso para cadeirantes, Bicicletário, Elevador, Gerador, Portaria 24 horas, Estacionamento para visitantes, Vigilância por câmeras',
    r: 'Academia, Brinquedoteca, Churrasqueira, Espaço pet, Piscina, Piscina aquecida, Playground, Quadra de tênis, Quadra poliesportiva, Salão de festas, Salão de jogos, Sauna, Coworking, Lavanderia coletiva',
    c: 'Auditório, Heliponto, Sala de reuniões',
  },
  Outros: {
    rc: 'Perto do metrô, Perto de escolas, Perto de parques, Rua arborizada, Rua sem saída',
    r: 'Frente para o mar',
  },
};

/** Adds the types and features that an estate agency starts with. */
export function writePropertyCatalogue(services: Services, database: string, say: Say): void {
  // The name is stored in the agency's language, while the test for "Haras" uses the word from the
  // table. So that type starts inactive in every language.
  for (const finality of propertyFinalities)
    for (const type of TYPES[finality])
      propertyTypes(services).insert(database, { type: say(type), finality, active: type !== 'Haras' });
  // Categories aren't translated: `CATEGORIES.indexOf` must find them as they are. The letters of
  // a kind become the three flags, so "ru" gives residential and rural, but not commercial.
  // Feature names are split at ", " and therefore can't contain it.
  for (const [category, kinds] of Object.entries(FEATURES))
    for (const [kind, names] of Object.entries(kinds))
      for (const name of names.split(', '))
        propertyFeatures(services).insert(database, {
          name: say(name),
          category,
          active: name !== 'Heliponto',
          type_residential: kind.includes('r'),
          type_commercial: kind.includes('c'),
          type_rural: kind.includes('u'),
        });
}
