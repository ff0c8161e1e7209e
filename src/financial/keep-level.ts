import type { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { ApiResponse } from '#core/requests/api-response';

/** Takes a reply's body and remembers the user's level on its area; a reply without one changes nothing. */
export function keepLevel<T>(
  permissions: PermissionStoreService,
  at: 'finances' | 'lease_management',
): (reply: ApiResponse<T>) => T {
  return ({ body, accessLevel }) => {
    if (accessLevel) permissions.define({ at, access_level: accessLevel });
    return body;
  };
}
