/*
 * Reads the contact's record and shows one line for each chosen channel that has no address or
 * number there. The contact becomes a text key, the key starts the read, and the result filters
 * the channels.
 */
import { Component, computed, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { ContactKind } from '#contacts/contact-enums';
import { ContactsService } from '#contacts/contacts.service';
import type { CalendarParent } from '../calendar-item';
import { UNSENT } from './item-requests.service';

/** Names the chosen channels by which the contact can't be reached. */
@Component({
  selector: 'unreached-notice',
  imports: [TranslatePipe],
  template: `
    @for (channel of unreached(); track channel) {
      <small>{{ 'calendar_unreached_' + channel | translate }}</small>
    }
  `,
  styles: `
    :host {
      display: contents;
    }
    small {
      flex-basis: 100%;
      color: var(--waiting);
    }
  `,
})
export class UnreachedNoticeComponent {
  readonly contact = input.required<CalendarParent | null>();
  readonly channels = input.required<readonly ('email' | 'whatsapp' | (string & {}))[]>();

  readonly #contacts = inject(ContactsService);
  /**
   * A text key compares by value, so another object for the same contact starts no new read.
   * Without a contact, or with one not yet uploaded, it is `undefined`, which keeps the resource
   * idle.
   */
  readonly #key = computed(() => {
    const { db_id = UNSENT, type = '' } = this.contact() ?? {};
    return db_id === UNSENT ? undefined : `${type} ${db_id}`;
  });
  readonly #read = rxResource({
    params: () => this.#key(),
    stream: ({ params }) => {
      const [type, db_id] = params.split(' ') as [ContactKind, string];
      return this.#contacts.getContact('', '', db_id, type);
    },
  });
  protected readonly unreached = computed(() => {
    // Nothing is reported while the read is idle, running or failed.
    if (!this.#read.hasValue()) return [];
    const { email, phone, cellphone } = this.#read.value().contact;
    return this.channels().filter((channel) => !(channel === 'email' ? email : (phone ?? cellphone)?.number));
  });
}
