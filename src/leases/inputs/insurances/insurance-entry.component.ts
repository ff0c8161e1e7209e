import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';

/** An insurance in a form. Only one that wasn't hired has a button to remove it. */
@Component({
  selector: 'insurance-entry',
  imports: [TranslateKnownPipe, TranslatePipe],
  template: `
    <button
      type="button"
      class="icon-button"
      [attr.aria-label]="('remove' | translate) + ' ' + (insurance().description | translateKnown)"
      [disabled]="!!insurance().insurance_id"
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
    button:disabled,
    button:has(+ div [aria-busy='true']) {
      opacity: 0.5;
    }
  `,
})
export class InsuranceEntryComponent {
  readonly insurance = input.required<{ description: string; insurance_id?: string | null }>();
  readonly removed = output();
}
