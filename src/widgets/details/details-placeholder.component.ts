import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** Why a record can't be shown. */
export interface DetailsFailure {
  /** A translation key. */
  text: string;
  icon: string;
  /** Hides the button that tries again, because the result would be the same. */
  final: boolean;
}

/** Shown instead of a record's data: gray shapes while it loads, or why it couldn't be read. */
@Component({
  selector: 'details-placeholder',
  imports: [TranslatePipe],
  template: `
    @if (failure(); as failure) {
      <div class="failure" role="alert">
        <i class="icon" aria-hidden="true">{{ failure.icon }}</i>
        <p>{{ failure.text | translate }}</p>
        @if (!failure.final) {
          <button type="button" class="button" (click)="retry.emit()">{{ 'try_again' | translate }}</button>
        }
      </div>
    } @else {
      <div class="waiting shapes spinner" aria-busy="true" [attr.aria-label]="'loading' | translate">
        <div></div>
        <div></div>
      </div>
    }
  `,
  styleUrl: './details-placeholder.component.css',
})
export class DetailsPlaceholderComponent {
  readonly failure = input<DetailsFailure>();
  readonly retry = output();
}
