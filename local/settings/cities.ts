/*
 * Answers city searches from a fixed list held in memory, without reading the agency's database.
 * The list is unfolded once when the module loads, and each request then filters, ranks and cuts
 * it. Search text and city names both go through foldAccents, so accents don't matter for a match.
 */
import { foldAccents } from '#core/texts/fold-accents';
import type { Services } from '#local/services';

/** The larger cities of each state, with more of them near the demo agencies. */
const CITIES: Record<string, string> = {
  AC: 'Rio Branco',
  AL: 'Arapiraca, Maceió',
  AP: 'Macapá',
  AM: 'Manaus',
  BA: 'Camaçari, Feira de Santana, Ilhéus, Lauro de Freitas, Porto Seguro, Salvador, Vitória da Conquista',
  CE: 'Caucaia, Fortaleza, Juazeiro do Norte, Sobral',
  DF: 'Brasília',
  ES: 'Guarapari, Serra, Vila Velha, Vitória',
  GO: 'Anápolis, Aparecida de Goiânia, Goiânia, Rio Verde',
  MA: 'Imperatriz, São Luís',
  MT: 'Cuiabá, Rondonópolis, Várzea Grande',
  MS: 'Campo Grande, Dourados',
  MG: 'Belo Horizonte, Betim, Contagem, Juiz de Fora, Montes Claros, Nova Lima, Poços de Caldas, Uberaba, Uberlândia',
  PA: 'Ananindeua, Belém, Marabá, Santarém',
  PB: 'Campina Grande, João Pessoa',
  PR: 'Cascavel, Curitiba, Foz do Iguaçu, Londrina, Maringá, Ponta Grossa, São José dos Pinhais',
  PE: 'Caruaru, Jaboatão dos Guararapes, Olinda, Petrolina, Recife',
  PI: 'Parnaíba, Teresina',
  RJ: 'Angra dos Reis, Armação dos Búzios, Cabo Frio, Duque de Caxias, Macaé, Niterói, Nova Iguaçu, Petrópolis, Rio de Janeiro, São Gonçalo, Teresópolis',
  RN: 'Mossoró, Natal, Parnamirim',
  RS: 'Canoas, Caxias do Sul, Gramado, Novo Hamburgo, Passo Fundo, Pelotas, Porto Alegre, Santa Maria',
  RO: 'Ji-Paraná, Porto Velho',
  RR: 'Boa Vista',
  SC: 'Balneário Camboriú, Blumenau, Chapecó, Criciúma, Florianópolis, Itajaí, Joinville, São José',
  SP:
    'Americana, Araçatuba, Araraquara, Atibaia, Barueri, Bauru, Bertioga, Bragança Paulista, Campinas, Campos do Jordão, Caraguatatuba, Carapicuíba, Cotia, Cubatão, ' +
    'Diadema, Embu das Artes, Franca, Guarujá, Guarulhos, Ilhabela, Indaiatuba, Itanhaém, Itu, Jacareí, Jundiaí, Limeira, Marília, Mauá, Mogi das Cruzes, Osasco, ' +
    'Peruíbe, Piracicaba, Praia Grande, Presidente Prudente, Ribeirão Preto, Santana de Parnaíba, Santo André, Santos, São Bernardo do Campo, São Caetano do Sul, ' +
    'São Carlos, São José do Rio Preto, São José dos Campos, São Paulo, São Sebastião, São Vicente, Sorocaba, Suzano, Taboão da Serra, Taubaté, Ubatuba, Valinhos, Vinhedo',
  SE: 'Aracaju',
  TO: 'Palmas',
};

/**
 * Names are cut at a comma plus a space, so each joined piece of a long string must end with both,
 * or two cities merge into one. 'Maceió' under AL becomes the fullname 'Maceió - AL'.
 */
const all = Object.entries(CITIES).flatMap(([state, names]) =>
  names.split(', ').map((name) => ({ name, fullname: `${name} - ${state}` })),
);

export function registerCities({ api }: Services): void {
  api.get('/cities', {}, ({ query }) => {
    const text = foldAccents((query['search_text'] ?? '').trim());
    // The space put before both sides lets the text match only at the start of a word: 'Paulo'
    // finds 'São Paulo', but 'aulo' finds nothing. A hyphen doesn't start a word, so 'Paraná'
    // misses 'Ji-Paraná'. Empty text gives no cities instead of all of them.
    const found = text ? all.filter((city) => ` ${foldAccents(city.name)}`.includes(` ${text}`)) : [];
    // Names that start with the text come before names with a later matching word.
    const begins = (name: string): number => Number(!foldAccents(name).startsWith(text));
    // Sorting in place is fine because filter has made a new array, so the shared list keeps its
    // order. For 'Rio', 'Rio Verde' comes before 'São José do Rio Preto'. The cut to 20 must
    // follow the sort, or better matches could be lost.
    return {
      cities: found.sort((a, b) => begins(a.name) - begins(b.name) || a.name.localeCompare(b.name, 'pt')).slice(0, 20),
    };
  });
}
