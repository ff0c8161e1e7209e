import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { urlToDataUrl } from '#core/files/image-file-utils';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Contact, ContactManager } from '../contact';
import { cloneOf, type KnownOfContact, newContact } from './new-contact';

/** Initial records for the forms of new contacts. The user who creates a contact becomes its manager. */
@Injectable({ providedIn: 'root' })
export class NewContacts {
  readonly #users = inject(CurrentUserService);

  begin(type: 'person' | 'organization', known: KnownOfContact = {}): Contact {
    return { ...newContact(type, known), manager: this.manager(), ...(type === 'organization' && { action: 'POST' }) };
  }

  /** Copies the picture too, because the original's is deleted with it. */
  async clone(contact: Contact): Promise<Contact> {
    const copy = { ...cloneOf(contact), manager: this.manager() };
    if (!copy.profile_image_url) return copy;
    const picture = await firstValueFrom(urlToDataUrl(copy.profile_image_url), {
      defaultValue: copy.profile_image_url,
    });
    return { ...copy, profile_image: picture, profile_image_url: picture };
  }

  /** Without a manager, a broker may not be allowed to edit the contact that they have just created. */
  manager(): ContactManager | null {
    const user = this.#users.user();
    return user ? { user: user.profile, id: user.uid, action: 'POST' } : null;
  }
}
