/*
 * Draws one card with a labelled row for each custom field it is given, in the order of the input.
 * The label is the field's name after the translateKnown pipe, and the value is left to
 * field-value, which gets the field together with the currency code.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ParametersService } from '#core/agency/parameters.service';
import type { CustomField } from '#core/fields/custom-field';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { FieldValueComponent } from '#widgets/details/field-value.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';

/** The values of the agency's own fields. */
@Component({
  selector: 'deal-other-information',
  imports: [
    DetailsCardComponent,
    FieldValueComponent,
    LabelledValueComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueListComponent,
  ],
  template: `
    <details-card [heading]="'other_information' | translate">
      <dl valueList>
        @for (field of fields(); track field.field_id) {
          <div [label]="field.name | translateKnown"><field-value [field]="field" [currencyCode]="currencyCode" /></div>
        }
      </dl>
    </details-card>
  `,
})
export class DealOtherInformationComponent {
  /**
   * Rows are tracked by field_id, so it has to be unique in the list. An empty list still draws
   * the card and its heading.
   */
  readonly fields = input.required<readonly CustomField[]>();

  /**
   * Read once, when the card is created.
   */
  protected readonly currencyCode = inject(ParametersService).getCurrencyCode();
}
