import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';

const COLORS: Partial<Record<string, string>> = {
  active: '_complementary_green',
  ended: 'primary',
  canceled: '_complementary_red',
  suspended: '_complementary_yellow',
  in_progress: '_complementary_blue',
};

/** How a lease or a contract stands, in words and in color. */
@Component({
  selector: 'status-badge',
  imports: [TranslatePipe],
  template: `{{ kind() + '_status_' + status() | translate }}`,
  styles: `
    :host {
      flex: none;
      padding: 1px 8px;
      border-radius: 10px;
      background: var(--line);
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 550;
      line-height: 18px;
      white-space: nowrap;
    }
    :host(._complementary_green) {
      background: var(--good-ground);
      color: var(--good);
    }
    :host(.primary) {
      background: var(--brand-third);
      color: var(--brand);
    }
    :host(._complementary_red) {
      background: var(--danger-ground);
      color: var(--danger);
    }
    :host(._complementary_yellow) {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    :host(._complementary_blue) {
      background: var(--chip);
      color: var(--link);
    }
  `,
  host: { '[class]': 'color()' },
})
export class StatusBadgeComponent {
  readonly kind = input.required<'lease' | 'contract'>();
  readonly status = input.required<string>();

  protected readonly color = computed(() => COLORS[this.status()]);
}
