import { Component, computed, inject, input } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type Day, readDay } from '#core/dates/day';
import { Dialogs } from '#core/dialogs/dialogs.service';
import type { CustomField, FieldGroups } from '#core/fields/custom-field';
import { choicesOf, fitsInput, inputOf } from '#core/fields/field-input';
import { getCheckboxFieldText } from '#core/utils/contact-entries';
import { DayFieldComponent } from '#widgets/dates/day-field.component';
import { CustomFieldComponent } from '#widgets/forms/custom-field.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { PickerFieldComponent } from '#widgets/forms/picker-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { withinLimit } from './deal-draft';

/** The agency's own fields for deals of this group. */
@Component({
  selector: 'deal-fields-form',
  imports: [
    CustomFieldComponent,
    DayFieldComponent,
    FormSectionComponent,
    PickerFieldComponent,
    SelectFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-section heading="other_information">
      <div class="fields">
        @for (field of otherInformationFields(); track field) {
          @let entry = field().value();
          @let label = entry.name | translate;
          @switch (fitsInput(entry) ? inputOf(entry) : 'text') {
            @case ('choice') {
              <select-field
                [label]="label"
                [required]="!!entry.required"
                [items]="[...choicesOf(entry), 'none']"
                [value]="textOf(entry) || null"
                (chosen)="setValue(field, $event.name === 'none' ? '' : $event.name)"
              />
            }
            @case ('choices') {
              <picker-field
                class="wide"
                [label]="label"
                [required]="!!entry.required"
                [text]="textOf(entry)"
                (asked)="openFieldOptionsCheckBox(field)"
              />
            }
            @case ('date') {
              <day-field
                allowBlankField
                format="mediumDate"
                [label]="label"
                [required]="!!entry.required"
                [date]="dayOf(entry)"
                (picked)="setFieldDate(field, $event)"
              />
            }
            @default {
              <custom-field
                [class.wide]="inputOf(entry) === 'long_text'"
                [field]="field"
                (focusout)="setMaxInputValue(field)"
              />
            }
          }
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

  readonly #dialogs = inject(Dialogs);
  protected readonly choicesOf = choicesOf;
  protected readonly fitsInput = fitsInput;
  protected readonly inputOf = inputOf;
  protected readonly textOf = getCheckboxFieldText;
  protected readonly otherInformationFields = computed(() =>
    [...(this.fields()['other_information'] ?? [])].flatMap((row) => [...row]),
  );

  protected dayOf({ value }: CustomField): Day | null {
    return readDay(value as string | null);
  }

  protected setValue(field: FieldTree<CustomField>, value: unknown): void {
    field().value.update((entry) => ({ ...entry, value }));
  }

  /** Such fields are stored with a time, at which the day is the same in all time zones of the country. */
  protected setFieldDate(field: FieldTree<CustomField>, day: Day | null): void {
    this.setValue(field, day && `${day}T12:00:00.000Z`);
  }

  protected async openFieldOptionsCheckBox(field: FieldTree<CustomField>): Promise<void> {
    const entry = field().value();
    const choices = choicesOf(entry).map((name) => ({ name, value: name }));
    const chosen = await this.#dialogs.chooseSeveral(
      { title: entry.name },
      choices,
      [entry.value ?? []].flat() as string[],
    );
    if (chosen) this.setValue(field, chosen);
  }

  protected setMaxInputValue(field: FieldTree<CustomField>): void {
    field().value.update(withinLimit);
  }
}
