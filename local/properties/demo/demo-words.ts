/*
 * Turns the facts of an invented home into Portuguese listing text: a title, an HTML description,
 * a list of features and a web address. The title and the description share one rule for the
 * preposition before the neighborhood and one for singular and plural. Chance comes in only as an
 * argument, a seed for the description and a random function for the features, so equal inputs
 * with an equal random sequence give equal text.
 */
import type { DemoHome } from './invented-homes.ts';

const count = (number: number, one: string, many: string): string => `${number} ${number === 1 ? one : many}`;
const masculine = /^(Apartamento|Studio|Sobrado|Conjunto)/;

/** "em Pinheiros", "na Mooca", "no Itaim Bibi". */
export function within(neighborhood: string): string {
  // The patterns test just the start of the name, and case and accents must match: "Alto de
  // Pinheiros" gives "no", while "Pinheiros" fails both lists and falls through to "em".
  if (
    /^(Alto|Brooklin|Butantã|Campo|Centro|Gonzaga|Ipiranga|Itaim|Jardim|Morumbi|Paraíso|Sumaré|Tatuapé)/.test(
      neighborhood,
    )
  )
    return `no ${neighborhood}`;
  if (
    /^(Aclimação|Barra|Bela|Chácara|Consolação|Lapa|Liberdade|Mooca|Pompeia|República|Saúde|Savassi|Vila)/.test(
      neighborhood,
    )
  )
    return `na ${neighborhood}`;
  return `em ${neighborhood}`;
}

/** "Apartamento de 2 quartos em Pinheiros". */
export function titleOf({ title, type, bedrooms, neighborhood, area }: DemoHome): string {
  if (title) return title;
  // Without bedrooms, or for a studio, the area takes the place of the rooms: "Studio de 32 m² em
  // Pinheiros".
  const size = bedrooms && type !== 'Studio' ? count(bedrooms, 'quarto', 'quartos') : `${area} m²`;
  return `${type} de ${size} ${within(neighborhood)}`;
}

const OPENINGS: Record<string, string[]> = {
  home: [
    'Ambientes claros, com ventilação cruzada e janelas para a copa das árvores.',
    'Planta bem resolvida, sem corredores perdidos, com sala integrada à varanda.',
    'Reformado há pouco: elétrica e hidráulica novas, piso de madeira original recuperado.',
    'Rua tranquila, a poucos passos de padarias, mercado e transporte.',
    'Sol da manhã nos quartos e silêncio à noite, com vista livre.',
  ],
  house: [
    'Casa de vila com quintal, jabuticabeira e espaço para um escritório nos fundos.',
    'Sala com pé-direito alto, cozinha aberta para o jardim e garagem coberta.',
    'Terreno plano, construção sólida e muita luz natural em todos os ambientes.',
  ],
  work: [
    'Espaço pronto para começar a trabalhar, com ar-condicionado e infraestrutura de rede.',
    'Ponto de grande movimento, com boa visibilidade e fácil acesso para carga.',
    'Planta livre, que aceita divisórias, em prédio com portaria e controle de acesso.',
  ],
};

/** A description of a few sentences in the style of brokers. */
export function describe(home: DemoHome, seed: number): string {
  const { type, bedrooms, suites, bathrooms, garages, area, neighborhood, built, nearby } = home;
  const work = !bedrooms;
  const openings = OPENINGS[work ? 'work' : /^(Casa|Sobrado)/.test(type) ? 'house' : 'home']!;
  const rooms = [
    !work && count(bedrooms, 'quarto', 'quartos') + (suites ? ` (${count(suites, 'suíte', 'suítes')})` : ''),
    count(bathrooms, 'banheiro', 'banheiros'),
    garages > 0 && count(garages, 'vaga', 'vagas'),
  ].filter(Boolean);
  const place = nearby.length ? ` Perto: ${nearby.join(', ')}.` : '';
  const finished = masculine.test(type) ? 'construído' : 'construída';
  // The remainder keeps the index inside the chosen list: seed 7 gives index 2 of the five home
  // openings and index 1 of the three house ones. That holds for whole seeds from zero up. The
  // pattern matches the last comma alone, so "2 quartos, 1 banheiro, 1 vaga" ends in "1 banheiro e
  // 1 vaga".
  return (
    `<p>${openings[seed % openings.length]}</p>` +
    `<p>${type} de ${area} m² ${within(neighborhood)}, ${finished} em ${built}, com ${rooms.join(', ').replace(/, ([^,]*)$/, ' e $1')}.${place}</p>`
  );
}

const HOME = [
  'Armários embutidos',
  'Armários na cozinha',
  'Área de serviço',
  'Piso de madeira',
  'Varanda',
  'Vista livre',
  'Closet',
  'Lavabo',
  'Home office',
  'Aceita animais',
];
const BUILDING = [
  'Elevador',
  'Portaria 24 horas',
  'Bicicletário',
  'Academia',
  'Salão de festas',
  'Piscina',
  'Playground',
  'Espaço pet',
  'Coworking',
  'Churrasqueira',
];
const HOUSE = [
  'Quintal',
  'Armários embutidos',
  'Lareira',
  'Churrasqueira na varanda',
  'Despensa',
  'Energia solar',
  'Home office',
  'Piso de madeira',
];
const WORK = [
  'Ar-condicionado',
  'Copa',
  'Recepção',
  'Divisórias',
  'Piso elevado',
  'Acesso para cadeirantes',
  'Elevador',
  'Vigilância por câmeras',
];
const AROUND = ['Perto do metrô', 'Rua arborizada', 'Perto de parques', 'Perto de escolas'];

/** The names of the property's features, which are in the agency's list. */
export function featuresOf({ type, bedrooms }: DemoHome, random: () => number): string[] {
  // Draws once per name, kept or not, so adding or moving a name shifts the later picks. A flat
  // takes 24 draws, a house or a workplace 12.
  const some = (names: string[], share: number): string[] => names.filter(() => random() < share);
  if (!bedrooms) return [...some(WORK, 0.5), ...some(AROUND, 0.3)];
  if (/^(Casa|Sobrado)/.test(type)) return [...some(HOUSE, 0.6), ...some(AROUND, 0.4)];
  // A studio gets its two fixed features only with a bedroom count above zero, because the
  // workplace test returns first.
  return [
    ...some(HOME, 0.45),
    ...some(BUILDING, 0.5),
    ...some(AROUND, 0.4),
    ...(type === 'Studio' ? ['Mobiliado', 'Cozinha americana'] : []),
  ];
}

/** The property's address on the agency's site: "www.site.exemplo/imovel/apartamento-em-pinheiros-code-29". */
export function siteAddress(site: string | undefined, title: string, code: number): string {
  // NFD splits "ú" into a letter and a mark, and the mark is then dropped, so "Saúde" becomes
  // "saude" and not "sa-de". Runs of other characters have shrunk to one hyphen by the last step,
  // so removing one at each end is enough.
  const name = title
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
  return `${site}/imovel/${name}-code-${code}`;
}
