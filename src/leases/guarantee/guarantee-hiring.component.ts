/*
 * Depending on the mode, this screen embeds a partner's quotation or shows a form with the data
 * for a surety bond. The form begins with values that `hiringValues` derives from the inputs, and
 * edits go through `set` into a local copy. Saving closes the screen with that copy, so storing it
 * is left to whoever opened the screen. A guarantee that already has a policy number is shown with
 * its fields disabled.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Contact } from '#contacts/contact';
import type { RentalParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputValueCurrencyComponent } from '#widgets/fields/input-value-currency.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { LeaseGuaranteeDetails } from '../lease-guarantee';
import { GuaranteeQuotationComponent, type QuotedProperty } from './quotation/guarantee-quotation.component';
import { CHARGES, COVERAGES, type HiringData, hiringValues } from './guarantee-rules';

/** Edits the data that the insurer needs for a surety bond, or asks a partner's price for a deal. */
@Component({
  selector: 'guarantee-hiring',
  imports: [
    FormFrameComponent,
    FormSectionComponent,
    GuaranteeQuotationComponent,
    InputFieldComponent,
    InputValueCurrencyComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    @if (guaranteeMode() === 'quotation') {
      <guarantee-quotation
        [partner]="guaranteeType() === 'credpago' ? 'credPago' : 'migraSeguros'"
        [item]="item()"
        [property]="property()"
        [tenant]="tenant()"
        [dealId]="dealId() ?? ''"
      />
    } @else {
      <form-frame [title]="'hiring_data' | translate" [readOnly]="disableForm()" (save)="screen.close(data())">
        <div class="sections">
          @if (notEnabled()) {
            <p class="warning">{{ 'not_enabled_info' | translate }}</p>
          }
          <form-section heading="tenant">
            <input-field
              [label]="'tenant_mother_name' | translate"
              [disabled]="disableForm()"
              [value]="data().tenant_mother_name"
              (valueChange)="set('tenant_mother_name', '' + ($event ?? ''))"
            />
          </form-section>
          <form-section heading="monthly_charges">
            <div class="pairs">
              @for (charge of charges; track charge) {
                <input-value-currency
                  [label]="(charge === 'iptu_value' ? 'monthly_iptu' : charge) | translate"
                  [disabled]="disableForm()"
                  [value]="data()[charge] || null"
                  (valueChange)="set(charge, +($event ?? 0))"
                />
              }
            </div>
          </form-section>
          <form-section heading="coverages">
            <div>
              @for (coverage of coverages; track coverage) {
                <switch-field
                  [label]="coverage | translate"
                  [disabled]="disableForm()"
                  [checked]="data()[coverage]"
                  (checkedChange)="set(coverage, $event)"
                />
              }
            </div>
          </form-section>
        </div>
      </form-frame>
    }
  `,
  styleUrls: ['../inputs/blocks.css', './modal.css'],
})
export class GuaranteeHiringComponent {
  /** See `GuaranteeHiringComponent` in `names.ts` for these inputs. */
  readonly guaranteeMode = input.required<'hiring' | 'quotation'>();
  /**
   * Once given, it alone decides the coverages: one that is missing here counts as switched on,
   * even if `parameters` says false.
   */
  readonly item = input<LeaseGuaranteeDetails>();
  readonly property = input<QuotedProperty>();
  /**
   * Supplies the coverages when there is no `item`; a coverage that is missing here too begins as
   * true.
   */
  readonly parameters = input<Partial<RentalParameters>>();
  /**
   * Adds a warning above the fields but doesn't lock them.
   */
  readonly notEnabled = input<boolean>();
  /**
   * The quotation goes to Migra for any value but 'credpago', so also when this is left out.
   */
  readonly guaranteeType = input<'migra_surety_bond' | 'credpago'>();
  readonly tenant = input<Contact>();
  readonly dealId = input<string>();
  readonly screen = inject<Screen<HiringData>>(Screen);

  /**
   * Templates reach just the members of their class, so the constants are repeated as fields.
   */
  protected readonly charges = CHARGES;
  protected readonly coverages = COVERAGES;
  /**
   * `renewedBond` empties the policy number, which makes the form editable again for the following
   * year.
   */
  protected readonly disableForm = computed(() => !!this.item()?.surety_bond_number);
  /**
   * Holds the edits, but starts afresh from `hiringValues` when one of the three inputs changes,
   * which discards them. A yearly IPTU of 1200 on the property begins as 100 per month, unless the
   * item has its own amount; an amount of 0 there counts as absent.
   */
  protected readonly data = linkedSignal(() => hiringValues(this.item(), this.parameters(), this.property()));

  /**
   * Replaces the whole object, since a signal that gets the same object back doesn't notify the
   * template. The type parameter ties the value to its field, so a charge can't receive a boolean.
   * A cleared charge arrives as 0, which the template shows as an empty field.
   */
  protected set<Field extends keyof HiringData>(field: Field, value: HiringData[Field]): void {
    this.data.update((data) => ({ ...data, [field]: value }));
  }
}
