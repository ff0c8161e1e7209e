import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

/** How a document or a signer stands, in words and in color. */
@Component({
  selector: 'document-status',
  imports: [TranslatePipe],
  template: `{{ text() || status() | translate }}`,
  styles: `
    :host {
      display: inline-block;
      flex: none;
      padding: 2px 10px;
      border-radius: 11px;
      background: var(--line);
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 550;
      line-height: 18px;
      white-space: nowrap;
    }
    :host(.signed) {
      background: var(--good-ground);
      color: var(--good);
    }
    :host(.waiting_signature),
    :host(.waiting_file_attach),
    :host(.pending) {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    :host(.pending_safe_creation),
    :host(.notified_signers) {
      background: var(--chip);
      color: var(--link);
    }
    :host(.file_save) {
      background: var(--brand-third);
      color: var(--brand);
    }
    :host(.canceled) {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
  host: { '[class]': 'status()' },
})
export class DocumentStatusComponent {
  readonly status = input.required<string>();
  /** The key of other words than the status's own. */
  readonly text = input('');
}
