import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { sumMoney, percentOf } from '#core/money/money';
import { fill } from '#core/utils/fill';
import type { ENotas } from '#integrations/integration';

/** The city hall accepts or denies a service invoice. Each is the key of its name, after "nota_fiscal_status_". */
export const notaFiscalStatuses = ['draft', 'Autorizada', 'Negada', 'Cancelada'] as const;
export type NotaFiscalStatus = (typeof notaFiscalStatuses)[number];

/** An address as the provider of service invoices takes it. */
export interface NotaFiscalAddress {
  cep: string;
  logradouro: string;
  numero: string;
  complemento: string;
  bairro: string;
  cidade: string;
  uf: string;
}

/** Who is billed. */
export interface NotaFiscalClient {
  db_id: string;
  type: string;
  nome: string;
  email: string;
  cpfCnpj: string;
  telefone: string;
  endereco: NotaFiscalAddress;
}

export interface NotaFiscalWork {
  descricao: string;
  codigoServicoMunicipio: string;
  itemListaServicoLC116: string;
  /** In percent. */
  aliquotaIss: number;
  issRetidoFonte: boolean;
  /** What the client withholds, in percent. */
  valorIr: number;
  valorPis: number;
  valorCofins: number;
  valorCsll: number;
  valorInss: number;
}

/** A service invoice of the agency. The names are the provider's. */
export interface NotaFiscal {
  /** Safe in an address; null until the server knows the record. */
  db_key: string | null;
  status: NotaFiscalStatus;
  /** Why the city hall denied it. */
  motivoStatus: string;
  /** Given by the city hall. */
  numero: string;
  codigoVerificacao: string;
  dataCompetencia: Day;
  dataAutorizacao: string | null;
  valorTotal: number;
  cliente: NotaFiscalClient;
  servico: NotaFiscalWork;
  enviarPorEmail: boolean;
  linkDownloadPDF: string;
  /** What it was issued for: an invoice, or entries of a landlord's account. */
  invoice_id: string | null;
  transactions: string[];
  created_at: string | null;
  /** No city hall was asked: its answer is only played. */
  simulated: boolean;
}

const emptyAddress: NotaFiscalAddress = {
  cep: '',
  logradouro: '',
  numero: '',
  complemento: '',
  bairro: '',
  cidade: '',
  uf: '',
};

const emptyClient: NotaFiscalClient = {
  db_id: '',
  type: 'person',
  nome: '',
  email: '',
  cpfCnpj: '',
  telefone: '',
  endereco: emptyAddress,
};

const emptyService: NotaFiscalWork = {
  descricao: '',
  codigoServicoMunicipio: '',
  itemListaServicoLC116: '',
  aliquotaIss: 0,
  issRetidoFonte: false,
  valorIr: 0,
  valorPis: 0,
  valorCofins: 0,
  valorCsll: 0,
  valorInss: 0,
};

/** A new service invoice, or a given one with every known field. */
export function fillNotaFiscal(given: Partial<NotaFiscal> = {}): NotaFiscal {
  const filled = fill<NotaFiscal>(
    {
      db_key: null,
      status: 'draft',
      motivoStatus: '',
      numero: '',
      codigoVerificacao: '',
      dataCompetencia: today(),
      dataAutorizacao: null,
      valorTotal: 0,
      cliente: emptyClient,
      servico: emptyService,
      enviarPorEmail: true,
      linkDownloadPDF: '',
      invoice_id: null,
      transactions: [],
      created_at: null,
      simulated: false,
    },
    given,
  );
  const cliente = fill(emptyClient, filled.cliente);
  return {
    ...filled,
    cliente: { ...cliente, endereco: fill(emptyAddress, cliente.endereco) },
    servico: fill(emptyService, filled.servico),
  };
}

/** A service on the terms that the agency has set up with the provider. Only companies withhold taxes. */
export function usualService(settings: ENotas | undefined, about: string, clientType: string): NotaFiscalWork {
  if (!settings) return { ...emptyService, descricao: about };
  const { itemListaServicoLC116, aliquotaIss, valorIr, valorPis, valorCofins, valorCsll, valorInss } = settings;
  const withheld = clientType === 'organization' && { valorIr, valorPis, valorCofins, valorCsll, valorInss };
  const descricao = [settings.descricaoServico, about].filter(Boolean).join(': ');
  const codigoServicoMunicipio = settings.codigoServicoMunicipal;
  return { ...emptyService, ...withheld, aliquotaIss, itemListaServicoLC116, codigoServicoMunicipio, descricao };
}

/** The address in a contact's fields, where the street and the number stand together. */
export function addressFrom(field: (name: string) => string): NotaFiscalAddress {
  const [logradouro = '', numero = ''] = field('address').split(/,\s*(?=\d)/);
  const place = { bairro: field('neighborhood'), cidade: field('city'), uf: field('state') };
  return { cep: field('zipcode'), logradouro, numero, complemento: field('address_complement'), ...place };
}

/** Whether the record can still be changed and issued. */
export const canBeIssued = ({ status }: Pick<NotaFiscal, 'status'>): boolean =>
  status === 'draft' || status === 'Negada';

/** What the client pays once all taxes that are withheld have been taken off. */
export function netValueOf({ valorTotal, servico }: Pick<NotaFiscal, 'valorTotal' | 'servico'>): number {
  const { valorIr, valorPis, valorCofins, valorCsll, valorInss, issRetidoFonte, aliquotaIss } = servico;
  const rates = [valorIr, valorPis, valorCofins, valorCsll, valorInss, issRetidoFonte ? aliquotaIss : 0];
  return sumMoney([valorTotal, ...rates.map((rate) => -percentOf(valorTotal, rate))]);
}
