import type { UserProfile } from '#core/user/user-profile';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';

/** Lets an administrator end a guest's access to the agency, for example that of the support team. */
export function registerTemporaryAccess({ api, documents }: Services): void {
  api.post<{ temp_user_id?: string }>('/support-tools/revoke-temp-access', { admin: true }, ({ database, body }) => {
    const uid = String(body.temp_user_id ?? '') || refuse(400, 'Invalid user');
    const guest = documents.get<UserProfile>('usersProfile', uid);
    // The access has already ended.
    if (!guest?.databases_config.some((agency) => agency.database === database && agency.temp_access)) return {};
    documents.update('usersProfile', uid, {
      databases: guest.databases.filter((other) => other !== database),
      databases_config: guest.databases_config.filter((agency) => agency.database !== database),
    });
    return {};
  });
}
