/** A neighborhood with its centre, its sale price and monthly rent per square metre, and some of its streets. */
export interface DemoPlace {
  /**
   * Other demo data finds a place by this exact spelling, accents included. The address search is
   * more lenient and compares it without accents.
   */
  neighborhood: string;
  /**
   * The streets are spread north and south of this point in steps of 0.002 degrees. The first lies
   * one step south, the second on the centre itself and the third one step north.
   */
  latitude: number;
  /**
   * Shared by the streets of the neighborhood until a house number moves an address east or west.
   */
  longitude: number;
  /**
   * At 14500, a home of 60 square metres in Pinheiros comes to 870,000.
   */
  sale: number;
  /**
   * At 78, the same 60 square metres come to 4,680 a month.
   */
  rent: number;
  /**
   * The order counts: a street's index sets its latitude and is part of the ids that the address
   * search hands out. A street added in the middle moves those after it and changes what their ids
   * mean. If two streets had the same postal code, a lookup by code would return the first.
   */
  streets: [name: string, zipCode: string][];
  /**
   * Copied into the properties of the neighborhood as places worth mentioning.
   */
  nearby: string[];
}

/**
 * Keeps the table below compact by splitting its strings. "Rua Tito | 05051-000" becomes the pair
 * of name and code, and "; " parts one street or nearby place from the next. The spaces belong to
 * the separators, so "a;b" stays one entry. The cast checks nothing: a street without " | " would
 * have no postal code at run time. The position is latitude first, the prices sale first.
 */
const place = (
  neighborhood: string,
  position: [number, number],
  prices: [number, number],
  streets: string,
  nearby: string,
): DemoPlace => ({
  neighborhood,
  latitude: position[0],
  longitude: position[1],
  sale: prices[0],
  rent: prices[1],
  streets: streets.split('; ').map((street) => street.split(' | ') as [string, string]),
  nearby: nearby.split('; '),
});

/**
 * The order of the places matters as well, because the address search joins their streets into one
 * list. Pinheiros fills indexes 0 to 3, so Vila Madalena starts at 4; a place added at the end
 * leaves existing ids as they are. Each neighborhood should appear once, since lookups stop at the
 * first match.
 */
