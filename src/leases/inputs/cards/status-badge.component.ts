/*
 * Shows the status of a lease or contract as a colored, translated word. Kind and status make up
 * the translation key, such as `lease_status_active`.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

const COLORS: Partial<Record<string, string>> = {
  active: '_complementary_green',
  ended: 'primary',
  canceled: '_complementary_red',
  suspended: '_complementary_yellow',
  in_progress: '_complementary_blue',
};

@Component({
  selector: 'status-badge',
  imports: [TranslatePipe],
  template: `{{ kind() + '_status_' + status() | translate }}`,
  styleUrl: '../../../widgets/display/status-pill.css',
  host: { '[class]': 'color()' },
})
export class StatusBadgeComponent {
  readonly kind = input.required<'lease' | 'contract'>();
  readonly status = input.required<string & {}>();

  /** The statuses that are colored. */
  readonly colors = input<readonly string[]>(Object.keys(COLORS));

  /**
   * A status that is left out of `colors` gets an empty class, even if `COLORS` has an entry for
   * it.
   */
  protected readonly color = computed(() => (this.colors().includes(this.status()) ? COLORS[this.status()] : ''));
}
