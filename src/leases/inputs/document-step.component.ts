/*
 * Shows a closing message with a single button, and tells the parent when that button is clicked.
 * It saves nothing and opens nothing itself: the parent has to do both in answer to the event.
 * Contracts can use the same step under its second element name, with their own text as
 * `description`.
 */
import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** The last step of a wizard, with a button to save and continue with a document. */
@Component({
  selector: 'document-step, contract-wizard-step3',
  imports: [TranslatePipe],
  template: `
    <i class="icon" aria-hidden="true">description</i>
    <h2>{{ 'document_title' | translate }}</h2>
    <p>{{ description() | translate }}</p>
    <button type="button" class="button" (click)="addDocumentLease.emit()">
      {{ 'finish_and_add_document' | translate }}
    </button>
  `,
  styles: `
    :host {
      display: grid;
      justify-items: center;
      gap: 12px;
      padding: 64px 24px;
      text-align: center;
    }
    .icon {
      color: var(--brand-second);
      font-size: 48px;
    }
    h2,
    p {
      max-inline-size: 440px;
      margin: 0;
    }
    p {
      color: var(--ink-second);
    }
    button {
      margin-block-start: 8px;
      padding-block: 8px;
      text-transform: uppercase;
      white-space: normal;
    }
  `,
  host: { id: 'document-add', class: 'card' },
})
export class LeaseDocumentStepComponent {
  /** A translation key. */
  readonly description = input('lease_document_description');
  /**
   * Carries no data, so the parent must already hold what is to be saved.
   */
  readonly addDocumentLease = output<void>();
}
