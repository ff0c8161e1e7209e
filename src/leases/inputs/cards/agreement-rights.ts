import { computed, inject, type Signal } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';

export interface AgreementRights {
  write: Signal<boolean>;
  delete: Signal<boolean>;
}

/** What the user may do to leases and contracts, as the last reply about them has told. */
export function agreementRights(): AgreementRights {
  const permissions = inject(PermissionStoreService);
  const may = (...permissions_needed: string[]): Signal<boolean> =>
    computed(() => permissions.hasOneDefined({ permission_at: 'lease_management', permissions_needed }) === true);
  return { write: may('read_write', 'read_write_delete'), delete: may('read_write_delete') };
}
