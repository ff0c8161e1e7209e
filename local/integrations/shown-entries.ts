import type { IntegrationEntries } from '#integrations/integration';
import { newIntegrations } from '#integrations/integration-defaults';
import type { IntegrationKind } from '#integrations/integration-kinds';
import { withHiddenKeys } from './hidden-keys.ts';

/**
 * The fields of an entry that all users need, besides its name and state. Registrations, documents and bank accounts
 * are only for administrators.
 */
const FOR_ALL: { [K in IntegrationKind]?: readonly (keyof IntegrationEntries[K])[] } = {
  PJBank: ['credential', 'account', 'account_type'],
  credPago: ['organization_default'],
  d4sign: ['docauth', 'docauthandselfie', 'embed_methodauth'],
  eNotas: [
    'permiteCancelamento',
    'descricaoServico',
    'codigoServicoMunicipal',
    'itemListaServicoLC116',
    'aliquotaIss',
    'valorIr',
    'valorCofins',
    'valorPis',
    'valorCsll',
    'valorInss',
  ],
  whatsapp: Object.keys(newIntegrations.whatsapp) as (keyof IntegrationEntries['whatsapp'])[],
  openai: Object.keys(newIntegrations.openai) as (keyof IntegrationEntries['openai'])[],
  crisp: ['website_id'],
};

/** The whole entry for administrators. For others all fields that they don't need are empty. */
export function entryShownTo<K extends IntegrationKind>(
  { admin }: { admin: boolean },
  kind: K,
  entry: IntegrationEntries[K],
): IntegrationEntries[K] {
  const known = withHiddenKeys({ ...entry, admin }, admin);
  if (admin) return known;
  const shown: readonly (keyof IntegrationEntries[K])[] = ['name', 'active', 'admin', ...(FOR_ALL[kind] ?? [])];
  return { ...newIntegrations[kind], ...Object.fromEntries(shown.map((field) => [field, known[field]])) };
}
