import { Directive, inject, input, output } from '@angular/core';
import type { PermissionQuery } from '#core/permissions/permission-store.service';
import { Dashboard } from '../../dashboard';

/** A card with a switch between own and all records. The choice is stored with the card. */
@Directive()
export abstract class ShowAllCard {
  readonly showAll = input(false);
  readonly setToggle = output();
  protected readonly rules = inject(Dashboard).rules;

  protected toggleShowAll(): void {
    this.setToggle.emit();
  }
}

export const readerOf = (permission_at: string): PermissionQuery => ({
  permission_at,
  permissions_needed: ['read', 'read_write', 'read_write_delete', 'admin'],
});
