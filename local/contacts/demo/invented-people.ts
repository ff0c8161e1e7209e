/*
 * Makes up people and firms for the demo lists from the caller's random numbers. Nothing is
 * remembered between calls: the same sequence of numbers, index and lists give the same person.
 * Each value takes the next number, so adding, removing or moving a draw changes everything drawn
 * after it. The index goes into the key and the e-mail address, which keeps both distinct even
 * when names repeat.
 */
import type { StoryPerson } from '#local/demo/story';

/**
 * The names are split at spaces, so each must be a single word.
 */
const WOMEN =
  'Adriana Alice Aline Amanda Ana Antônia Beatriz Bianca Bruna Camila Carla Carolina Cecília Clara Cláudia Cristina Daniela Débora Eduarda Elaine Eliane Fernanda Flávia Gabriela Giovana Heloísa Isabela Jéssica Joana Juliana Júlia Larissa Laura Letícia Lívia Luana Luciana Manuela Márcia Mariana Marina Natália Patrícia Paula Priscila Rafaela Renata Sabrina Sandra Simone Sofia Tatiane Valentina Vanessa Vera Vitória Yasmin'.split(
    ' ',
  );
const MEN =
  'Alexandre André Antônio Arthur Bernardo Breno Bruno Caio Carlos César Daniel Davi Diego Eduardo Emerson Enzo Fábio Felipe Fernando Francisco Gabriel Guilherme Gustavo Heitor Henrique Igor João Jorge José Júlio Leandro Leonardo Lucas Luiz Marcelo Márcio Marcos Mateus Maurício Miguel Murilo Otávio Paulo Pedro Rafael Renan Ricardo Roberto Rodrigo Samuel Sérgio Thiago Vicente Vinícius Wagner Yuri'.split(
    ' ',
  );
const FAMILIES =
  'Almeida Alves Andrade Araújo Azevedo Barbosa Barros Batista Borges Brandão Brito Cabral Campos Cardoso Carvalho Castro Cavalcanti Correia Costa Cunha Dias Duarte Esteves Farias Fernandes Ferraz Figueiredo Fonseca Freitas Garcia Gomes Gonçalves Guimarães Kobayashi Leal Lima Lopes Macedo Machado Magalhães Marques Martinelli Medeiros Melo Mendes Menezes Miranda Monteiro Moraes Moreira Moura Nascimento Neves Nogueira Nunes Oliveira Pacheco Peixoto Pereira Pinheiro Pires Queiroz Ramos Rezende Ribeiro Rocha Rodrigues Rossi Sales Santana Santos Saraiva Silva Siqueira Soares Souza Tanaka Tavares Teixeira Toledo Uchôa Vargas Vasconcelos Viana Vieira Xavier Yamamoto Zanetti'.split(
    ' ',
  );
const COMPANIES = [
  'Padaria',
  'Construtora',
  'Farmácia',
  'Escritório',
  'Clínica',
  'Livraria',
  'Academia',
  'Restaurante',
  'Oficina',
  'Ateliê',
];
/**
 * Only the first five digits of the postal code belong to the street; `inventPerson` draws the
 * other three.
 */
const STREETS: [street: string, neighborhood: string, zip: string][] = [
  ['Rua Cardeal Arcoverde', 'Pinheiros', '05407'],
  ['Rua Teodoro Sampaio', 'Pinheiros', '05405'],
  ['Rua Fradique Coutinho', 'Vila Madalena', '05416'],
  ['Rua Cardoso de Almeida', 'Perdizes', '05013'],
  ['Rua Vergueiro', 'Paraíso', '01504'],
  ['Avenida Angélica', 'Higienópolis', '01227'],
  ['Rua Pamplona', 'Jardim Paulista', '01405'],
  ['Rua França Pinto', 'Vila Mariana', '04016'],
  ['Avenida Ibirapuera', 'Moema', '04029'],
  ['Rua Heitor Penteado', 'Sumaré', '05438'],
  ['Rua Clélia', 'Lapa', '05042'],
  ['Rua dos Trilhos', 'Mooca', '03168'],
];
const SOURCES = ['Site', 'Portal', 'Portal', 'Indicação', 'Placa', 'WhatsApp', 'Instagram', 'Telefone'];
/**
 * Each entry is a complete set of tags, and repeating one makes it more frequent: five of the nine
 * contain `client`, and one leaves the contact without any of these.
 */
const TAGS: string[][] = [
  ['client'],
  ['client'],
  ['client', 'Primeira compra'],
  ['renter'],
  ['property-owner'],
  ['guarantor'],
  ['client', 'Investidor'],
  ['client', 'VIP'],
  [],
];

