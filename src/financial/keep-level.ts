import type { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { ApiResponse } from '#core/requests/api-response';

/** Stores the access level that the reply contains, if any, and returns its body. */
export function keepLevel<T>(
  permissions: PermissionStoreService,
  at: 'finances' | 'lease_management',
): (reply: ApiResponse<T>) => T {
  return ({ body, accessLevel }) => {
    if (accessLevel) permissions.define({ at, access_level: accessLevel });
    return body;
  };
}
