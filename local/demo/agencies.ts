/*
 * Describes the three agencies of the demo as plain data. Each entry joins the key of its database
 * and its administrator with the story that its records follow and the company details in
 * `realEstate`. Nothing is computed here, so a change to an entry reaches whatever reads the list.
 */
import type { RealEstate } from '#core/agency/real-estate';

export interface DemoAgency {
  /**
   * The key of the agency's database. The tests of the demo repeat the first two keys as text, so
   * a new key must be changed there too.
   */
  database: string;
  name: string;
  account_type: string;
  /**
   * The user's key, not a name to show.
   */
  administrator: string;
  /** What the demo records are about: homes and leases, services for condominiums, or many records for benches. */
  story: 'homes' | 'services' | 'crowd';
  realEstate: RealEstate;
}

/**
 * One object shared by all entries. Changing it in place through one agency would change it for
 * the others as well.
 */
const brazil = { language: 'pt-BR', currency: 'BRL', country: 'Brasil' };

/**
 * The first two agencies have the same administrator, so one user can work in both, and the test
 * of account balances signs in to both as the same user. The third has its own administrator and
 * the "crowd" story, and the money tests don't cover it. Each of the three stories occurs exactly
 * once.
 */
export const demoAgencies: readonly DemoAgency[] = [
  {
    database: 'serra-azul',
    name: 'Serra Azul Imóveis',
    account_type: 'estate_agent',
    administrator: 'ana-martins',
    story: 'homes',
    realEstate: {
      company_type: 'legal_entity',
      trade_mark: 'Serra Azul Imóveis',
      company_name: 'Serra Azul Negócios Imobiliários Ltda.',
      legal_information: [
        { name: 'CNPJ', value: '12.345.678/0001-95', company_type: 'legal_entity' },
        { name: 'Inscrição Municipal', value: '3.456.789-0', company_type: 'legal_entity' },
        { name: 'CRECI', value: '28.114-J', company_type: 'all' },
      ],
      email: ['contato@serraazul.exemplo'],
      phone: [{ country_code: '+55', number: '(11) 3062-9000', type: 'commercial', alpha2Code: 'br' }],
      site: 'www.serraazul.exemplo',
      zip_code: '01424-001',
      address: 'Alameda Lorena, 1050',
      address_complement: 'Conjunto 41',
      neighborhood: 'Jardim Paulista',
      city: 'São Paulo',
      state: 'SP',
      country: 'Brasil',
      open_at: '09:00',
      closed_at: '18:30',
      regional_settings: brazil,
    },
  },
  {
    database: 'porto-servicos',
    name: 'Porto Serviços Condominiais',
    account_type: 'saas',
    administrator: 'ana-martins',
    story: 'services',
    realEstate: {
      company_type: 'legal_entity',
      trade_mark: 'Porto Serviços',
      company_name: 'Porto Serviços Condominiais Ltda.',
      legal_information: [{ name: 'CNPJ', value: '45.997.418/0001-53', company_type: 'legal_entity' }],
      email: ['atendimento@portoservicos.exemplo'],
      phone: [{ country_code: '+55', number: '(13) 3219-4410', type: 'commercial', alpha2Code: 'br' }],
      site: 'www.portoservicos.exemplo',
      zip_code: '11055-001',
      address: 'Avenida Ana Costa, 412',
      neighborhood: 'Gonzaga',
      city: 'Santos',
      state: 'SP',
      country: 'Brasil',
      open_at: '08:00',
      closed_at: '18:00',
      regional_settings: brazil,
    },
  },
  {
    database: 'vale-grande',
    name: 'Vale Grande Imóveis',
    account_type: 'estate_agent',
    administrator: 'diego-vale',
    story: 'crowd',
    realEstate: {
      company_type: 'legal_entity',
      trade_mark: 'Vale Grande Imóveis',
      company_name: 'Vale Grande Empreendimentos Ltda.',
      legal_information: [{ name: 'CNPJ', value: '27.865.757/0001-02', company_type: 'legal_entity' }],
      email: ['contato@valegrande.exemplo'],
      phone: [{ country_code: '+55', number: '(31) 3281-6600', type: 'commercial', alpha2Code: 'br' }],
      site: 'www.valegrande.exemplo',
      zip_code: '30112-000',
      address: 'Avenida do Contorno, 6061',
      neighborhood: 'Savassi',
      city: 'Belo Horizonte',
      state: 'MG',
      country: 'Brasil',
      open_at: '09:00',
      closed_at: '18:00',
      regional_settings: brazil,
    },
  },
];
