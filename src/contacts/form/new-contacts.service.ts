import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { urlToDataUrl } from '#core/files/image-file-utils';
import { CurrentUserService } from '#core/user/current-user.service';
import type { Contact, ContactManager } from '../contact';
import { cloneOf, type KnownOfContact, newContact } from './new-contact';

/** The records that forms of new contacts begin with. Whoever makes a contact looks after them. */
@Injectable({ providedIn: 'root' })
export class NewContacts {
  readonly #users = inject(CurrentUserService);

  begin(type: 'person' | 'organization', known: KnownOfContact = {}): Contact {
    return { ...newContact(type, known), manager: this.manager() };
  }

  /** The copy has a picture of its own, so that it keeps it when the other contact goes. */
  async clone(contact: Contact): Promise<Contact> {
    const copy = { ...cloneOf(contact), manager: this.manager() };
    if (!copy.profile_image_url) return copy;
    const picture = await firstValueFrom(urlToDataUrl(copy.profile_image_url), {
      defaultValue: copy.profile_image_url,
    });
    return { ...copy, profile_image: picture, profile_image_url: picture };
  }

  /** Without one, a broker could only read what they have just written. */
  manager(): ContactManager | null {
    const user = this.#users.user();
    return user ? { user: user.profile, id: user.uid, action: 'POST' } : null;
  }
}
