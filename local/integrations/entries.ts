import type { Integration, IntegrationEntries, Integrations } from '#integrations/integration';
import { newIntegrations } from '#integrations/integration-defaults';
import type { IntegrationKind } from '#integrations/integration-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { approved, partnerAnswers, type Simulated } from './partners.ts';

interface StoredEntry extends Stored {
  kind: IntegrationKind;
  entry: Integration & Simulated;
}

const entries = openOnce<StoredEntry>({ name: 'integration', columns: { kind: (stored) => stored.kind } });

const KINDS = Object.keys(newIntegrations) as IntegrationKind[];
/** The fields that hold a partner's key. They never leave the server as they are. */
const SECRETS = ['api_key', 'webhook_key'] as const;
const HIDDEN = '••••••••';

/** What an area's resources may read of an agency's integration; nothing when it was never set up. */
export function integrationOf<K extends IntegrationKind>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: K,
): IntegrationEntries[K] | undefined {
  const stored = entries(services).all(database, { kind })[0];
  return stored && (approved(stored.entry) as unknown as IntegrationEntries[K]);
}

export function saveIntegration<K extends IntegrationKind>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: K,
  entry: Partial<IntegrationEntries[K]>,
): void {
  const records = entries(services);
  const stored = records.all(database, { kind })[0];
  const whole = { ...newIntegrations[kind], ...stored?.entry, ...entry, admin: false, simulated: true as const };
  if (stored) records.update(database, stored.db_id, { entry: whole });
  else records.insert(database, { kind, entry: whole });
}

export function registerIntegrations(services: Services): void {
  const { api } = services;

  api.get('/integrations', {}, ({ database, agency, query, level }) => {
    const asked = query['kind'];
    const shown = (kind: IntegrationKind): [IntegrationKind, object][] => {
      const entry = integrationOf(services, database, kind);
      if (!entry) return [];
      const secrets = Object.fromEntries(
        SECRETS.filter((field) => field in entry).map((field) => [field, agency.admin ? hidden(entry, field) : '']),
      );
      const more = {
        // Links to split bank slips carry it.
        ...(kind === 'PJBank' && level('invoices') === 'without_permission' && { credential: '' }),
        ...(kind === 'profile_picture' &&
          agency.admin && { contacts_without_profile_image: facelessContacts(services, database) }),
      };
      return [[kind, { ...entry, ...secrets, ...more, admin: agency.admin }]];
    };
    return Object.fromEntries(KINDS.filter((kind) => !asked || kind === asked).flatMap(shown)) as Integrations;
  });

  api.post<{ integration?: Integration }>('/integrations', { admin: true }, (call) => {
    const sent = call.body.integration ?? refuse(400, 'Invalid request');
    const kind = KINDS.find((one) => newIntegrations[one].name === sent.name) ?? refuse(400, 'Invalid request');
    return { message: update(services, call, kind, sent) };
  });
}

function update(
  services: Services,
  { database }: Pick<Call, 'database'>,
  kind: IntegrationKind,
  sent: Integration,
): string {
  const before = integrationOf(services, database, kind) ?? newIntegrations[kind];
  const kept = Object.fromEntries(
    SECRETS.filter((field) => field in sent && sent[field as 'api_key'].startsWith(HIDDEN)).map((field) => [
      field,
      before[field as 'api_key'],
    ]),
  );
  const entry = { ...before, ...sent, ...kept };
  const answer = partnerAnswers[kind] as ((entry: object, before: object) => { message?: string }) | undefined;
  const { message = 'integration_updated', ...changes } = answer?.(entry, before) ?? {};
  saveIntegration(services, database, kind, { ...entry, ...changes });
  return message;
}

/** The last signs of a key, which tell keys apart. */
function hidden(entry: object, field: string): string {
  const key = String((entry as Record<string, unknown>)[field] ?? '');
  return key && `${HIDDEN}${key.slice(-4)}`;
}

function facelessContacts(services: Services, database: string): number {
  return contactRecords(services).count(database, { active: true, pictured: false });
}
