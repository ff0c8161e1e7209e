import { computed, inject, type Signal } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { mayAdd } from '#core/user/own-rights';

/** What a list offers: whatever the user may do with at least some properties. The server judges each one. */
export function listRights(): Signal<{ add: boolean; write: boolean; delete: boolean }> {
  const { rules } = inject(PermissionStoreService);
  const writes = (level: string | undefined): boolean => !!level?.startsWith('read_write');
  return computed(() => {
    const { admin, property: { own, other, without_link } = {} } = rules();
    const levels = [own, other, without_link];
    return {
      add: mayAdd(rules(), 'property'),
      write: !!admin || levels.some(writes),
      delete: !!admin || levels.includes('read_write_delete'),
    };
  });
}
