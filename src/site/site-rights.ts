import { computed, inject, type Signal } from '@angular/core';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import type { UserRules } from '#core/user/user-rules';

type Part = keyof NonNullable<UserRules['site']>;

/**
 * Whether the user may edit all of these parts of the site. True while the rules are unknown: then the server decides.
 */
export function mayBuild(...parts: Part[]): Signal<boolean> {
  const { rules, rulesKnown } = inject(PermissionStoreService);
  return computed(() => {
    const { admin, site } = rules();
    return !rulesKnown() || !!admin || parts.every((part) => site?.[part] === 'read_write_delete');
  });
}

/** The layout is chosen on the home page but stored with the settings, so it needs both rights. */
export const mayChooseLayout = (): Signal<boolean> => mayBuild('pages', 'settings');
