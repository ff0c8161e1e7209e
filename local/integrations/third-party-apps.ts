/*
 * Manages the keys that an agency's administrators create for other applications. Creating one
 * returns the key a single time and stores its hash and last four characters; later calls can
 * list, rename, switch or delete the application, but not show the key again.
 */
import { createHash, randomBytes } from 'node:crypto';
import type { ThirdPartyApp } from '#integrations/third-party-app';
import { namedOr400 } from '#local/settings/kept-list';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

interface StoredApp extends Stored, Omit<ThirdPartyApp, 'db_id'> {
  /** The key itself isn't stored, only its hash. */
  key_hash: string;
}

export const thirdPartyApps = openOnce<StoredApp>({
  name: 'third_party_app',
  columns: { name: (app) => app.name.toLowerCase() },
  orders: [['name']],
});

export function registerThirdPartyApps(services: Services): void {
  const { api } = services;
  const records = thirdPartyApps(services);

  // The hash is taken out here, because the stored records would otherwise reach the client whole.
  api.get('/third-party-apps', { admin: true }, ({ database }) =>
    records.all(database, {}, ['name']).map(({ key_hash: _hash, code: _code, ...app }) => app),
  );
  api.post<{ third_party_app?: Partial<ThirdPartyApp> }>('/third-party-apps', { admin: true }, ({ database, body }) => {
    const name = namedOr400(body.third_party_app?.name);
    // 24 random bytes become 32 characters after the prefix. The hint is cut from the end, as all
    // keys start alike.
    const api_key = `kv_${randomBytes(24).toString('base64url')}`;
    const key_hash = createHash('sha256').update(api_key).digest('hex');
    const app = { name, active: true, key_hint: api_key.slice(-4), key_hash, created_at: new Date().toISOString() };
    return { db_id: records.insert(database, app).db_id, api_key };
  });
  api.post<{ third_party_app?: Partial<ThirdPartyApp> }>(
    '/third-party-app/:id',
    { admin: true },
    ({ database, params, body }) => {
      // An update without a state counts as active, so clients must send false again to keep an
      // application switched off.
      const { name, active = true } = body.third_party_app ?? {};
      const { db_id } =
        records.update(database, params['id']!, { name: namedOr400(name), active }) ?? refuse(404, 'Not found');
      return { db_id };
    },
  );
  api.delete('/third-party-app/:id', { admin: true }, ({ database, params }) => {
    if (!records.remove(database, params['id']!)) refuse(404, 'Not found');
    return {};
  });
}
