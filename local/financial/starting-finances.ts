/*
 * Supplies the financial defaults of a new agency: categories, a first account, and the terms of
 * contracts and leases. The account type selects between two sets, one for 'saas' and one for all
 * other types. The tables are in Portuguese and pass through `say` before they are stored, so the
 * categories and the terms that name them must be given the same `say` to match.
 */
import type { AgencyParameters, NamedUser } from '#core/agency/agency-parameters';
import type { FinancialCategoryTypeEnum } from '#financial/financial-enums';
import type { Services } from '#local/services';
import { inPortuguese, type Say } from '#local/settings/starting-words';
import { newAccount, saveAccount } from './account-records.ts';
import { addCategory } from './categories.ts';

/**
 * For each type, the category names with their subcategories.
 */
type Categories = Record<FinancialCategoryTypeEnum, Record<string, string[]>>;

/**
 * Expenses that both sets below include, so a change here affects every account type.
 */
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

/**
 * `startingTerms` repeats two pairs of this table, 'Locação' with 'Aluguel recebido' and with
 * 'Repasse ao proprietário'. Rename them in both places, or new leases will name categories that
 * don't exist.
 */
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

/**
 * Adds one record for each pair of category and subcategory. A category with an empty list would
 * therefore not be written at all.
 */
export function writeCategories(
  services: Pick<Services, 'db'>,
  database: string,
  accountType: string,
  say: Say = inPortuguese,
): void {
  const categories = accountType === 'saas' ? SERVICES : AGENCY;
  for (const category_type of ['expense', 'revenue'] as const) {
    for (const [name, subcategories] of Object.entries(categories[category_type])) {
      // `serves` keeps the Portuguese pair, such as 'Locação/Aluguel recebido', even when `say`
      // translates the visible names. It therefore identifies the same category in every language.
      for (const subcategory of subcategories)
        addCategory(services, database, {
          name: say(name),
          subcategory: say(subcategory),
          category_type,
          serves: [`${name}/${subcategory}`],
        });
    }
  }
}

/** Creates the default categories and a first account for a new agency. */
export function writeStartingFinances(
  services: Pick<Services, 'db'>,
  database: string,
  accountType: string,
  say: Say = inPortuguese,
): void {
  writeCategories(services, database, accountType, say);
  saveAccount(services, database, newAccount({ name: say('Conta principal'), default: true }));
}

/**
 * The default terms of leases and contracts, and the categories and account of a lease's entries. The founder is
 * responsible until the agency has more users.
 */
export function startingTerms(
  accountType: string,
  say: Say,
  user_default: NamedUser,
): Pick<AgencyParameters, 'contract' | 'rental'> {
  // Contracts and leases share these terms and differ in the late payment fine: 2 percent for
  // contracts, 10 for leases.
  const common = { interest_percent: 0.033, billing_days: 10, user_default };
  const contract = { ...common, late_payment_fine_percent: 2 };
  // This type gets no lease terms, just as its categories contain none for rent.
  if (accountType === 'saas') return { contract };
  // Rent received is a revenue category and the onlending an expense category, although both are
  // called 'Locação'.
  const categories = {
    rent_receipt: { name: say('Locação'), subcategory: say('Aluguel recebido') },
    rent_onlending: { name: say('Locação'), subcategory: say('Repasse ao proprietário') },
  };
  // Agencies that rent out their own properties charge themselves no fee.
  const management_fee_percent = accountType === 'management_own' ? 0 : 10;
  return { contract, rental: { ...common, late_payment_fine_percent: 10, management_fee_percent, categories } };
}
