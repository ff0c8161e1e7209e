import { inject, Injectable } from '@angular/core';
import { from, type Observable, switchMap, throwError } from 'rxjs';
import { PlatformService } from '#core/environment/platform.service';
import type { Contact } from '../contact';
import { ContactsDevice } from '../contacts-device.service';
import { ContactsService } from '../contacts.service';

/** Turns a lead into a person. */
@Injectable({ providedIn: 'root' })
export class LeadMigration {
  readonly #contacts = inject(ContactsService);
  readonly #device = inject(ContactsDevice);
  readonly #platform = inject(PlatformService);

  /**
   * Always asks the server, because the device keeps leads and persons in separate stores. Changes that wait on the
   * device, or were refused before, are sent along; the device's copy of the lead is removed only after the server has
   * saved them.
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
