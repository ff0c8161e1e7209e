import { computed, inject, Injectable } from '@angular/core';
import { Navigation } from '#core/navigation/navigation.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { mayAdd } from '#core/user/own-rights';
import type { FoundContact } from './found-contact.component';

/** Creates a contact that a picker hasn't found, in a popover above the current form. */
@Injectable({ providedIn: 'root' })
export class ContactCreation {
  readonly #navigation = inject(Navigation);
  readonly #permissions = inject(PermissionStoreService);
  readonly allowed = computed(() => mayAdd(this.#permissions.rules(), 'contact'));

  /** `inputText` is the search text. If `kind` is neither "person" nor "organization", the user chooses. */
  createContactLink(element: Element, inputText: string, kind = ''): Promise<FoundContact | undefined> {
    const contactType = kind === 'person' || kind === 'organization' ? kind : '';
    return this.#navigation.openPopover(
      'CreateContactPopoverComponent',
      { inputText, contactType },
      { element, style: 'popover-default popover-mobile create-contact-popover' },
    );
  }
}
