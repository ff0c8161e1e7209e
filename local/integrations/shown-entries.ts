import type { IntegrationEntries } from '#integrations/integration';
import { newIntegrations } from '#integrations/integration-defaults';
import type { IntegrationKind } from '#integrations/integration-kinds';
import { withHiddenKeys } from './hidden-keys.ts';

/**
 * What the screens of all users need of an entry, besides its name and whether it is on. The rest
 * is between the agency and its partner: registrations, documents, bank accounts.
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

/** The entry for administrators, who set it up; for others with blanks where it doesn't concern them. */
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
