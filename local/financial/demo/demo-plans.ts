/** The accounts of both demo agencies. Other areas use their keys. */
export const ACCOUNTS = {
  homes: {
    operating: {
      name: 'Itaú – movimento',
      bank: '341',
      agency: '0186',
      account_number: '45210-7',
      initial_value: 64_380.52,
    },
    digital: {
      name: 'Conta digital de aluguéis',
      bank: '461',
      agency: '0001',
      account_number: '118204-3',
      initial_value: 21_450,
    },
    savings: { name: 'CDB – reserva', bank: '077', agency: '0001', account_number: '7730418-2', initial_value: 90_000 },
    cash: { name: 'Caixa do escritório', bank: '', agency: '', account_number: '', initial_value: 420 },
  },
  services: {
    operating: {
      name: 'Santander – movimento',
      bank: '033',
      agency: '2104',
      account_number: '13004418-5',
      initial_value: 124_240.1,
    },
    digital: {
      name: 'Conta digital de boletos',
      bank: '461',
      agency: '0001',
      account_number: '204117-9',
      initial_value: 34_900,
    },
    savings: {
      name: 'Reserva de férias e 13º',
      bank: '104',
      agency: '0345',
      account_number: '88120-1',
      initial_value: 48_000,
    },
    cash: { name: 'Caixa da base', bank: '', agency: '', account_number: '', initial_value: 300 },
  },
} as const;

/**
 * Taken from the homes story but used for both, which works because they have the same four keys.
 * A new key has to be added to both stories and to the account kinds in writeDemoFinances.
 */
export type AccountKey = keyof (typeof ACCOUNTS)['homes'];

/** A monthly expense. */
export interface Regular {
  description: string;
  category: string;
  /**
   * The cash book also tests this text: for 'Contabilidade' it leaves the latest bill due before
   * today unpaid. Renaming that subcategory would make all past bills paid.
   */
  subcategory: string;
  /**
   * Used as both name and full name of the entry's contact, without an id, so the bill isn't
   * linked to a stored contact.
   */
  payee: string;
  /**
   * Day of the month on which the series starts, twelve months back. The plans stay between 1 and
   * 28, days that every month has.
   */
  day: number;
  /**
   * The first entry of the series has exactly this value, even if varies is set. Variation applies
   * only to the later ones that are already due.
   */
  value: number;
  /** The monthly variation, as a fraction of the value. */
  varies?: number;
  method: string;
  tags?: string[];
  /**
   * The account that pays the bill, 'operating' if left out.
   */
  account?: AccountKey;
}

/**
 * The four texts come as one tuple in the order description, category, subcategory, payee; as they
 * are all strings, swapping two of them raises no type error. The options are spread last, so they
 * could also replace a field given before.
 */
const regular = (
  [description, category, subcategory, payee]: [string, string, string, string],
  day: number,
  value: number,
  method: string,
  more: Partial<Regular> = {},
): Regular => ({ description, category, subcategory, payee, day, value, method, ...more });

/**
 * Each plan becomes one monthly series. With varies 0.2, the electricity bill of 640 moves between
 * 512 and 768; with 0.5, the key copies at 72 move between 36 and 108. Bills paid from 'cash' draw
 * on the 300 that #transfers moves there every month. In the homes story they come to 257 before
 * variation, in the services story to 140, so larger cash bills would need a larger transfer. The
 * order of the plans matters too, because those that vary take their draws from the shared random
 * sequence.
 */
