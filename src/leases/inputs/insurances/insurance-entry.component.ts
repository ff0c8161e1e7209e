/*
 * Frames the fields of one insurance, which are projected into it, with a button to remove them. A
 * click only emits `removed`; the parent owns the list and has to drop the entry.
 */
import { Component, contentChild, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { LatestAnswer } from '#core/requests/latest-answer';

/** An insurance in a form. It can't be removed once it is hired, or while its price is being asked for. */
@Component({
  selector: 'insurance-entry',
  imports: [TranslateKnownPipe, TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="('remove' | translate) + ' ' + (insurance().description | translateKnown)"
      [disabled]="!!insurance().insurance_id || !!quote()?.pending()"
      (click)="removed.emit()"
    >
      <i class="icon" aria-hidden="true">remove_circle_outline</i>
    </button>
    <div><ng-content /></div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 4px;
    }
    :host(:not(:first-of-type)) {
      padding-block-start: 12px;
      border-block-start: 1px solid var(--line);
    }
    button {
      justify-self: end;
      margin-block: -4px;
    }
    button:disabled {
      opacity: 0.5;
    }
  `,
})
export class InsuranceEntryComponent {
  /**
   * An `insurance_id` marks the insurance as hired and disables the button; null or a missing one
   * leaves it removable.
   */
  readonly insurance = input.required<{ description: string; insurance_id?: string | null }>();
  readonly removed = output();
  /**
   * Found through the projected content, if something there provides a `LatestAnswer`. Without one
   * this is undefined, and no price holds up the removal.
   */
  protected readonly quote = contentChild(LatestAnswer);
}
