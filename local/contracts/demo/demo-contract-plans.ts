/*
 * Describes the contracts of the demo agencies as plain data, from which other code writes real
 * records. Times are relative, in months or days from today, so the demo doesn't age. One table
 * only adds details to contracts whose outline is kept in the demo story; the two lists hold
 * complete plans, one for the agency that manages condominiums and one for the agency that deals
 * in properties.
 */
import type { ContractStatus, ContractType } from '#contracts/contract-enums';

/**
 * An extra line on the invoices of a contract, besides its price.
 */
export interface DemoContractItem {
  description: string;
  /**
   * Negative for a reduction, such as the -364 of the bonus for embare.
   */
  value: number;
  /** The number of invoices with this item, and how many of them exist. */
  times?: number;
  /**
   * Should not exceed times. The uniforms have 6 and 3, so three invoices with them are still to
   * come; the bonus has 24 and 15, which leaves nine.
   */
  done?: number;
  /**
   * Set for a reduction that holds only if the invoice is paid by its due date. Such an amount is
   * shown as a discount and not taken off the total.
   */
  until_due_date?: boolean;
}

/**
 * The end may lie in the past: -12 is an insurance that ran out twelve days ago, while 296 has
 * most of a year to go.
 */
export interface DemoInsurance {
  description: string;
  value: number;
  /** Days from today. */
  ends: number;
  /**
   * Free text for the reader, such as a reminder about the renewal.
   */
  notes?: string;
  /** The insurance number, if hired from the partner insurer. */
  hired?: string;
}

/**
 * Only the fields without a question mark must be given, and a plan stays short by leaving out
 * what is usual. The months have to fit together: galpao began 11 months ago, lasts 12 and is
 * fixed, so it is about to end, which is what a list of contracts to finish needs to show
 * something.
 */
export interface DemoContractPlan {
  /**
   * Tells plans apart. No two plans in the lists below share a key, and a new one should keep it
   * that way.
   */
  key: string;
  /** A customer of the demo story, or a kind of contact to take any of. */
  customer: string;
  /**
   * Written out only for daily contracts and sales. A plan without it has a monthly price.
   */
  type?: ContractType;
  /**
   * May hold line breaks, as for gonzaga, and is empty for the sale, which is described by its
   * property.
   */
  description: string;
  /** The price of a month, a day or an installment. */
  price: number;
  /**
   * A day of the month. The plans use 5, 10, 15 and 20, which exist in every month, so no due date
   * has to be moved in February.
   */
  dueDay: number;
  /** Months since it began. */
  since: number;
  /**
   * For a sale this is the number of installments: moema has 40 of 56,200, which makes 2,248,000
   * in all. For a monthly contract it counts months.
   */
  duration?: number;
  /** Ends at its end date instead of continuing. */
  fixed?: boolean;
  /**
   * Plans that are suspended, canceled or ended also say how long they ran, and that must not be
   * more than since. For example, exaustao began 16 months ago and ran for 14, so it has been
   * suspended for two.
   */
  status?: ContractStatus;
  /** Months until it was suspended or canceled. */
  ran?: number;
  /**
   * The name of the price index. Null says that the contract has none, which is not the same as
   * leaving the field out; code that reads plans has to tell the two apart.
   */
  index?: string | null;
  /**
   * The key of a property in the demo story. A sale needs one, because contracts of that type are
   * refused without a property.
   */
  home?: string;
  /**
   * Left out when the price is all that is billed.
   */
  items?: DemoContractItem[];
  insurances?: DemoInsurance[];
  /** The number of open checklist items. */
  steps?: number;
}

/**
 * Shared by several plans so that the same kind of insurance reads the same everywhere.
 */
const LIABILITY = 'Seguro de responsabilidade civil';