export const demoPlaces: readonly DemoPlace[] = [
  place(
    'Pinheiros',
    [-23.5665, -46.6868],
    [14500, 78],
    'Rua Cardeal Arcoverde | 05407-002; Rua dos Pinheiros | 05422-012; Rua Capote Valente | 05409-002; Rua Artur de Azevedo | 05404-010',
    'Metrô Fradique Coutinho; Praça Benedito Calixto; Mercado de Pinheiros',
  ),
  place(
    'Vila Madalena',
    [-23.5545, -46.6905],
    [14800, 79],
    'Rua Girassol | 05433-000; Rua Purpurina | 05435-030; Rua Wisard | 05434-080',
    'Metrô Vila Madalena; Beco do Batman; Praça das Corujas',
  ),
  place(
    'Jardim Paulista',
    [-23.5672, -46.6585],
    [15500, 74],
    'Rua Pamplona | 01405-002; Alameda Lorena | 01424-001; Rua José Maria Lisboa | 01423-001',
    'Avenida Paulista; Parque Trianon; Metrô Trianon-Masp',
  ),
  place(
    'Itaim Bibi',
    [-23.5845, -46.6772],
    [18500, 98],
    'Rua Joaquim Floriano | 04534-010; Rua Bandeira Paulista | 04532-010; Rua Clodomiro Amazonas | 04537-001',
    'Parque do Povo; Avenida Faria Lima',
  ),
  place(
    'Moema',
    [-23.6015, -46.6635],
    [15200, 73],
    'Alameda dos Arapanés | 04524-001; Rua Gaivota | 04522-031; Avenida Ibirapuera | 04029-100',
    'Parque Ibirapuera; Metrô Moema; Shopping Ibirapuera',
  ),
  place(
    'Vila Mariana',
    [-23.5852, -46.6365],
    [12800, 67],
    'Rua França Pinto | 04016-001; Rua Joaquim Távora | 04015-011; Rua Domingos de Morais | 04010-100',
    'Metrô Vila Mariana; Sesc Vila Mariana; Parque Ibirapuera',
  ),
  place(
    'Perdizes',
    [-23.5367, -46.6745],
    [11500, 56],
    'Rua Cardoso de Almeida | 05013-001; Rua Caiubi | 05010-000; Rua Turiassu | 05005-001',
    'PUC; Parque da Água Branca; Allianz Parque',
  ),
  place(
    'Higienópolis',
    [-23.5445, -46.6585],
    [13500, 60],
    'Avenida Angélica | 01227-200; Rua Maranhão | 01240-000; Rua Sabará | 01239-010',
    'Praça Buenos Aires; Shopping Pátio Higienópolis; Metrô Higienópolis-Mackenzie',
  ),
  place(
    'Sumaré',
    [-23.5425, -46.6815],
    [11800, 57],
    'Rua Heitor Penteado | 05438-100; Rua Cayowaá | 01258-010',
    'Metrô Sumaré; Praça Horácio Sabino',
  ),
  place(
    'Pompeia',
    [-23.533, -46.686],
    [11900, 59],
    'Avenida Pompeia | 05022-000; Rua Venâncio Aires | 05024-030',
    'Sesc Pompeia; Shopping Bourbon',
  ),
  place(
    'Brooklin',
    [-23.6165, -46.6865],
    [13800, 71],
    'Rua Michigan | 04566-000; Avenida Portugal | 04559-001; Rua Guaraiúva | 04569-000',
    'Metrô Brooklin; Avenida Berrini',
  ),
  place(
    'Campo Belo',
    [-23.6225, -46.6695],
    [12200, 61],
    'Rua Vieira de Morais | 04617-011; Rua Gabriele D’Annunzio | 04619-000',
    'Metrô Campo Belo; Parque Nabuco',
  ),
  place(
    'Vila Olímpia',
    [-23.5955, -46.6868],
    [16000, 93],
    'Rua Gomes de Carvalho | 04547-003; Rua Fidêncio Ramos | 04551-010',
    'Shopping JK Iguatemi; Parque do Povo',
  ),
  place(
    'Paraíso',
    [-23.5745, -46.6445],
    [13200, 69],
    'Rua Abílio Soares | 04005-001; Rua Tutóia | 04007-001',
    'Metrô Paraíso; Centro Cultural São Paulo',
  ),
  place(
    'Consolação',
    [-23.5535, -46.6555],
    [12000, 69],
    'Rua Frei Caneca | 01307-001; Rua Bela Cintra | 01415-000',
    'Metrô Higienópolis-Mackenzie; Parque Augusta',
  ),
  place(
    'Santa Cecília',
    [-23.5385, -46.6515],
    [10900, 62],
    'Rua Martim Francisco | 01226-001; Alameda Barros | 01232-001',
    'Metrô Santa Cecília; Minhocão',
  ),
  place(
    'Lapa',
    [-23.5275, -46.7035],
    [9800, 49],
    'Rua Clélia | 05042-000; Rua Tito | 05051-000',
    'Estação Lapa; Mercado da Lapa',
  ),
  place(
    'Mooca',
    [-23.5605, -46.5985],
    [9500, 46],
    'Rua dos Trilhos | 03168-008; Rua Juventus | 03124-020',
    'Clube Juventus; Museu da Imigração',
  ),
  place(
    'Tatuapé',
    [-23.5425, -46.5745],
    [10300, 47],
    'Rua Tuiuti | 03307-000; Rua Serra de Bragança | 03318-000',
    'Metrô Tatuapé; Parque do Piqueri',
  ),
  place(
    'Santana',
    [-23.5025, -46.6285],
    [8900, 42],
    'Rua Voluntários da Pátria | 02401-000; Rua Alfredo Pujol | 02017-010',
    'Metrô Santana; Parque da Juventude',
  ),
  place(
    'Ipiranga',
    [-23.5895, -46.6065],
    [8800, 42],
    'Rua Silva Bueno | 04208-001; Rua Bom Pastor | 04203-000',
    'Parque da Independência; Museu do Ipiranga',
  ),
  place(
    'Saúde',
    [-23.6185, -46.6385],
    [9900, 50],
    'Avenida Jabaquara | 04046-200; Rua Luís Góis | 04043-250',
    'Metrô Saúde; Metrô Praça da Árvore',
  ),
];
