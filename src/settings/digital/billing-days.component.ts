/*
 * Lets the user tick billing days in a modal and returns the ticked names when confirmed. Ticks
 * live in a local signal, so closing the modal in another way leaves the given parameters as they
 * were. The rules for "all" are in the helper functions.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DigitalRealEstateParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { InputCheckboxComponent } from '#widgets/fields/input-checkbox.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { billingDayOptions, checkedDays, withBillingDay } from './billing-days';

/** The days of the month on which tenants can choose to pay the rent. */
@Component({
  selector: 'billing-days',
  imports: [FormFrameComponent, InputCheckboxComponent, TranslateKnownPipe, TranslatePipe],
  template: `
    <form-frame saveLabel="confirm" [title]="'allowed_billing_days' | translate" (save)="save()">
      <div class="card">
        @for (name of options; track name) {
          <input-checkbox
            class="checkbox-wrapper small"
            [label]="name | translateKnown"
            [checked]="checked().includes(name)"
            (checkedChange)="toggle(name, $event)"
          />
        }
      </div>
    </form-frame>
  `,
  styles: `
    .card {
      display: grid;
      grid-template-columns: repeat(5, 1fr);
      padding: 12px 16px;
    }
    .card > :is(:first-child, :last-child) {
      grid-column: 1 / -1;
    }
  `,
})
export class BillingDaysComponent {
  readonly digitalRealEstateParams = input.required<DigitalRealEstateParameters>();
  /**
   * The result can hold "all" together with every single day; the caller shortens it with
   * `daysToStore`.
   */
  readonly screen = inject<Screen<string[]>>(Screen);

  readonly #notices = inject(NoticeService);
  protected readonly options = billingDayOptions;
  /**
   * A stored "all" is expanded to all 32 options: "all", the days 1 to 30 and the last day.
   */
  protected readonly checked = linkedSignal(() => checkedDays(this.digitalRealEstateParams().allowed_billing_days));

  /**
   * Unticking "3" while everything is ticked also unticks "all"; ticking it again restores both.
   */
  protected toggle(name: string, wanted: boolean): void {
    this.checked.update((checked) => withBillingDay(checked, name, wanted));
  }

  /**
   * An empty choice is refused with a notice, and the modal stays open with nothing returned.
   */
  protected save(): void {
    if (this.checked().length) this.screen.close(this.checked());
    else this.#notices.error('empty_billing_days');
  }
}
