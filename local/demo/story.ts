/**
 * The data behind the demo records. Each area writes its part: contacts the people, properties the homes, and so on.
 * The parts refer to each other by key (see `DemoBook`).
 */
export interface StoryPerson {
  /**
   * Unique among the people. Homes name it in `owners`, deals in `contact`, leases in `tenant` and
   * `guarantor`. All of these are plain strings, so the compiler does not notice a key that
   * matches nobody.
   */
  key: string;
  /**
   * Goes with the shape of `name`: an organization has one string, a person or a lead has a pair.
   * The type does not tie the two together, so each entry has to keep them in step.
   */
  kind: 'person' | 'organization' | 'lead';
  /** First and last name, or the name of an organization. */
  name: [string, string] | string;
  /**
   * Set for entries of kind `person`; the organizations and the lead leave it out.
   */
  gender?: 'Masculino' | 'Feminino';
  /**
   * Written as year, month and day. It can be missing even for a person: `paulo` has no birthday,
   * document or address.
   */
  birthday?: string;
  email: string;
  phone: string;
  /** CPF or CNPJ, without punctuation. */
  document?: string;
  /**
   * The order of the four strings matters, and swapping two of them still compiles. Without a
   * complement its place holds an empty string, as for the customers at the end, because leaving
   * it out would shift the rest. There is no slot for a city.
   */
  address?: [street: string, complement: string, neighborhood: string, zipCode: string];
  /**
   * More than one can apply: `rogerio` rents one home and has bought another, so he is both
   * `renter` and `client`.
   */
  tags: string[];
  source: string;
  /** The uid of the responsible user. */
  manager: string;
  /** Days ago. */
  since: number;
}

export interface StoryHome {
  /**
   * Unique among the homes only. The leases reuse the key of their home, so `pinheiros` names one
   * of each, and a lookup needs the kind of record as well as the key.
   */
  key: string;
  type: 'Apartamento' | 'Casa' | 'Cobertura' | 'Studio' | 'Sala comercial' | 'Loja';
  /**
   * Street and number, while `complement` holds the unit. The tenants in `leases` live or work in
   * the home they rent, so their own entry in `people` repeats both values and has to change with
   * them.
   */
  address: string;
  complement: string;
  neighborhood: string;
  zipCode: string;
  /**
   * In decimal degrees. Latitude and longitude are both negative here, being south of the equator
   * and west of Greenwich; losing a minus sign puts the home in another hemisphere.
   */
  latitude: number;
  longitude: number;
  area: number;
  bedrooms: number;
  suites: number;
  bathrooms: number;
  garages: number;
  built: number;
  /**
   * In whole reais, not cents: the 2950 of `aspicuelta` is the R$ 2.950,00 in the draft agreement
   * of the demo documents. A home has a rent, a sale price or both, as `paulista` does with 7800
   * and 1690000.
   */
  rent?: number;
  sale?: number;
  /**
   * Required, so a home without this charge has 0, as the shop and the house do.
   */
  condominium: number;
  /** Per year. */
  iptu: number;
  /** Keys of people, with their shares in percent. */
  owners: [person: string, share: number][];
  broker: string;
  /**
   * Kept in step with the other lists by hand: each `rented` home has a lease, the `solded` one
   * has a won purchase and the `reserved` one an open deal. The spelling `solded` is part of the
   * value, so correcting it in one place breaks the match with the type.
   */
  status: 'available' | 'rented' | 'solded' | 'reserved';
  title: string;
}

/**
 * A rental or a purchase in progress or closed. Since open stages count from 0, a test for truth
 * would mistake a deal in its first stage for one without a stage; compare the value or its type
 * instead.
 */
export interface StoryDeal {
  /**
   * Joins the contact's key and the home's key, as in `andre-sumare`. The demo document plans look
   * deals up by these exact strings, so a renamed deal has to be renamed there too.
   */
  key: string;
  title: string;
  /**
   * Key of a person, who may have several deals: `tatiana` lost the one for `perdizes` and is at
   * stage 2 with the one for `aspicuelta`.
   */
  contact: string;
  /**
   * Key of a home. Two open deals can compete for the same one, as `tatiana` and `paulo` do for
   * `aspicuelta`.
   */
  home: string;
  interest: 'rent' | 'buy';
  /** The index of the stage in its pipeline, or the result of a closed deal. */
  stage: number | 'win' | 'lost';
  /**
   * The uid of a user. In the list below it is also the broker of the deal's home.
   */
  broker: string;
  /** Days ago. */
  since: number;
  /**
   * For `rent` the monthly rent, for `buy` the price under discussion, which can be lower than the
   * home's own: `andre-sumare` has 2280000 for a home listed at 2350000.
   */
  value: number;
}