export const REGULARS: Record<'homes' | 'services', readonly Regular[]> = {
  homes: [
    regular(['Folha de pagamento', 'Pessoal', 'Salários', 'Equipe interna'], 5, 14_620, 'TED'),
    regular(['INSS e FGTS', 'Pessoal', 'Encargos', 'Receita Federal'], 20, 4_386, 'Boleto'),
    regular(['Vale-refeição', 'Pessoal', 'Benefícios', 'Mesa Cheia Benefícios'], 1, 1_980, 'Boleto'),
    regular(
      ['Aluguel do conjunto 41', 'Escritório', 'Aluguel e condomínio', 'Lorena Participações'],
      5,
      7_900,
      'Boleto',
      { tags: ['sede'] },
    ),
    regular(
      ['Condomínio do conjunto 41', 'Escritório', 'Aluguel e condomínio', 'Condomínio Lorena'],
      8,
      1_860,
      'Boleto',
      { tags: ['sede'] },
    ),
    regular(['Energia elétrica', 'Escritório', 'Energia e água', 'Companhia de energia'], 12, 640, 'Débito em conta', {
      varies: 0.2,
      tags: ['sede'],
    }),
    regular(['Internet e telefones', 'Escritório', 'Internet e telefone', 'Operadora'], 15, 489.9, 'Débito em conta', {
      tags: ['sede'],
    }),
    regular(['Limpeza do escritório', 'Escritório', 'Limpeza', 'Limpa Fácil'], 28, 1_150, 'Pix', { tags: ['sede'] }),
    regular(['Anúncios do portal ZAP', 'Marketing', 'Portais imobiliários', 'ZAP'], 7, 2_890, 'Boleto', {
      tags: ['portais'],
    }),
    regular(['Anúncios do Imovelweb', 'Marketing', 'Portais imobiliários', 'Imovelweb'], 7, 1_240, 'Boleto', {
      tags: ['portais'],
    }),
    regular(['Campanhas na internet', 'Marketing', 'Anúncios', 'Agência Traço'], 25, 1_800, 'Cartão de Crédito', {
      varies: 0.3,
    }),
    regular(['Honorários contábeis', 'Serviços', 'Contabilidade', 'Balanço Contabilidade'], 10, 1_350, 'Boleto'),
    regular(['Assinatura dos sistemas', 'Serviços', 'Sistemas', 'Kavori'], 3, 890, 'Cartão de Crédito'),
    regular(
      ['Pacote de serviços do banco', 'Despesas financeiras', 'Tarifas bancárias', 'Itaú Unibanco'],
      2,
      84.9,
      'Débito em conta',
    ),
    regular(['Café, água e copa', 'Escritório', 'Material e copa', 'Mercado da esquina'], 11, 185, 'Dinheiro', {
      varies: 0.3,
      account: 'cash',
    }),
    regular(['Cópias de chaves', 'Escritório', 'Material e copa', 'Chaveiro'], 18, 72, 'Dinheiro', {
      varies: 0.5,
      account: 'cash',
    }),
  ],
  services: [
    regular(['Folha de pagamento', 'Pessoal', 'Salários', 'Equipe de campo'], 5, 9_840, 'TED'),
    regular(['INSS e FGTS', 'Pessoal', 'Encargos', 'Receita Federal'], 20, 2_952, 'Boleto'),
    regular(['Vale-transporte', 'Pessoal', 'Benefícios', 'Transporte da Baixada'], 1, 1_120, 'Boleto'),
    regular(['Aluguel da base', 'Escritório', 'Aluguel e condomínio', 'Ana Costa Imóveis'], 5, 1_900, 'Boleto'),
    regular(['Energia e água', 'Escritório', 'Energia e água', 'Companhia de energia'], 14, 290, 'Débito em conta', {
      varies: 0.2,
    }),
    regular(['Celulares da equipe', 'Escritório', 'Internet e telefone', 'Operadora'], 15, 249.9, 'Débito em conta'),
    regular(['Produtos de limpeza', 'Operação', 'Produtos de limpeza', 'Distribuidora Canal'], 9, 1_640, 'Boleto', {
      varies: 0.15,
      tags: ['estoque'],
    }),
    regular(['Combustível da van', 'Operação', 'Combustível', 'Posto Gonzaga'], 27, 610, 'Cartão de Crédito', {
      varies: 0.2,
    }),
    regular(['Honorários contábeis', 'Serviços', 'Contabilidade', 'Balanço Contabilidade'], 10, 780, 'Boleto'),
    regular(
      ['Pacote de serviços do banco', 'Despesas financeiras', 'Tarifas bancárias', 'Santander'],
      2,
      69.9,
      'Débito em conta',
    ),
    regular(['Café e lanches', 'Escritório', 'Material e copa', 'Padaria'], 11, 140, 'Dinheiro', {
      varies: 0.3,
      account: 'cash',
    }),
  ],
};

/** Income besides rents and contracts. */
export const JOBS: readonly [description: string, value: number][] = [
  ["Limpeza da caixa-d'água", 2_400],
  ['Pintura da garagem', 6_800],
  ['Lavagem da fachada', 5_900],
  ['Troca das luminárias', 3_150],
  ['Reparo do portão', 1_870],
  ['Poda do jardim', 1_260],
];
