import { computed, inject, resource, type Signal } from '@angular/core';
import { Screen } from '#core/navigation/screen';
import type { Contact } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactEditor } from '../inputs/contact-editor.service';

/**
 * The contact that a form edits. Rows of lists lack most fields, and saving such a row would empty them, so the whole
 * contact is read first.
 */
export function wholeContact(given: () => Contact, kind: ContactKind): Signal<Contact | undefined> {
  const editor = inject(ContactEditor);
  const screen = inject(Screen);
  const read = resource({
    params: () => (given().fields ? undefined : given()),
    loader: async ({ params: { code, db_id, _id } }) => {
      const contact = await editor.read(code, db_id, kind);
      if (!contact) screen.close(null);
      return contact && { ...contact, ...(_id && { _id }) };
    },
  });
  return computed(() => (given().fields ? given() : read.value()));
}