export interface StoryLease {
  /**
   * Same as the home's key in the list below. A second lease of one home would need a key of its
   * own.
   */
  key: string;
  home: string;
  /**
   * Key of a person, which can also be an organization, as `sabor` is.
   */
  tenant: string;
  /**
   * Left out when the story has no deal for the lease, as for `paulista` and `vila-madalena`.
   * Where it is set, the deal is won, and its home, contact and value equal the home, tenant and
   * rent given here.
   */
  deal?: string;
  /** How many months ago it began, on the first of the month. */
  since: number;
  /**
   * The agreed length, not the time elapsed. It exceeds `since` in every lease below, so all of
   * them are still running: `pinheiros` is 14 months into 30 and has about 16 left.
   */
  months: number;
  /**
   * Equals the home's own `rent` in the list below, but is a separate number, so a change to one
   * has to be repeated in the other.
   */
  rent: number;
  /**
   * Day of the month. The leases use 1, 5 and 10, which exist in every month; from 29 on that
   * would no longer hold.
   */
  dueDay: number;
  /** The agency's fee, in percent of the rent. */
  fee: number;
  /**
   * The value `guarantor` calls for the next field, which the type does not enforce. Only
   * `bela-vista` uses it, and names `regina`.
   */
  guarantee: 'deposit' | 'guarantor' | 'bail_insurance';
  guarantor?: string;
  /** The payment of the last invoices, the latest first. */
  paid: ('open' | 'paid' | 'late' | 'overdue')[];
}

/**
 * These have to match uids of the demo users. The fields that take them are plain strings, so a
 * uid changed only in the list of users still compiles and leaves the records with a user who does
 * not exist.
 */
const ana = 'ana-martins';
const bruno = 'bruno-nakamura';

/**
 * No deal is older than its contact: `caio` and his deal both date from 452 days ago, while
 * `tatiana`, known for 34 days, has deals of 33 and 30 days. Lowering `since` here can make a deal
 * begin before its contact was known.
 */
