/*
 * Offers the periods from which a new price can count, and a switch that makes the change stand in
 * for the yearly readjustment. The functions of `readjustment-day` work out the terms from the
 * stored agreement and today's date. The component only emits them: the host must merge them into
 * `terms`, from which the selected period and the switch are derived again.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { addYears } from '#core/dates/day';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { ReadjustmentIndex } from '../lease';
import {
  newPriceFrom,
  newPriceTerms,
  type NewPriceTerms,
  openPeriods,
  type Priced,
  raisedAgainOn,
} from '../readjustment-day';

/** Asks from when a changed price counts, and whether it takes the place of the yearly readjustment. */
@Component({
  selector: 'new-price',
  imports: [SelectFieldComponent, SwitchFieldComponent, TranslatePipe, ValueFormatPipe],
  template: `
    <div class="fields">
      @if (!beginsNext()) {
        <select-field
          class="wide"
          [label]="'new_price_from' | translate"
          [items]="periods()"
          [value]="dates.format(terms().value_from)"
          (chosen)="changed.emit(newPriceFrom(stored(), dates.today(), $event.day))"
        />
      }
      @if (raised(); as day) {
        <switch-field
          class="half"
          [label]="'new_price_is_readjustment' | translate"
          [description]="
            'new_price_next_index'
              | translate: { index: index().name, day: (replaces() ? yearAfter() : day) | valueFormat: 'date' }
          "
          [checked]="replaces()"
          (checkedChange)="changed.emit(newPriceTerms(stored(), dates.today(), $event))"
        />
      }
    </div>
  `,
  styleUrl: './blocks.css',
})
export class NewPriceComponent {
  /** The agreement before its price was changed. */
  readonly stored = input.required<Priced>();
  readonly index = input.required<ReadjustmentIndex>();
  readonly terms = input.required<NewPriceTerms>();
  /** The next invoice always has the new price. */
  readonly beginsNext = input(false);
  /**
   * May hold only some of the terms, so merge it into the present ones instead of replacing them.
   */
  readonly changed = output<Partial<NewPriceTerms>>();

  protected readonly dates = inject(Dates);
  /**
   * Templates reach only members of the class, so the imported functions are repeated here.
   */
  protected readonly newPriceFrom = newPriceFrom;
  protected readonly newPriceTerms = newPriceTerms;
  /**
   * The names must be formatted just like the select field's value, which is the formatted
   * `value_from`.
   */
  protected readonly periods = computed(() =>
    openPeriods(this.stored()).map((day) => ({ name: this.dates.format(day), day })),
  );
  /**
   * The day of the next readjustment if the switch stays off. Any falsy result, as for an index
   * without `db_id`, hides the switch.
   */
  protected readonly raised = computed(
    () => this.index().db_id && raisedAgainOn(this.stored(), this.dates.today(), this.terms().value_from),
  );
  /**
   * There is no flag for the switch: it is on when the terms have another day of last readjustment
   * than the stored agreement.
   */
  protected readonly replaces = computed(
    () => this.terms().last_annual_readjustment_at !== this.stored().last_annual_readjustment_at,
  );
  /**
   * Shown in place of `raised` while the switch is on. A last readjustment on 10 March gives 10
   * March of the next year.
   */
  protected readonly yearAfter = computed(() => addYears(this.terms().last_annual_readjustment_at, 1));
}
