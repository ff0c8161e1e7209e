/*
 * Renders a `DeliveryState` as an icon, translated sentences and the number of openings, with the
 * tone as the host's class to select the colors.
 */
import { Component, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { DeliveryState } from './delivery';

/**
 * A period follows each sentence but the last, which gets one only if `reason` is defined, even if
 * that is empty. A `seen` of 0 is still shown, and only undefined hides the eye. Failed marks keep
 * their first letter, as they may start with the provider's own message.
 */
@Component({
  selector: 'delivery-mark',
  imports: [TranslatePipe],
  template: `
    @let mark = delivery();
    <i class="icon" aria-hidden="true">{{ mark.icon }}</i>
    <div>
      @for (text of mark.texts; track text) {
        {{ text | translate }}{{ !$last || mark.reason !== undefined ? '.' : '' }}
      }
      {{ mark.reason }}
    </div>
    @if (mark.seen !== undefined) {
      <i class="icon seen" role="img" [attr.aria-label]="'timeline_times_opened' | translate">visibility</i>
      {{ mark.seen }}
    }
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 4px;
      color: var(--ink-second);
      font-size: calc(var(--text) - 2px);
    }
    :host(:not(.failed)) div::first-letter {
      text-transform: uppercase;
    }
    .icon {
      font-size: 16px;
    }
    .seen {
      margin-inline-start: 8px;
    }
    :host(.not-seen) .seen {
      opacity: 0.5;
    }
    :host(.read) .icon:first-child {
      color: #4fc3f7;
    }
    :host(.failed) {
      color: var(--danger);
    }
    :host(.failed) .icon {
      color: #f74f4f;
    }
  `,
  host: { '[class]': 'delivery().tone ?? ""' },
})
export class DeliveryMarkComponent {
  readonly delivery = input.required<DeliveryState>();
}
