import type { FinancialCategoryTypeEnum } from '#financial/financial-enums';
import type { Services } from '#local/services';
import { newAccount, saveAccount } from './account-records.ts';
import { addCategory } from './categories.ts';

type Categories = Record<FinancialCategoryTypeEnum, Record<string, string[]>>;

const OFFICE = {
  Pessoal: ['Salários', 'Encargos', 'Benefícios'],
  Escritório: [
    'Aluguel e condomínio',
    'Energia e água',
    'Internet e telefone',
    'Limpeza',
    'Material e copa',
    'Equipamentos',
  ],
  Serviços: ['Contabilidade', 'Sistemas', 'Jurídico'],
  'Impostos e taxas': ['Simples Nacional', 'ISS', 'Taxas municipais'],
  'Despesas financeiras': ['Tarifas bancárias', 'Juros e multas'],
};

const AGENCY: Categories = {
  expense: {
    ...OFFICE,
    Comissões: ['Comissão de corretor', 'Indicação'],
    Marketing: ['Portais imobiliários', 'Anúncios', 'Placas e fotos'],
    Locação: ['Repasse ao proprietário'],
    'Administração de terceiros': ['Despesas administradas'],
  },
  revenue: {
    Receitas: ['Taxa de administração', 'Taxa do primeiro aluguel', 'Mensalidade de contrato'],
    Vendas: ['Comissão de venda'],
    Locação: ['Aluguel recebido', 'Reembolso de despesas'],
    'Serviços prestados': ['Avaliação de imóvel', 'Vistoria'],
    'Receitas financeiras': ['Rendimentos'],
  },
};

const SERVICES: Categories = {
  expense: {
    ...OFFICE,
    Operação: ['Produtos de limpeza', 'Uniformes e EPI', 'Combustível', 'Terceirizados', 'Ferramentas'],
  },
  revenue: {
    Receitas: ['Mensalidade de contrato', 'Serviço avulso'],
    'Receitas financeiras': ['Rendimentos'],
  },
};

export function writeCategories(services: Pick<Services, 'db'>, database: string, accountType: string): void {
  const categories = accountType === 'saas' ? SERVICES : AGENCY;
  for (const category_type of ['expense', 'revenue'] as const) {
    for (const [name, subcategories] of Object.entries(categories[category_type])) {
      for (const subcategory of subcategories) addCategory(services, database, { name, subcategory, category_type });
    }
  }
}

/** What a new agency keeps its book with: the usual categories and a first account. */
export function writeStartingFinances(services: Pick<Services, 'db'>, database: string, accountType: string): void {
  writeCategories(services, database, accountType);
  saveAccount(services, database, newAccount({ name: 'Conta principal', default: true }));
}
