import { computed, inject, type Signal } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { mayAdd } from '#core/user/own-rights';

/** The actions that a list offers: those that the user may do on at least some properties. The server checks each one. */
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
