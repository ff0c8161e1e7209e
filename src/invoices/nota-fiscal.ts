import type { Day } from '#core/dates/day';
import { today } from '#core/dates/instant';
import { percentOf, sumMoney } from '#core/money/money';
import { fill } from '#core/utils/fill';
import type { ENotas } from '#integrations/integration';
import { type InvoiceItem, isDiscount, sumsOfItems } from '#invoices/invoice';
import { isManaged } from '#leases/item-kinds';

/**
 * "Autorizada" and "Negada" are the city hall's answers. With the prefix "nota_fiscal_status_" each is a translation
 * key.
 */
export const notaFiscalStatuses = ['draft', 'Autorizada', 'Negada', 'Cancelada'] as const;
export type NotaFiscalStatus = (typeof notaFiscalStatuses)[number];

/** An address with the provider's field names. */
export interface NotaFiscalAddress {
  cep: string;
  logradouro: string;
  numero: string;
  complemento: string;
  bairro: string;
  cidade: string;
  uf: string;
}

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
  /** The municipal service tax, in percent. */
  aliquotaIss: number;
  issRetidoFonte: boolean;
  /** Taxes that the client withholds, in percent. */
  valorIr: number;
  valorPis: number;
  valorCofins: number;
  valorCsll: number;
  valorInss: number;
}

/**
 * A nota fiscal: the official invoice for a service, which the city hall must accept. The field names are the
 * provider's.
 */
export interface NotaFiscal {
  /** A key that is safe in web addresses; null until the record is stored. */
  db_key: string | null;
  status: NotaFiscalStatus;
  /** Why the city hall denied it. */
  motivoStatus: string;
  /** Assigned by the city hall. */
  numero: string;
  codigoVerificacao: string;
  dataCompetencia: Day;
  dataAutorizacao: string | null;
  valorTotal: number;
  cliente: NotaFiscalClient;
  servico: NotaFiscalWork;
  enviarPorEmail: boolean;
  linkDownloadPDF: string;
  /** The invoice or the landlord's account entries that it was issued for. */
  invoice_id: string | null;
  transactions: string[];
  created_at: string | null;
  /** True from the local services, which invent the city hall's answer. */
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

/** A row of the list. Without a date or amount from the services, it shows none. */
export type NotaFiscalRow = Omit<NotaFiscal, 'valorTotal'> & { valorTotal: number | null };

export function notaFiscalRow({ valorTotal = null, ...given }: Partial<NotaFiscalRow>): NotaFiscalRow {
  return { ...fillNotaFiscal(given), dataCompetencia: given.dataCompetencia ?? '', valorTotal };
}

/** Taxes up to this amount aren't withheld. PIS, COFINS and CSLL count together. */
const NOT_WITHHELD = 10;
const withheldTogether = [['valorIr'], ['valorPis', 'valorCofins', 'valorCsll'], ['valorInss']] as const;

/** The taxes that a client withholds from a price, by the agency's settings. Only companies withhold any. */
function taxesWithheld(
  settings: ENotas,
  clientType: string,
  price: number,
): (typeof withheldTogether)[number][number][] {
  if (clientType !== 'organization') return [];
  return withheldTogether
    .filter((taxes) => sumMoney(taxes.map((tax) => percentOf(price, settings[tax]))) > NOT_WITHHELD)
    .flat()
    .filter((tax) => settings[tax]);
}

/** Credits with such a name are taxes that the payer withholds, not discounts. */
const WITHHELD = /\b(IRRF|ISS|ISSQN|PIS|COFINS|CSLL|CSRF|INSS)\b|\b(retid|retenç)/i;
/** In small letters it is a verb. */
const INCOME_TAX = /\bIR\b/;

/** Whether an item deducts a tax that the payer withholds. */
export const isWithheldTax = (item: Pick<InvoiceItem, 'description' | 'value' | 'until_due_date'>): boolean =>
  item.value < 0 && !isDiscount(item) && (WITHHELD.test(item.description) || INCOME_TAX.test(item.description));

/**
 * The price that the payer's nota fiscal states: withheld taxes are a part of it, although the invoice deducts them.
 * Bills that the agency only pays for a tenant aren't.
 */
export const priceBeforeTaxes = (items: readonly InvoiceItem[]): number =>
  sumsOfItems(items.filter((item) => !isWithheldTax(item) && !isManaged(item))).original_value;

/** A service with the agency's settings for the provider, for a client who pays this price. */
export function usualService(
  settings: ENotas | undefined,
  about: string,
  clientType: string,
  price: number,
): NotaFiscalWork {
  if (!settings) return { ...emptyService, descricao: about };
  const { itemListaServicoLC116, aliquotaIss } = settings;
  const withheld = Object.fromEntries(taxesWithheld(settings, clientType, price).map((tax) => [tax, settings[tax]]));
  const descricao = [settings.descricaoServico, about].filter(Boolean).join(': ');
  const codigoServicoMunicipio = settings.codigoServicoMunicipal;
  return { ...emptyService, ...withheld, aliquotaIss, itemListaServicoLC116, codigoServicoMunicipio, descricao };
}

/** The address from a contact's fields, where street and number are one text. */
export function addressFrom(field: (name: string) => string): NotaFiscalAddress {
  const [logradouro = '', numero = ''] = field('address').split(/,\s*(?=\d)/);
  const place = { bairro: field('neighborhood'), cidade: field('city'), uf: field('state') };
  return { cep: field('zipcode'), logradouro, numero, complemento: field('address_complement'), ...place };
}

export const canBeIssued = ({ status }: Pick<NotaFiscal, 'status'>): boolean =>
  status === 'draft' || status === 'Negada';

/** The amount that the client pays after withholding taxes. */
export function netValueOf({ valorTotal, servico }: Pick<NotaFiscal, 'valorTotal' | 'servico'>): number {
  const { valorIr, valorPis, valorCofins, valorCsll, valorInss, issRetidoFonte, aliquotaIss } = servico;
  const rates = [valorIr, valorPis, valorCofins, valorCsll, valorInss, issRetidoFonte ? aliquotaIss : 0];
  return sumMoney([valorTotal, ...rates.map((rate) => -percentOf(valorTotal, rate))]);
}
