/*
 * Holds fixed texts for leases: the checklist, and suggested item descriptions by kind and
 * language. The lookup goes through one table, WORDS, whose invoice lists are built from the lease
 * lists, so a word added to LEASE is also suggested for invoices.
 */
import type { LeaseChecklistItem } from '#leases/lease';

/** The checklist for new leases. Clients recognize the step "Assinatura de Contrato" by its name. */
export const defaultChecklist: readonly LeaseChecklistItem[] = [
  'Análise de crédito',
  'Garantia contratada',
  'Assinatura de Contrato',
  'Vistoria de entrada',
  'Entrega das chaves',
  'Seguro incêndio',
  'Contas de consumo no nome do inquilino',
].map((name) => ({ name, checked: false }));

type Language = 'pt' | 'en';

/**
 * The two languages list the same entries in the same order, so a new word belongs in both, at the
 * same position.
 */
const LEASE: Record<Language, string[]> = {
  pt: [
    'Condomínio',
    'IPTU',
    'Água',
    'Energia elétrica',
    'Gás',
    'Internet',
    'Seguro incêndio',
    'Taxa de lixo',
    'Desconto',
    'Bonificação por pontualidade',
    'Abono por benfeitoria',
  ],
  en: [
    'Condominium fee',
    'Property tax',
    'Water',
    'Electricity',
    'Gas',
    'Internet',
    'Fire insurance',
    'Waste fee',
    'Discount',
    'Discount for paying on time',
    'Refund for an improvement',
  ],
};
/**
 * The spread copies the lease words while the module loads, so LEASE has to be defined above.
 */
const INVOICE: Record<Language, string[]> = {
  pt: ['Aluguel', ...LEASE.pt, 'Multa rescisória', 'Reparo do imóvel', 'Devolução da caução', 'Taxa de boleto'],
  en: ['Rent', ...LEASE.en, 'Fine for ending early', 'Repair', 'Return of the deposit', 'Bank slip fee'],
};
const LANDLORD: Record<Language, string[]> = {
  pt: [
    'Reparo hidráulico',
    'Reparo elétrico',
    'Pintura',
    'Chaveiro',
    'Vistoria',
    'Condomínio extra',
    'IPTU',
    'Adiantamento',
    'Reembolso',
    'Repasse',
  ],
  en: [
    'Plumbing',
    'Electrical repair',
    'Painting',
    'Locksmith',
    'Inspection',
    'Extra condominium fee',
    'Property tax',
    'Advance',
    'Refund',
    'Payout',
  ],
};

/**
 * Keys match exactly: 'Lease' finds words, 'lease' gives an empty list. For the language only the
 * start counts, so 'pt-BR' selects 'pt', and other values, even an empty one, select English.
 */
const WORDS: Record<string, Record<Language, string[]>> = { Lease: LEASE, Invoice: INVOICE, Landlord: LANDLORD };

/** Suggestions for the description of an item. */
export const itemDescriptions = (kind = '', language = ''): string[] =>
  WORDS[kind]?.[language.startsWith('pt') ? 'pt' : 'en'] ?? [];