/** Details of the story's contracts that `demo/story.ts` leaves open. */
export const STORY: Record<string, Partial<DemoContractPlan>> = {
  gonzaga: {
    duration: 23,
    fixed: true,
    description:
      'Administração completa do condomínio: folha, contas a pagar, assembleias e prestação de contas.\nVale até o fim do mandato do síndico.',
    insurances: [{ description: LIABILITY, value: 1_980, ends: 24, notes: 'Renovar com a nova gestão.' }],
  },
  embare: {
    duration: 24,
    description: 'Portaria 24 horas com quatro postos e limpeza diária das áreas comuns.',
    items: [
      { description: 'Uniformes da portaria', value: 640, times: 6, done: 3 },
      { description: 'Bonificação até o vencimento', value: -364, times: 24, done: 15, until_due_date: true },
    ],
    insurances: [{ description: LIABILITY, value: 3_420, ends: 212 }],
  },
  boqueirao: { description: 'Administração completa do residencial, com atendimento aos moradores.', steps: 1 },
  ponta: {
    description: 'Manutenção de bombas, portões e elétrica das áreas comuns, com visita semanal.',
    items: [{ description: 'Troca do motor do portão', value: 1_280 }],
    steps: 2,
  },
};

/**
 * These two stand for a kind of contact, unlike the quoted customers in the plans below, which
 * name one particular customer of the story. Using the constants keeps the difference visible.
 */
const person = 'person';
const organization = 'organization';

/** More contracts of the agency that manages condominiums. */
export const SERVICES: readonly DemoContractPlan[] = [
  {
    key: 'portaria-noturna',
    customer: organization,
    description: 'Portaria noturna',
    price: 6_300,
    dueDay: 15,
    since: 27,
    items: [{ description: 'Ronda extra no fim de ano', value: 780 }],
  },
  {
    key: 'residuos',
    customer: organization,
    description: 'Limpeza e coleta de resíduos',
    price: 2_950,
    dueDay: 5,
    since: 13,
    insurances: [{ description: LIABILITY, value: 890, ends: -12 }],
  },
  {
    key: 'galpao',
    customer: organization,
    description: 'Zeladoria do galpão',
    price: 3_150,
    dueDay: 10,
    since: 11,
    duration: 12,
    fixed: true,
  },
  {
    key: 'exaustao',
    customer: organization,
    description: 'Manutenção da exaustão',
    price: 960,
    dueDay: 15,
    since: 16,
    status: 'suspended',
    ran: 14,
  },
  {
    key: 'vidros',
    customer: 'gonzaga',
    description: 'Lavagem mensal dos vidros',
    price: 1_060,
    dueDay: 10,
    since: 20,
    fixed: true,
    status: 'ended',
    ran: 12,
  },
  {
    key: 'dedetizacao',
    customer: 'boqueirao',
    description: 'Dedetização mensal',
    price: 420,
    dueDay: 20,
    since: 8,
    index: null,
  },
  {
    key: 'areas-comuns',
    customer: 'ponta',
    description: 'Limpeza das áreas comuns, de segunda a sábado',
    price: 4_180,
    dueDay: 5,
    since: 3,
    steps: 1,
  },
  {
    key: 'festa',
    customer: 'embare',
    type: 'daily_signature',
    description: 'Equipe para a festa do condomínio',
    price: 1_150,
    dueDay: 20,
    since: 1,
    duration: 2,
    status: 'ended',
    ran: 1,
  },
  {
    key: 'portaria-remota',
    customer: 'boqueirao',
    description: 'Portaria remota',
    price: 3_600,
    dueDay: 5,
    since: 0,
    status: 'in_progress',
    steps: 2,
  },
  {
    key: 'salao',
    customer: 'ponta',
    description: 'Limpeza do salão de festas',
    price: 1_390,
    dueDay: 10,
    since: 0,
    status: 'in_review',
    steps: 4,
  },
  {
    key: 'escritorio',
    customer: person,
    description: 'Limpeza do escritório, três vezes por semana',
    price: 1_480,
    dueDay: 10,
    since: 19,
  },
  {
    key: 'piscina',
    customer: person,
    description: 'Limpeza da piscina, uma vez por semana',
    price: 380,
    dueDay: 10,
    since: 21,
  },
  {
    key: 'jardim',
    customer: person,
    description: 'Jardinagem quinzenal',
    price: 460,
    dueDay: 5,
    since: 7,
    items: [{ description: 'Mudas e adubo', value: 185 }],
  },
  { key: 'faxina', customer: person, description: 'Faxina semanal do apartamento', price: 880, dueDay: 20, since: 14 },
  {
    key: 'veraneio',
    customer: person,
    description: 'Cuidado do apartamento de veraneio',
    price: 590,
    dueDay: 15,
    since: 31,
    insurances: [{ description: 'Seguro residencial', value: 640, ends: 17 }],
  },
  {
    key: 'climatizacao',
    customer: person,
    description: 'Manutenção do ar-condicionado',
    price: 240,
    dueDay: 10,
    since: 5,
    index: null,
  },
  {
    key: 'passadeira',
    customer: person,
    description: 'Passadeira, duas vezes por mês',
    price: 360,
    dueDay: 5,
    since: 2,
    steps: 2,
  },
  {
    key: 'cobertura',
    customer: person,
    description: 'Limpeza e jardim da cobertura',
    price: 1_240,
    dueDay: 15,
    since: 10,
  },
  { key: 'sitio', customer: person, description: 'Caseiro de fim de semana', price: 1_650, dueDay: 5, since: 25 },
  {
    key: 'aquario',
    customer: person,
    description: 'Manutenção do aquário',
    price: 310,
    dueDay: 20,
    since: 6,
    index: null,
  },
  {
    key: 'obra',
    customer: person,
    type: 'daily_signature',
    description: 'Limpeza depois da obra',
    price: 420,
    dueDay: 15,
    since: 0,
    duration: 6,
    steps: 1,
  },
  {
    key: 'mudanca',
    customer: person,
    type: 'daily_signature',
    description: 'Ajuda na mudança',
    price: 380,
    dueDay: 10,
    since: 4,
    duration: 3,
    status: 'ended',
    ran: 1,
  },
  {
    key: 'horta',
    customer: person,
    description: 'Cuidado da horta',
    price: 290,
    dueDay: 5,
    since: 18,
    fixed: true,
    status: 'ended',
    ran: 12,
  },
  {
    key: 'consultorio',
    customer: person,
    description: 'Limpeza do consultório',
    price: 720,
    dueDay: 15,
    since: 12,
    status: 'canceled',
    ran: 7,
  },
  {
    key: 'garagem',
    customer: person,
    description: 'Lavagem mensal da garagem',
    price: 340,
    dueDay: 20,
    since: 0,
    status: 'in_review',
    steps: 3,
  },
];