export const people: readonly StoryPerson[] = [
  {
    key: 'helena',
    kind: 'person',
    name: ['Helena', 'Prado'],
    gender: 'Feminino',
    birthday: '1961-08-14',
    email: 'helena.prado@correio.exemplo',
    phone: '(11) 98422-1706',
    document: '52998224725',
    address: ['Rua Joaquim Távora, 842', 'Apto. 71', 'Vila Mariana', '04015-011'],
    tags: ['property-owner'],
    source: 'Indicação',
    manager: ana,
    since: 1460,
  },
  {
    key: 'otavio',
    kind: 'person',
    name: ['Otávio', 'Bittencourt'],
    gender: 'Masculino',
    birthday: '1955-02-28',
    email: 'otavio.bittencourt@correio.exemplo',
    phone: '(11) 99310-4482',
    document: '11144477735',
    address: ['Rua Bahia, 1140', 'Apto. 92', 'Higienópolis', '01244-001'],
    tags: ['property-owner'],
    source: 'Placa',
    manager: bruno,
    since: 1205,
  },
  {
    key: 'marina',
    kind: 'person',
    name: ['Marina', 'Bittencourt'],
    gender: 'Feminino',
    birthday: '1958-11-03',
    email: 'marina.bittencourt@correio.exemplo',
    phone: '(11) 99310-4483',
    document: '39053344705',
    address: ['Rua Bahia, 1140', 'Apto. 92', 'Higienópolis', '01244-001'],
    tags: ['property-owner'],
    source: 'Placa',
    manager: bruno,
    since: 1205,
  },
  {
    key: 'ipe',
    kind: 'organization',
    name: 'Ipê Amarelo Participações Ltda.',
    email: 'contato@ipeamarelo.exemplo',
    phone: '(11) 3088-5120',
    document: '11222333000181',
    address: ['Rua dos Pinheiros, 870', 'Sala 1203', 'Pinheiros', '05422-001'],
    tags: ['property-owner', 'client'],
    source: 'Site',
    manager: ana,
    since: 980,
  },
  {
    key: 'caio',
    kind: 'person',
    name: ['Caio', 'Ferreira'],
    gender: 'Masculino',
    birthday: '1991-05-17',
    email: 'caio.ferreira@correio.exemplo',
    phone: '(11) 97145-0938',
    document: '86288366757',
    address: ['Rua Capote Valente, 432', 'Apto. 54', 'Pinheiros', '05409-001'],
    tags: ['renter'],
    source: 'Portal',
    manager: bruno,
    since: 452,
  },
  {
    key: 'luiza',
    kind: 'person',
    name: ['Luiza', 'Sampaio'],
    gender: 'Feminino',
    birthday: '1988-01-22',
    email: 'luiza.sampaio@correio.exemplo',
    phone: '(11) 96233-7714',
    document: '74697129091',
    address: ['Rua Itapeva, 286', 'Apto. 121', 'Bela Vista', '01332-000'],
    tags: ['renter'],
    source: 'Site',
    manager: bruno,
    since: 290,
  },
  {
    key: 'rogerio',
    kind: 'person',
    name: ['Rogério', 'Amaral'],
    gender: 'Masculino',
    birthday: '1979-09-09',
    email: 'rogerio.amaral@correio.exemplo',
    phone: '(11) 98877-2065',
    document: '45317828791',
    address: ['Alameda Santos, 1293', 'Apto. 83', 'Jardim Paulista', '01419-002'],
    tags: ['renter', 'client'],
    source: 'Indicação',
    manager: ana,
    since: 760,
  },
  {
    key: 'sabor',
    kind: 'organization',
    name: 'Sabor da Vila Cafeteria Ltda.',
    email: 'financeiro@sabordavila.exemplo',
    phone: '(11) 3571-8840',
    document: '04252011000110',
    address: ['Rua Harmonia, 77', 'Loja', 'Vila Madalena', '05435-000'],
    tags: ['renter'],
    source: 'Placa',
    manager: ana,
    since: 610,
  },
  {
    key: 'regina',
    kind: 'person',
    name: ['Regina', 'Sampaio'],
    gender: 'Feminino',
    birthday: '1959-12-01',
    email: 'regina.sampaio@correio.exemplo',
    phone: '(11) 98101-3327',
    document: '06299113049',
    address: ['Rua Tutóia, 559', 'Casa', 'Paraíso', '04007-002'],
    tags: ['guarantor'],
    source: 'Indicação',
    manager: bruno,
    since: 288,
  },
  {
    key: 'tatiana',
    kind: 'person',
    name: ['Tatiana', 'Moreira'],
    gender: 'Feminino',
    birthday: '1984-04-30',
    email: 'tatiana.moreira@correio.exemplo',
    phone: '(11) 97650-4419',
    document: '28625587887',
    address: ['Rua Aspicuelta, 210', 'Apto. 31', 'Vila Madalena', '05433-010'],
    tags: ['client'],
    source: 'Portal',
    manager: bruno,
    since: 34,
  },
  {
    key: 'andre',
    kind: 'person',
    name: ['André', 'Kawasaki'],
    gender: 'Masculino',
    birthday: '1986-07-11',
    email: 'andre.kawasaki@correio.exemplo',
    phone: '(11) 99964-2280',
    document: '93541134780',
    address: ['Rua Domingos de Morais, 1730', 'Apto. 142', 'Vila Mariana', '04010-200'],
    tags: ['client'],
    source: 'Site',
    manager: ana,
    since: 21,
  },
  {
    key: 'beatriz',
    kind: 'person',
    name: ['Beatriz', 'Nogueira'],
    gender: 'Feminino',
    birthday: '1993-10-05',
    email: 'beatriz.nogueira@correio.exemplo',
    phone: '(11) 96418-5573',
    document: '15350946056',
    address: ['Rua Augusta, 2203', 'Apto. 64', 'Consolação', '01413-000'],
    tags: ['client'],
    source: 'Portal',
    manager: bruno,
    since: 12,
  },
  {
    key: 'paulo',
    kind: 'person',
    name: ['Paulo', 'Teixeira'],
    gender: 'Masculino',
    email: 'paulo.teixeira@correio.exemplo',
    phone: '(11) 95520-1846',
    tags: ['client'],
    source: 'Site',
    manager: bruno,
    since: 2,
  },
  {
    key: 'camila',
    kind: 'lead',
    name: ['Camila', 'Drummond'],
    email: 'camila.drummond@correio.exemplo',
    phone: '(11) 98236-9027',
    tags: ['lead'],
    source: 'Portal',
    manager: bruno,
    since: 1,
  },
  {
    key: 'chaves',
    kind: 'organization',
    name: 'Chaves & Reparos Manutenção Ltda.',
    email: 'atendimento@chavesereparos.exemplo',
    phone: '(11) 3862-7401',
    document: '33400689000109',
    address: ['Rua Clélia, 1517', 'Loja 2', 'Lapa', '05042-000'],
    tags: ['provider'],
    source: 'Indicação',
    manager: ana,
    since: 1320,
  },
];

