import { Component, computed, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { inputOf } from '#core/fields/field-input';
import { CustomFieldComponent } from '#widgets/forms/custom-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { withinLimit } from './deal-draft';

/** The agency's own fields for deals of this group. */
@Component({
  selector: 'deal-fields-form',
  imports: [CustomFieldComponent, FormSectionComponent],
  template: `
    <form-section heading="other_information">
      <div class="fields">
        @for (field of otherInformationFields(); track field) {
          <custom-field [class.wide]="isWide(field)" [field]="field" (focusout)="setMaxInputValue(field)" />
        }
      </div>
    </form-section>
  `,
  styleUrl: '../inputs/field-rows.css',
  styles: `
    :host {
      --least-field: 260px;
    }
    .wide {
      grid-column: 1 / -1;
    }
  `,
})
export class DealFieldsFormComponent {
  readonly fields = input.required<FieldTree<FieldGroups>>();

  protected readonly otherInformationFields = computed(() =>
    [...(this.fields()['other_information'] ?? [])].flatMap((row) => [...row]),
  );

  protected isWide(field: FieldTree<CustomField>): boolean {
    return ['choices', 'long_text'].includes(inputOf(field().value()));
  }

  protected setMaxInputValue(field: FieldTree<CustomField>): void {
    field().value.update(withinLimit);
  }
}
