/*
 * Keeps an agency's integrations, one record per kind, and serves the routes that show and change
 * them. What is stored lies over the defaults and the partner's offer, so a kind that was never
 * saved can still be shown. An update reads the earlier entry, merges what was sent, asks the
 * simulated partner, saves and then logs. Other areas read through `integrationOf` and write
 * through `saveIntegration`.
 */
import type { Integration, IntegrationEntries, Integrations, LinkedAccount } from '#integrations/integration';
import { newIntegrations } from '#integrations/integration-defaults';
import { type IntegrationKind, integrationKinds } from '#integrations/integration-kinds';
import { contactRecords } from '#local/contacts/contact-records';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';
import { logUser } from '#local/timeline/user-logs';
import { withKeptKeys } from './hidden-keys.ts';
import { approved, partnerAnswers, partnerOffers, type Simulated } from './partners.ts';
import { entryShownTo } from './shown-entries.ts';

/**
 * `kind` stands beside the entry because records are looked up by it.
 */
interface StoredEntry extends Stored {
  kind: IntegrationKind;
  entry: Integration & Simulated;
}

const entries = openOnce<StoredEntry>({ name: 'integration', columns: { kind: (stored) => stored.kind } });

/** The client fills new entries of these kinds with the agency's data. */
const BEGUN_BY_CLIENT: readonly IntegrationKind[] = ['migraSeguros', 'eNotas', 'PJBank'];

/** An entry that hasn't been set up, with what its partner offers. */
const offered = <K extends IntegrationKind>(kind: K): IntegrationEntries[K] => ({
  ...newIntegrations[kind],
  ...partnerOffers[kind],
});

/** Reads an agency's integration for other areas; undefined if it was never set up. */
export function integrationOf<K extends IntegrationKind>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: K,
): IntegrationEntries[K] | undefined {
  // One record at most is expected, as `saveIntegration` updates the one it finds.
  const stored = entries(services).all(database, { kind })[0];
  return stored && withPlainAccount(approved(stored.entry) as unknown as IntegrationEntries[K]);
}

/** Older entries hold the whole linked account with its numbers. Only keep what clients need. */
function withPlainAccount<T extends object>(entry: T): T {
  // Entries without an account pass through unchanged. The stored record isn't rewritten here,
  // only the copy that is returned.
  const { account } = entry as { account?: LinkedAccount | null };
  return account ? { ...entry, account: { db_id: account.db_id, name: account.name } } : entry;
}

/**
 * Merges `entry` into what is stored, so callers can send a few fields. If `active: true` and a
 * key are stored, saving `active: false` keeps the key.
 */
export function saveIntegration<K extends IntegrationKind>(
  services: Pick<Services, 'db'>,
  database: string,
  kind: K,
  entry: Partial<IntegrationEntries[K]>,
): void {
  const records = entries(services);
  const stored = records.all(database, { kind })[0];
  // Later parts win: defaults and offer, stored entry, new fields. `admin` and `simulated` come
  // last, so no caller can change them.
  const whole = { ...offered(kind), ...stored?.entry, ...entry, admin: false, simulated: true as const };
  if (stored) records.update(database, stored.db_id, { entry: whole });
  else records.insert(database, { kind, entry: whole });
}

export function registerIntegrations(services: Services): void {
  const { api } = services;

  api.get('/integrations', {}, ({ database, agency, query, level }) => {
    const asked = query['kind'];
    // Gives a list with one pair, or an empty one, so that `flatMap` can leave a kind out.
    const shown = (kind: IntegrationKind): [IntegrationKind, object][] => {
      const stored = integrationOf(services, database, kind);
      if (!stored && BEGUN_BY_CLIENT.includes(kind)) return [];
      const entry = entryShownTo(agency, kind, stored ?? offered(kind));
      // Spreading `false` adds nothing, so each extra appears only when its condition holds.
      const more = {
        // Links to split bank slips contain the credential, so only users with access to invoices get it.
        ...(kind === 'PJBank' && level('invoices') === 'without_permission' && { credential: '' }),
        ...(kind === 'profile_picture' &&
          agency.admin && { contacts_without_profile_image: facelessContacts(services, database) }),
      };
      // `more` must come second, so that the empty credential replaces the real one.
      return [[kind, { ...entry, ...more }]];
    };
    // Without `kind` in the query all kinds are shown. An unknown kind gives an empty object, not
    // an error.
    return Object.fromEntries(
      integrationKinds.filter((kind) => !asked || kind === asked).flatMap(shown),
    ) as Integrations;
  });

  api.post<{ integration?: Integration }>('/integrations', { admin: true }, (call) => {
    const sent = call.body.integration ?? refuse(400, 'Invalid request');
    // The client doesn't send the kind. It's found by the entry's `name`, which must equal that of
    // the kind's defaults.
    const kind =
      integrationKinds.find((one) => newIntegrations[one].name === sent.name) ?? refuse(400, 'Invalid request');
    return { message: update(services, call, kind, sent) };
  });
}

function update(
  services: Services,
  { database, user }: Pick<Call, 'database' | 'user'>,
  kind: IntegrationKind,
  sent: Integration,
): string {
  // Read before anything is saved, because both the kept keys and the partner's answer depend on
  // the earlier entry.
  const before = integrationOf(services, database, kind) ?? offered(kind);
  const entry = { ...before, ...withKeptKeys(sent, before) };
  // Kinds without a partner function are saved as they were sent.
  const answer = partnerAnswers[kind] as ((entry: object, before: object) => { message?: string }) | undefined;
  // `message` is split off so that it goes to the client and isn't stored. The other fields are
  // the partner's changes, which replace what the user sent.
  const { message = 'integration_updated', ...changes } = answer?.(entry, before) ?? {};
  saveIntegration(services, database, kind, { ...entry, ...changes });
  const details = { title: sent.name };
  logUser(services, database, user.uid, { log_type: 'integration', action: 'update', details });
  return message;
}

/**
 * Counts active contacts without a picture. It's only run when an admin is shown the
 * `profile_picture` entry.
 */
function facelessContacts(services: Services, database: string): number {
  return contactRecords(services).count(database, { active: true, pictured: false });
}