/**
 * The shares of each home's owners add up to 100, either with one owner or with `otavio` and
 * `marina` at 50 each. Nothing here checks the sum, nor that the owners carry the tag
 * `property-owner`, as they all do now.
 */
export const homes: readonly StoryHome[] = [
  {
    key: 'pinheiros',
    type: 'Apartamento',
    address: 'Rua Capote Valente, 432',
    complement: 'Apto. 54',
    neighborhood: 'Pinheiros',
    zipCode: '05409-001',
    latitude: -23.5613,
    longitude: -46.6781,
    area: 68,
    bedrooms: 2,
    suites: 1,
    bathrooms: 2,
    garages: 1,
    built: 2012,
    rent: 4200,
    condominium: 890,
    iptu: 2640,
    owners: [['helena', 100]],
    broker: bruno,
    status: 'rented',
    title: 'Apartamento com varanda a duas quadras do metrô',
  },
  {
    key: 'bela-vista',
    type: 'Apartamento',
    address: 'Rua Itapeva, 286',
    complement: 'Apto. 121',
    neighborhood: 'Bela Vista',
    zipCode: '01332-000',
    latitude: -23.5607,
    longitude: -46.6535,
    area: 54,
    bedrooms: 1,
    suites: 0,
    bathrooms: 1,
    garages: 1,
    built: 2005,
    rent: 3100,
    condominium: 760,
    iptu: 1860,
    owners: [
      ['otavio', 50],
      ['marina', 50],
    ],
    broker: bruno,
    status: 'rented',
    title: 'Um dormitório claro ao lado da Paulista',
  },
  {
    key: 'paulista',
    type: 'Apartamento',
    address: 'Alameda Santos, 1293',
    complement: 'Apto. 83',
    neighborhood: 'Jardim Paulista',
    zipCode: '01419-002',
    latitude: -23.5655,
    longitude: -46.6532,
    area: 112,
    bedrooms: 3,
    suites: 1,
    bathrooms: 3,
    garages: 2,
    built: 1998,
    rent: 7800,
    sale: 1690000,
    condominium: 1680,
    iptu: 6120,
    owners: [['ipe', 100]],
    broker: ana,
    status: 'rented',
    title: 'Três dormitórios com living amplo nos Jardins',
  },
  {
    key: 'vila-madalena',
    type: 'Loja',
    address: 'Rua Harmonia, 77',
    complement: 'Loja',
    neighborhood: 'Vila Madalena',
    zipCode: '05435-000',
    latitude: -23.5541,
    longitude: -46.6902,
    area: 95,
    bedrooms: 0,
    suites: 0,
    bathrooms: 2,
    garages: 0,
    built: 1987,
    rent: 9500,
    condominium: 0,
    iptu: 8400,
    owners: [['ipe', 100]],
    broker: ana,
    status: 'rented',
    title: 'Loja de esquina com vitrine dupla',
  },
  {
    key: 'aspicuelta',
    type: 'Studio',
    address: 'Rua Aspicuelta, 345',
    complement: 'Studio 1208',
    neighborhood: 'Vila Madalena',
    zipCode: '05433-011',
    latitude: -23.5559,
    longitude: -46.6893,
    area: 34,
    bedrooms: 1,
    suites: 0,
    bathrooms: 1,
    garages: 0,
    built: 2021,
    rent: 2950,
    sale: 465000,
    condominium: 520,
    iptu: 1080,
    owners: [['helena', 100]],
    broker: bruno,
    status: 'available',
    title: 'Studio mobiliado com vista livre',
  },
  {
    key: 'perdizes',
    type: 'Apartamento',
    address: 'Rua Monte Alegre, 1024',
    complement: 'Apto. 62',
    neighborhood: 'Perdizes',
    zipCode: '05014-001',
    latitude: -23.5375,
    longitude: -46.6713,
    area: 88,
    bedrooms: 3,
    suites: 1,
    bathrooms: 2,
    garages: 1,
    built: 2003,
    sale: 985000,
    condominium: 1090,
    iptu: 3360,
    owners: [
      ['otavio', 50],
      ['marina', 50],
    ],
    broker: bruno,
    status: 'available',
    title: 'Três dormitórios perto da universidade',
  },
  {
    key: 'sumare',
    type: 'Casa',
    address: 'Rua Cayowaá, 918',
    complement: 'Casa',
    neighborhood: 'Sumaré',
    zipCode: '01258-010',
    latitude: -23.5411,
    longitude: -46.6826,
    area: 210,
    bedrooms: 4,
    suites: 2,
    bathrooms: 4,
    garages: 3,
    built: 1976,
    sale: 2350000,
    condominium: 0,
    iptu: 9240,
    owners: [['ipe', 100]],
    broker: ana,
    status: 'reserved',
    title: 'Casa reformada com quintal e escritório',
  },
  {
    key: 'moema',
    type: 'Cobertura',
    address: 'Avenida Jurema, 401',
    complement: 'Cobertura 2',
    neighborhood: 'Moema',
    zipCode: '04079-001',
    latitude: -23.6037,
    longitude: -46.6589,
    area: 168,
    bedrooms: 3,
    suites: 3,
    bathrooms: 4,
    garages: 3,
    built: 2009,
    sale: 2890000,
    condominium: 2240,
    iptu: 11400,
    owners: [['helena', 100]],
    broker: ana,
    status: 'solded',
    title: 'Cobertura com terraço e churrasqueira',
  },
];

