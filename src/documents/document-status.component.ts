import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

const COLORS: Partial<Record<string, string>> = {
  signed: '_complementary_green',
  canceled: '_complementary_red',
  waiting_signature: '_complementary_yellow',
  waiting_file_attach: '_complementary_yellow',
  pending: '_complementary_yellow',
  pending_safe_creation: '_complementary_blue',
  notified_signers: '_complementary_blue',
  file_save: 'primary',
};

/** The status of a document or a signer, as a colored text. */
@Component({
  selector: 'document-status',
  imports: [TranslatePipe],
  template: `{{ text() || status() | translate }}`,
  styleUrl: '../widgets/display/status-pill.css',
  host: { '[class]': 'status() + " " + color()' },
})
export class DocumentStatusComponent {
  readonly status = input.required<string>();
  /** A translation key to show instead of the status. */
  readonly text = input('');

  protected readonly color = computed(() => COLORS[this.status()] ?? '');
}
