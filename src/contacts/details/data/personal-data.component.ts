/*
 * Lists the filled registration fields of a contact and adds a lookup link to tax numbers. The
 * rows are flattened into one list without empty values, and the template asks receitaFederal
 * about each remaining field. That method returns an empty string for other field types, which
 * keeps the link out of the row. It also searches the same list for the birthday that goes with a
 * CPF.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { CustomField } from '#core/fields/custom-field';
import { revenueAddress } from '../../form/fields/revenue-address';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { checkFieldValue, FieldValueComponent } from '#widgets/details/field-value.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { ValueListComponent } from '#widgets/details/value-list.component';

/** Documents and personal data. A CPF or CNPJ links to its page at the federal revenue service. */
@Component({
  selector: 'personal-data',
  imports: [DetailsCardComponent, FieldValueComponent, LabelledValueComponent, TranslatePipe, ValueListComponent],
  template: `
    <details-card [heading]="'registration_data' | translate">
      <dl valueList>
        @for (field of fields(); track field.field_id) {
          <div [label]="field.name | translate">
            <field-value [field]="field" [currencyCode]="currencyCode()" />
            @if (receitaFederal(field); as address) {
              <a
                end
                class="icon-button"
                target="_blank"
                rel="noopener"
                [href]="address"
                [title]="'contact_document_consult' | translate"
                [attr.aria-label]="'contact_document_consult' | translate"
              >
                <i class="icon" aria-hidden="true">search</i>
              </a>
            }
          </div>
        }
      </dl>
    </details-card>
  `,
})
export class PersonalDataComponent {
  readonly personalData = input.required<readonly (readonly CustomField[])[]>();
  readonly currencyCode = input.required<string>();

  /**
   * Keeps the order of the rows. Two rows with two fields and one field, of which one is empty,
   * give two entries. The template tracks them by field_id, so ids should be unique across all
   * rows.
   */
  protected readonly fields = computed(() =>
    this.personalData().flatMap((row) => row.filter(({ value }) => checkFieldValue(value))),
  );

  protected receitaFederal({ configuration, value }: CustomField): string {
    const { type } = configuration;
    // The two type names are compared exactly, including their different use of capitals.
    if (type === 'CNPJ') return revenueAddress('cnpj', String(value));
    if (type !== 'Cpf') return '';
    // If there are several birthdays, the last one is used. An empty birthday was already filtered
    // out of the list, so the address is then built with undefined.
    const birthday = this.fields().findLast(({ field_id }) => field_id === 'birthday')?.value;
    return revenueAddress('cpf', String(value), birthday as string | undefined);
  }
}