/**
 * Between them the deals cover stages 0 to 3 and both results. The demo papers of a deal are dated
 * after its start: `tatiana-perdizes` began 33 days ago and its canceled proposal is 31 days old.
 * Making a deal more recent can therefore put its papers before it.
 */
export const deals: readonly StoryDeal[] = [
  {
    key: 'caio-pinheiros',
    title: 'Aluguel Pinheiros',
    contact: 'caio',
    home: 'pinheiros',
    interest: 'rent',
    stage: 'win',
    broker: bruno,
    since: 452,
    value: 4200,
  },
  {
    key: 'luiza-bela-vista',
    title: 'Aluguel Bela Vista',
    contact: 'luiza',
    home: 'bela-vista',
    interest: 'rent',
    stage: 'win',
    broker: bruno,
    since: 290,
    value: 3100,
  },
  {
    key: 'tatiana-aspicuelta',
    title: 'Studio para morar perto do trabalho',
    contact: 'tatiana',
    home: 'aspicuelta',
    interest: 'rent',
    stage: 2,
    broker: bruno,
    since: 30,
    value: 2950,
  },
  {
    key: 'andre-sumare',
    title: 'Casa para a família',
    contact: 'andre',
    home: 'sumare',
    interest: 'buy',
    stage: 3,
    broker: ana,
    since: 21,
    value: 2280000,
  },
  {
    key: 'beatriz-perdizes',
    title: 'Primeiro apartamento',
    contact: 'beatriz',
    home: 'perdizes',
    interest: 'buy',
    stage: 1,
    broker: bruno,
    since: 12,
    value: 985000,
  },
  {
    key: 'paulo-aspicuelta',
    title: 'Studio na Vila Madalena',
    contact: 'paulo',
    home: 'aspicuelta',
    interest: 'rent',
    stage: 0,
    broker: bruno,
    since: 2,
    value: 2950,
  },
  {
    key: 'rogerio-moema',
    title: 'Cobertura em Moema',
    contact: 'rogerio',
    home: 'moema',
    interest: 'buy',
    stage: 'win',
    broker: ana,
    since: 95,
    value: 2810000,
  },
  {
    key: 'tatiana-perdizes',
    title: 'Três dormitórios em Perdizes',
    contact: 'tatiana',
    home: 'perdizes',
    interest: 'buy',
    stage: 'lost',
    broker: bruno,
    since: 33,
    value: 985000,
  },
];

