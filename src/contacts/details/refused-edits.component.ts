/*
 * Turns the refused part of a contact into one translated sentence and offers the next steps. The
 * contact input drives two computed values: the readable field names, and the message that takes
 * them as a parameter. The buttons only emit; editing and discarding are left to the parent, and
 * discarding is offered only when the contact carries a `refused` part.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { findField } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import type { Contact } from '../contact';

/** Says which edits of a contact the server has refused. The form has them, so that the user can correct them. */
@Component({
  selector: 'refused-edits',
  imports: [TranslatePipe],
  template: `
    <p>{{ text() | translate: { names: names() } }}</p>
    <button type="button" class="button" (click)="edited.emit()">{{ 'edit' | translate }}</button>
    @if (contact().refused) {
      <button type="button" class="button" (click)="discarded.emit()">{{ 'discard' | translate }}</button>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 8px 12px;
      padding: 12px 16px;
      border-radius: 10px;
      background: var(--danger-ground);
      color: var(--danger);
    }
    p {
      flex: 1 1 240px;
      margin: 0;
      overflow-wrap: anywhere;
    }
  `,
  host: { role: 'status' },
})
export class RefusedEditsComponent {
  readonly contact = input.required<Contact>();
  readonly edited = output();
  readonly discarded = output();

  readonly #texts = inject(TranslateUtils);
  protected readonly names = computed(() => {
    // Without a `refused` part, the contact's own `changed` and `field_values` are read instead;
    // the defaults turn missing lists into empty ones.
    const { changed = [], field_values = [] } = this.contact().refused ?? (this.contact() as RefusedContact);
    const fields = field_values.map(({ field_id }) => findField(this.contact().fields, field_id)?.name ?? '');
    // Keeps each raw name beside its label, because the filter below recognises a name without a
    // text by the two being equal. Configurable fields are kept even then, as their name is all
    // there is to show.
    const labels = [...changed, ...fields].map((name) => [name, this.#texts.translateKnown(name)] as const);
    // Names without a text, such as "fullname", follow from the others.
    return [...new Set(labels.filter(([name, label]) => fields.includes(name) || label !== name))]
      .map(([, label]) => label)
      .filter(Boolean)
      .join(', ');
  });
  protected readonly text = computed(() => {
    // Checked first: with "0" as its key, the message is about the contact as a whole, whatever
    // names were found.
    if (this.contact().db_id === '0') return 'contact_refused';
    return this.names() ? 'contact_edits_refused_named' : 'contact_edits_refused';
  });
}

type RefusedContact = NonNullable<Contact['refused']>;
