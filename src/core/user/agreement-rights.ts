import { computed, inject, type Signal } from '@angular/core';
import { AGREEMENTS, PermissionStoreService } from '#core/permissions/permission-store.service';
import type { RuleLevel, UserRules } from './user-rules';

/** One rule covers leases, service contracts and their invoices. */
const levelIn = ({ admin, lease }: UserRules): RuleLevel =>
  admin ? 'read_write_delete' : (lease?.lease_management ?? 'without_permission');

export const mayWriteAgreements = (rules: UserRules): boolean => levelIn(rules).startsWith('read_write');

export type AgreementRights = Record<'read' | 'write' | 'delete', Signal<boolean>>;

/** The user's rights on leases, service contracts and invoices. Other areas use them to hide links. */
export function agreementRights(): AgreementRights {
  const permissions = inject(PermissionStoreService);
  const may = (...levels: RuleLevel[]): Signal<boolean> =>
    computed(() => {
      const told = permissions.hasOneDefined({ permission_at: AGREEMENTS, permissions_needed: levels });
      return told ?? levels.includes(levelIn(permissions.rules()));
    });
  return {
    read: may('read', 'read_write', 'read_write_delete'),
    write: may('read_write', 'read_write_delete'),
    delete: may('read_write_delete'),
  };
}
