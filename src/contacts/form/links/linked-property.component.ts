/*
 * Shows the property linked to a contact, or a button to pick one. The code is read from and
 * written to the form's groups of configurable fields, which are the source of truth. The address
 * of a property picked here is kept beside it for display only, so a code that was already in the
 * record appears without an address.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type CustomField, type FieldGroups, findField, withFieldValue } from '#core/fields/custom-field';
import { TranslateUtils } from '#core/language/translate-utils';
import { PropertyPicker } from '#properties/inputs/property-picker.service';

const FIELD = 'property_code';

/** The property about which the contact first asked. Its code is stored in a configurable field. */
@Component({
  selector: 'linked-property',
  imports: [TranslatePipe],
  template: `
    @if (propertyName(); as name) {
      <p>
        <span>{{ name }}</span>
        <button
          type="button"
          class="icon-button remove-button"
          [attr.aria-label]="('remove' | translate) + ' ' + name"
          (click)="removeProperty()"
        >
          <i class="icon" aria-hidden="true">remove_circle_outline</i>
        </button>
      </p>
    } @else {
      <button type="button" class="text-link" (click)="addProperty()">{{ 'link_property' | translate }}</button>
    }
  `,
  styles: `
    p {
      display: flex;
      align-items: center;
      justify-content: space-between;
      margin: 0;
    }
  `,
})
export class LinkedPropertyComponent {
  readonly fields = input.required<FieldTree<FieldGroups>>();
  readonly #picker = inject(PropertyPicker);
  readonly #texts = inject(TranslateUtils);
  /** Name of the property that was just chosen, to show it without another request. */
  readonly #found = signal<{ code: string; label: string } | undefined>(undefined);

  protected readonly propertyName = computed(() => {
    // A missing field and a null value both become an empty string, which makes the whole name
    // empty and brings back the button.
    const code = String(findField(this.fields()().value(), FIELD, 'group_contact')?.value ?? '');
    const found = this.#found();
    // The address is added only if it belongs to the code now in the form. If "code" translates to
    // "Code", picking A12 shows "Code A12 - Main Street 5", while a stored A12 shows "Code A12".
    return code && `${this.#texts.getTranslation('code')} ${code}${found?.code === code ? found.label : ''}`;
  });

  protected async addProperty(): Promise<void> {
    const property = await this.#picker.pickOne({ showFilter: true, propertySearchType: 'properties' });
    if (!property) return;
    // The label carries its own separator because it is appended directly to the code. Filtering
    // drops a missing address part, so no stray space remains.
    this.#found.set({
      code: property.code,
      label: ` - ${[property.address, property.address_complement].filter(Boolean).join(' ')}`,
    });
    this.fields()().value.update((groups) => withPropertyCode(groups, property.code));
  }

  protected removeProperty(): void {
    // `#found` needs no reset, since an empty code already hides its label.
    this.fields()().value.update((groups) => withFieldValue(groups, FIELD, null));
  }
}

/** Adds the field if the agency has none; forms don't show it. */
function withPropertyCode(groups: FieldGroups, code: string): FieldGroups {
  if (findField(groups, FIELD, 'group_contact')) return withFieldValue(groups, FIELD, code);
  const field: CustomField = {
    field_id: FIELD,
    name: FIELD,
    value: code,
    configuration: { type: 'Input', typevalue: 'string', showingroup: false },
  };
  // A group is a list of lists of fields, so the new field is wrapped in a list of its own. The
  // group is created if it is missing, and the other groups are kept.
  return { ...groups, group_contact: [...(groups['group_contact'] ?? []), [field]] };
}
