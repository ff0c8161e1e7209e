/*
 * Shows one status line for each match it is given and handles the click on the line's button. The
 * parent supplies the matches and the field in which they were found, and this component keeps no
 * state of its own. A click takes one of two paths, depending on `usable`: the match goes back to
 * the parent through `use`, or its record is read and opened in the editor.
 */
import { Component, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ContactEditor } from '../inputs/contact-editor.service';
import type { KnownContact, ReachField } from './known-contacts.service';

/** Lists other contacts with the same phone or e-mail address, and opens them. */
@Component({
  selector: 'known-contacts',
  imports: [TranslatePipe],
  template: `
    @for (contact of contacts(); track contact.db_id) {
      <p role="status">
        <i class="icon" aria-hidden="true">person_search</i>
        <span>{{
          (contact.name ? 'contact_has_' : 'somebody_has_') + field() | translate: { name: contact.name }
        }}</span>
        @if (contact.name) {
          <button type="button" class="text-link" (click)="open(contact)">
            {{ (usable() ? 'use_contact' : 'open_contact') | translate }}
          </button>
        }
      </p>
    }
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 0;
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    p + p {
      margin-block-start: 8px;
    }
    span {
      flex: 1;
    }
  `,
})
export class KnownContactsComponent {
  readonly field = input.required<ReachField>();
  readonly contacts = input.required<readonly KnownContact[]>();
  /** Whether the user can take the existing contact instead of creating another. */
  readonly usable = input(false);
  readonly use = output<KnownContact>();
  readonly #editor = inject(ContactEditor);

  protected async open(known: KnownContact): Promise<void> {
    // The parent decides what happens with the match, so nothing is read or edited on this path.
    if (this.usable()) return this.use.emit(known);
    const { code = '', db_id, type } = known;
    const contact = await this.#editor.read(code, db_id, type);
    // If the read yields no contact, the click ends here without opening an editor.
    if (contact) await this.#editor.edit(contact);
  }
}
