import { computed, inject, type Signal } from '@angular/core';
import { readChoice } from '#core/choices/local-choices';
import { userRules } from '#core/choices/shared-choices';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { RuleLevel } from './user-rules';

/** One right covers leases, contracts and their invoices. Nothing while the user's rules aren't known. */
function level(): RuleLevel | undefined {
  const rules = readChoice(userRules);
  return rules?.admin ? 'read_write_delete' : rules && (rules.lease?.lease_management ?? 'without_permission');
}

/** Other areas lead there only who has the right. */
export const mayReadAgreements = (): boolean => !!level()?.startsWith('read');
export const mayWriteAgreements = (): boolean => !!level()?.startsWith('read_write');

export type AgreementRights = Record<'read' | 'write' | 'delete', Signal<boolean>>;

/** The same for the screens of leases, contracts, invoices and landlords, whose replies tell the level, too. */
export function agreementRights(): AgreementRights {
  const permissions = inject(PermissionStoreService);
  const may = (...levels: RuleLevel[]): Signal<boolean> =>
    computed(() => {
      // A reply may know of rights that were taken away or given since the rules were read.
      const told = permissions.hasOneDefined({ permission_at: 'lease_management', permissions_needed: levels });
      return told ?? levels.includes(level() ?? 'without_permission');
    });
  return {
    read: may('read', 'read_write', 'read_write_delete'),
    write: may('read_write', 'read_write_delete'),
    delete: may('read_write_delete'),
  };
}
