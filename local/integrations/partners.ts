import { isCnpj, isCpf } from '#core/validation/validation-rules';
import type { Integration, Integrations } from '#integrations/integration';
import type { IntegrationKind } from '#integrations/integration-kinds';
import { insurerMessage } from '#integrations/insurer-refusal';
import { refuse } from '#local/refusal';

/** What a simulated partner adds to an entry. */
export interface Simulated {
  /** No partner was contacted: the local services answer for it. */
  simulated: true;
  /** When the agency requested the approval. */
  asked_at?: string;
}

type Entry<K extends IntegrationKind> = NonNullable<Integrations[K]> & Partial<Simulated>;
type Answers = {
  [K in IntegrationKind]?: (entry: Entry<K>, before: Entry<K>) => Partial<Entry<K>> & { message?: string };
};

/** What partners provide before an agency has set them up. */
export const partnerOffers: { [K in IntegrationKind]?: Partial<Entry<K>> } = {
  googleAnalytics: { service_account_email: 'estatisticas@kavori.exemplo' },
  kavoriBankSlip: { bank_slip_fee: 2.49, bank_slip_split: 1.2 },
};

const needsKey = ({ active, api_key }: Integration): object =>
  active && api_key.length < 8 ? refuse(400, 'apiKeyInvalid') : {};

/**
 * Simulates the partners' answers to a saved entry: changed fields, a message or a refusal. Partners without an answer
 * accept everything.
 */
export const partnerAnswers: Answers = {
  googleMaps: needsKey,
  mailChimp: needsKey,
  d4sign: needsKey,
  dwv: needsKey,
  credPago: needsKey,
  PJBank: needsKey,
  // The real chat would return the agency's account after Kavori was added there.
  crisp: ({ active }, { website_id }) => ({
    website_id: website_id || (active ? `simulado-${crypto.randomUUID()}` : ''),
  }),
  devolusVistoria: (entry) => ({
    ...needsKey(entry),
    ...(entry.sync_devolus && { sync_devolus: false, message: 'sync_properties_devolus_started' }),
  }),
  profile_picture: ({ active, sync_all }) => ({
    sync_all: false,
    ...(active && sync_all && { message: 'sync_all_existing_contacts_started' }),
  }),
  kavoriBankSlip(entry, { status, bank_slip_fee, bank_slip_split }) {
    // The bank sets the state and the prices.
    const own = {
      status,
      bank_slip_fee,
      bank_slip_split,
      request_authorization: false,
      active: status === 'active' && entry.active,
    };
    if (!entry.request_authorization || status !== 'inactive') return own;
    if (!entry.name_or_company_name || !entry.account || !(isCpf(entry.cpf_cnpj) || isCnpj(entry.cpf_cnpj)))
      refuse(400, 'Invalid bank slip data');
    return { ...own, status: 'in_approval', asked_at: new Date().toISOString(), message: 'kavori_bank_slip_requested' };
  },
  migraSeguros(entry) {
    if (!entry.active) return {};
    const wrong = (field: string, user: string): never => refuse(400, insurerMessage({ field, user }));
    if (!isCnpj(entry.company_register_number)) wrong('CNPJ', 'O número não foi encontrado na Receita Federal');
    if (!isCpf(entry.owner_cpf)) wrong('CPF do responsável', 'O número não é válido');
    if (!entry.bank_code || !entry.bank_account)
      wrong('Conta bancária', 'Informe o banco e a conta que recebe as comissões');
    return {};
  },
  // The certificate can only be changed by an upload.
  eNotas: (_, { certificadoDigital }) => ({ certificadoDigital }),
};

const APPROVAL = 60_000;

/** The simulated bank approves an agency one minute after the request. */
export function approved<T extends Integration & Partial<Simulated> & { status?: string }>(entry: T): T {
  const due = entry.status === 'in_approval' && entry.asked_at && Date.parse(entry.asked_at) + APPROVAL < Date.now();
  return due ? { ...entry, status: 'active', active: true } : entry;
}
