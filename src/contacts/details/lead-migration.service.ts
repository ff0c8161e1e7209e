import { inject, Injectable } from '@angular/core';
import { type Observable, switchMap } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { Contact } from '../contact';
import { ContactsDevice } from '../contacts-device.service';
import { ContactsService } from '../contacts.service';

/** A lead whom the agency has won goes on as a person, with everything that is known of them. */
@Injectable({ providedIn: 'root' })
export class LeadMigration {
  readonly #contacts = inject(ContactsService);
  readonly #device = inject(ContactsDevice);
  readonly #platform = inject(PlatformService);

  /** Only the server can do it: a device keeps leads and persons apart. */
  migrate(lead: Contact): Observable<unknown> {
    const { db_id, code, tags } = lead;
    const person: Partial<Contact> = {
      db_id,
      code,
      type: 'person',
      tags: tags.map((tag) => (tag === 'lead' ? 'contact' : tag)),
    };
    const migrated = this.#contacts.updateContactWS(person, 'lead');
    return this.#platform.isInstalledApp ? migrated.pipe(switchMap(() => this.#device.forget(lead, 'lead'))) : migrated;
  }
}
