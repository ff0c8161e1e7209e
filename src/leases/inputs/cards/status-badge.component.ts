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

  protected readonly color = computed(() => COLORS[this.status()]);
}