/** Contracts of the agency that sells and rents out properties. */
export const HOMES: readonly DemoContractPlan[] = [
  {
    key: 'moema',
    customer: 'rogerio',
    type: 'sale',
    description: '',
    home: 'moema',
    // The remaining price after the down payment.
    price: 56_200,
    duration: 40,
    dueDay: 15,
    since: 2,
    index: 'INCC-M',
    steps: 2,
    insurances: [{ description: 'fire_insurance', value: 1_860, ends: 296, hired: 'RE-204418' }],
  },
  {
    key: 'ipe',
    customer: 'ipe',
    description: 'Gestão da carteira de imóveis, com relatório mensal',
    price: 1_800,
    dueDay: 10,
    since: 20,
  },
  {
    key: 'chaves',
    customer: 'chaves',
    description: 'Parceria de manutenção: indicação aos inquilinos e proprietários',
    price: 350,
    dueDay: 5,
    since: 14,
    index: 'IPCA',
  },
  {
    key: 'helena',
    customer: 'helena',
    description: 'Cuidado do studio vago da Rua Aspicuelta: limpeza, contas e vistoria mensal',
    price: 260,
    dueDay: 20,
    since: 1,
    index: null,
    steps: 1,
  },
  {
    key: 'otavio',
    customer: 'otavio',
    type: 'daily_signature',
    description: 'Acompanhamento da pintura do apartamento',
    price: 320,
    duration: 12,
    dueDay: 10,
    since: 5,
    status: 'ended',
    ran: 1,
  },
  {
    key: 'sabor',
    customer: 'sabor',
    description: 'Busca do ponto para a segunda loja',
    price: 900,
    dueDay: 15,
    since: 0,
    duration: 6,
    fixed: true,
    status: 'in_review',
    index: null,
    steps: 4,
  },
];