/**
 * Each `paid` list begins with the open invoice and goes back in time, so the `overdue` of
 * `bela-vista` is the one just before it. The lists have six entries and the youngest lease is
 * nine months old, so monthly invoices stay within the lease; a newer lease needs a shorter list.
 * The fee of `pinheiros` is 8 percent of 4200, or 336 a month.
 */
export const leases: readonly StoryLease[] = [
  {
    key: 'pinheiros',
    home: 'pinheiros',
    tenant: 'caio',
    deal: 'caio-pinheiros',
    since: 14,
    months: 30,
    rent: 4200,
    dueDay: 5,
    fee: 8,
    guarantee: 'deposit',
    paid: ['open', 'paid', 'paid', 'late', 'paid', 'paid'],
  },
  {
    key: 'bela-vista',
    home: 'bela-vista',
    tenant: 'luiza',
    deal: 'luiza-bela-vista',
    since: 9,
    months: 30,
    rent: 3100,
    dueDay: 10,
    fee: 8,
    guarantee: 'guarantor',
    guarantor: 'regina',
    paid: ['open', 'overdue', 'paid', 'paid', 'paid', 'paid'],
  },
  {
    key: 'paulista',
    home: 'paulista',
    tenant: 'rogerio',
    since: 24,
    months: 36,
    rent: 7800,
    dueDay: 10,
    fee: 7,
    guarantee: 'bail_insurance',
    paid: ['open', 'paid', 'paid', 'paid', 'paid', 'late'],
  },
  {
    key: 'vila-madalena',
    home: 'vila-madalena',
    tenant: 'sabor',
    since: 19,
    months: 60,
    rent: 9500,
    dueDay: 1,
    fee: 10,
    guarantee: 'deposit',
    paid: ['open', 'paid', 'paid', 'paid', 'paid', 'paid'],
  },
];

/** The customers of the second agency, which manages condominiums. */
export const customers: readonly (StoryPerson & {
  /**
   * The rows below are plain arrays matched to fields by position: eleven cells, with this one
   * eighth and the three numbers after it. Cells mix strings and numbers, so the mapping converts
   * each to a definite type. A missing cell raises no error there, but turns into the text
   * `undefined` or into `NaN`.
   */
  service: string;
  /**
   * Sits beside `dueDay` in the row, and swapping the two compiles: `gonzaga` would then owe 5 on
   * day 5400.
   */
  monthly: number;
  dueDay: number;
  /**
   * Also determines `since`, at 30 days a month plus 20: 22 months give 680 days for `gonzaga`,
   * and 5 give 170 for `ponta`. The extra 20 days keep the contact older than that many calendar
   * months, which come to about 670 days for the 22.
   */
  months: number;
})[] = [
  [
    'gonzaga',
    'Condomínio Edifício Gonzaga',
    '(13) 3284-1120',
    '60746948000112',
    'Avenida Marechal Deodoro, 61',
    'Gonzaga',
    '11060-401',
    'Administração completa',
    5400,
    5,
    22,
  ],
  [
    'embare',
    'Condomínio Praia do Embaré',
    '(13) 3236-4508',
    '19131243000197',
    'Avenida Bartolomeu de Gusmão, 92',
    'Embaré',
    '11045-500',
    'Portaria e limpeza',
    18200,
    10,
    16,
  ],
  [
    'boqueirao',
    'Residencial Boqueirão',
    '(13) 3222-7719',
    '07526557000100',
    'Rua Oswaldo Cruz, 318',
    'Boqueirão',
    '11045-101',
    'Administração completa',
    4350,
    5,
    9,
  ],
  [
    'ponta',
    'Condomínio Ponta da Praia',
    '(13) 3261-9034',
    '47960950000121',
    'Avenida Almirante Saldanha da Gama, 44',
    'Ponta da Praia',
    '11030-401',
    'Manutenção predial',
    7900,
    15,
    5,
  ],
].map(([key, name, phone, document, street, neighborhood, zipCode, service, monthly, dueDay, months]) => ({
  key: String(key),
  kind: 'organization' as const,
  name: String(name),
  email: `sindico@${String(key)}.exemplo`,
  phone: String(phone),
  document: String(document),
  address: [String(street), '', String(neighborhood), String(zipCode)],
  tags: ['customer'],
  source: 'Indicação',
  manager: ana,
  since: Number(months) * 30 + 20,
  service: String(service),
  monthly: Number(monthly),
  dueDay: Number(dueDay),
  months: Number(months),
}));
