/*
 * Lets the user pick a price index and a percentage, and closes its screen with that percentage as
 * a number. The index history is loaded once and turned by last12Months into a map from index name
 * to months, from which the chosen index takes its list. The latest month's value fills the
 * percentage field until the user types something else. Cancelling closes without a value, so the
 * opener can tell it from an applied percentage.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { Screen } from '#core/navigation/screen';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { AnnualReadjustmentService } from '#leases/annual-readjustment.service';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { last12Months, type PriceField } from './unit-edits';

/** Asks for the percentage by which to change prices, and shows the last months of a price index. */
@Component({
  selector: 'annual-readjustment-popover',
  imports: [InputFieldComponent, LocalizedDatePipe, SelectFieldComponent, TranslatePipe],
  template: `
    <h2>{{ 'property_unities_readjustment_title' | translate }}</h2>
    <p>{{ 'property_unities_readjustment_' + labelName() | translate }}</p>
    <div class="fields">
      <select-field [label]="'price_index' | translate" [items]="indexNames()" [(value)]="indexName" />
      <input-field
        type="number"
        [label]="('percentage' | translate) + ' (%)'"
        [value]="value()"
        (valueChange)="typed.set($event)"
        (keydown.enter)="$event.preventDefault(); close()"
      />
    </div>
    <ul class="list" tabindex="0">
      @for (month of months(); track month.date) {
        <li>
          {{ month.value.toLocaleString(locale(), { minimumFractionDigits: 2 }) }}%
          <span>{{ month.date | localizedDate: 'MMM/y' }}</span>
        </li>
      }
    </ul>
    @if (!months().length) {
      <p role="status">{{ (history.isLoading() ? 'loading' : 'price_index_missing') | translate }}</p>
    } @else if (months()[0]!.simulated) {
      <p>{{ 'price_index_simulated' | translate }}</p>
    }
    <footer>
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" [disabled]="!percent()" (click)="close()">
        {{ 'apply' | translate }}
      </button>
    </footer>
  `,
  styleUrl: './popover.css',
  styles: `
    .fields {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: 8px;
      padding: 4px 16px 8px;
    }
    ul {
      padding: 0 16px 4px;
      columns: 2;
      column-gap: 28px;
      list-style: none;
      font-size: 13px;
      font-variant-numeric: tabular-nums;
      line-height: 24px;
    }
    li {
      display: flex;
      justify-content: space-between;
    }
    span {
      color: var(--ink-second);
    }
  `,
})
export class AnnualReadjustmentPopoverComponent {
  readonly labelName = input.required<PriceField>();
  readonly screen = inject<Screen<number>>(Screen);

  readonly #service = inject(AnnualReadjustmentService);
  protected readonly locale = inject(TextsService).locale;
  protected readonly history = rxResource({ stream: () => this.#service.getAnnualReadjustmentItems() });
  /**
   * Asking hasValue() first makes loading and failing both give an empty map. The template then
   * tells the two apart by isLoading().
   */
  readonly #indexes = computed(() => last12Months(this.history.hasValue() ? this.history.value() : []));
  protected readonly indexNames = computed(() => [...this.#indexes().keys()]);
  /**
   * A default that the select field may overwrite. It is computed again when labelName changes,
   * which drops the user's choice.
   */
  protected readonly indexName = linkedSignal((): string | null =>
    this.labelName() === 'sale_value' ? 'INCC-M' : 'IGP-M',
  );
  /**
   * The default index name may be absent from the loaded history, so a missing key gives an empty
   * list instead of undefined.
   */
  protected readonly months = computed(() => this.#indexes().get(this.indexName() ?? '') ?? []);
  protected readonly inputValue = computed(() => this.months()[0]?.value ?? null);
  /** The typed percentage. It is reset when the user chooses another index, not when the index data arrives. */
  protected readonly typed = linkedSignal<unknown, FieldValue | undefined>({
    source: this.indexName,
    // Undefined stands for "nothing typed".
    computation: () => undefined,
  });
  /**
   * Compared with undefined and not by truthiness, so a typed 0 stays in the field and isn't
   * replaced by the index value.
   */
  protected readonly value = computed(() => (this.typed() === undefined ? this.inputValue() : this.typed()!));
  /** -100 % and less would leave no price, so they count as 0. */
  protected readonly percent = computed(() => (Number(this.value()) > -100 ? Number(this.value()) : 0));

  /**
   * Enter in the field calls this too, past the disabled button, so the percentage is checked
   * again here. With 0 nothing happens: typing -100 gives 0 and leaves the popover open, while
   * -99.5 closes it with -99.5.
   */
  protected close(): void {
    if (this.percent()) this.screen.close(this.percent());
  }
}