/** The same for a firm of services, whose clients neither rent nor own homes through it. */
const SERVICE_TAGS: string[][] = [['client'], ['client', 'Síndico profissional'], ['client', 'Assembleia marcada'], []];

/** Invents a person from São Paulo. The same random numbers give the same person. */
export function inventPerson(
  random: () => number,
  index: number,
  managers: readonly string[],
  hasHomes = true,
): StoryPerson {
  // Needs a random number below 1 and a list that isn't empty, otherwise the result is undefined.
  const one = <T>(list: readonly T[]): T => list[Math.floor(random() * list.length)]!;
  // Leading zeros are kept: for three digits, 0.0425 becomes 42 and then "042".
  const number = (digits: number): string => String(Math.floor(random() * 10 ** digits)).padStart(digits, '0');
  const woman = random() < 0.52;
  const firstname = one(woman ? WOMEN : MEN);
  const lastname = `${one(FAMILIES)}${random() < 0.35 ? ` ${one(FAMILIES)}` : ''}`;
  // NFD splits accented letters into letter and mark, and the marks are dropped: João Araújo Silva
  // becomes "joao.silva". Only the last family name is used.
  const plain = `${firstname}.${lastname.split(' ').at(-1)}`.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase();
  const [street, neighborhood, zip] = one(STREETS);
  // One draw decides among all three kinds: 10% organizations, the next 9% leads and the remaining
  // 81% persons.
  const share = random();
  const kind = share < 0.1 ? 'organization' : share < 0.19 ? 'lead' : 'person';
  const organization = kind === 'organization';
  // The properties are evaluated from top to bottom, so even their order decides who is invented.
  // Days of birth end at 28 to be valid in February. Squaring the number for `since` favors recent
  // contacts: 0.5 gives 3 + 375 = 378 days, while the longest is 1502.
  return {
    key: `invented-${index}`,
    kind,
    name: organization ? `${one(COMPANIES)} ${lastname}` : [firstname, lastname],
    ...(!organization && { gender: woman ? 'Feminino' : 'Masculino' }),
    ...(kind === 'person' && {
      birthday: `${1945 + Math.floor(random() * 60)}-${pad(1 + random() * 12)}-${pad(1 + random() * 28)}`,
    }),
    email: `${plain}${index}@${one(['correio', 'caixa', 'postal'])}.exemplo`,
    phone: organization ? `(11) 3${number(3)}-${number(4)}` : `(11) 9${number(4)}-${number(4)}`,
    ...(kind !== 'lead' && {
      document: organization ? taxNumber(number(8) + '0001', CNPJ) : taxNumber(number(9), CPF),
    }),
    address: [
      `${street}, ${10 + Math.floor(random() * 2400)}`,
      organization ? '' : `Apto. ${1 + Math.floor(random() * 180)}`,
      neighborhood,
      `${zip}-${number(3)}`,
    ],
    tags:
      kind === 'lead' ? ['lead'] : organization ? [one(['provider', 'client'])] : one(hasHomes ? TAGS : SERVICE_TAGS),
    source: one(SOURCES),
    manager: one(managers),
    since: 3 + Math.floor(random() ** 2 * 1500),
  };
}

/**
 * Cuts the fraction off first, so 1 + random() * 12 gives months from "01" to "12".
 */
const pad = (value: number): string => String(Math.floor(value)).padStart(2, '0');
/**
 * These are the weights for the second check digit. The first one has a digit less to weigh and
 * leaves out the first weight.
 */
const CPF = [11, 10, 9, 8, 7, 6, 5, 4, 3, 2];
const CNPJ = [6, 5, 4, 3, 2, 9, 8, 7, 6, 5, 4, 3, 2];

/** Adds the two check digits. */
function taxNumber(base: string, weights: readonly number[]): string {
  // For 529982247 the weighted sum is 295 and the rest 9, so the first digit is 2. With it
  // appended, the sum is 347 and the rest 6, so the second is 5.
  const check = (numbers: string, by: readonly number[]): number => {
    // Runs over the weights, so the text needs a digit for each: nine in the base of a CPF, twelve
    // in that of a CNPJ.
    const rest = by.reduce((sum, weight, i) => sum + weight * Number(numbers[i]), 0) % 11;
    // A rest of 0 or 1 would give 11 or 10, which isn't a single digit.
    return rest < 2 ? 0 : 11 - rest;
  };
  const first = base + String(check(base, weights.slice(1)));
  return first + String(check(first, weights));
}
