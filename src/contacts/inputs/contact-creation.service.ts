import { computed, inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { mayAdd } from '#core/user/own-rights';
import type { FoundContact } from './found-contact.component';

/** Makes the contact that a picker hasn't found, without leaving the form around it. */
@Injectable({ providedIn: 'root' })
export class ContactCreation {
  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  readonly allowed = computed(() => mayAdd(this.#permissions.rules(), 'contact'));

  /** Begins with what was searched for. Any kind but "person" and "organization" leaves the choice open. */
  create(element: Element, inputText: string, kind = ''): Promise<FoundContact | undefined> {
    const contactType = kind === 'person' || kind === 'organization' ? kind : '';
    return this.#navigation.openPopover(
      'CreateContactPopoverComponent',
      { inputText, contactType },
      { element, style: 'popover-default popover-mobile create-contact-popover' },
    );
  }
}
