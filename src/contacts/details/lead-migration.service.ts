import { inject, Injectable } from '@angular/core';
import { from, type Observable, switchMap, throwError } from 'rxjs';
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

  /**
   * Only the server can do it: a device keeps leads and persons apart. What was written here and hasn't been taken
   * goes along, also what was refused: the lead's copy, which holds it, goes only once the server has it.
   */
  migrate(lead: Contact): Observable<unknown> {
    const { db_id, code, tags } = lead;
    if (db_id === '0') return throwError(() => 'contact_not_sync');
    const person: Partial<Contact> = {
      db_id,
      code,
      type: 'person',
      tags: tags.map((tag) => (tag === 'lead' ? 'contact' : tag)),
    };
    if (!this.#platform.isInstalledApp) return this.#contacts.updateContactWS(person, 'lead');
    return from(this.#device.unsent(lead, 'lead')).pipe(
      switchMap((written) => this.#contacts.updateContactWS({ ...written, ...person }, 'lead')),
      switchMap(() => this.#device.forget(lead, 'lead')),
    );
  }
}
