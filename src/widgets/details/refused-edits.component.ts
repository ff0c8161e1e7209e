import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type CustomFieldValue, type FieldGroups, findField } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import type { OfflineDocument } from '#core/offline/offline-document';

/** A record of the installed app. `refused` has the edits that the server has refused. */
interface StoredRecord extends Partial<OfflineDocument> {
  fields?: FieldGroups | null;
  field_values?: CustomFieldValue[];
  refused?: (OfflineDocument & Pick<StoredRecord, 'field_values'>) | null;
}

/** Says which edits of a record the server has refused. The form has them, so that the user can correct them. */
@Component({
  selector: 'refused-edits',
  imports: [TranslatePipe],
  template: `
    <p>{{ text() | translate: { names: names() } }}</p>
    @if (editable()) {
      <button type="button" class="button" (click)="edited.emit()">{{ 'edit' | translate }}</button>
    }
    @if (record().refused) {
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
  readonly record = input.required<StoredRecord>();
  /** Whether the properties of the record have texts of the same name, so that the changed ones can be named. */
  readonly named = input(true);
  /** False if the user may only read the record, which is often why the edits were refused. */
  readonly editable = input(true);
  readonly edited = output();
  readonly discarded = output();

  readonly #texts = inject(TranslateUtils);
  protected readonly names = computed(() => {
    const { changed = [], field_values = [] } = this.record().refused ?? this.record();
    const fields = field_values.map(({ field_id }) => findField(this.record().fields, field_id)?.name ?? '');
    // Names without a text, such as "fullname", follow from the others.
    const members = changed.filter((name) => this.#texts.translateKnown(name) !== name);
    const labels = [...members, ...fields].filter(Boolean).map((name) => this.#texts.translateKnown(name));
    return [...new Set(labels)].join(', ');
  });
  protected readonly text = computed(() => {
    if (!this.editable()) return 'record_edits_refused_read_only';
    if (this.record().db_id === '0') return 'record_refused';
    return this.named() && this.names() ? 'record_edits_refused_named' : 'record_edits_refused';
  });
}
