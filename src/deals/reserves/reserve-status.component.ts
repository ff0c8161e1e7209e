/*
 * Shows the status of a reserve as a colored label, followed by its code if it has one. Color and
 * text are derived separately from the same reserve. A status without a text of its own leaves the
 * label out, while the code still appears.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { type PropertyReserve, PropertyReserveStatus } from '../property-reserve';

/**
 * These values are compared with a reserve's status and also serve as CSS classes, so the class
 * names in the styles must match them.
 */
const { Active, Canceled, Expired } = PropertyReserveStatus;

/** The CSS class for the color of a reserve's status. */
export const lookOf = ({ status }: PropertyReserve): PropertyReserveStatus =>
  [Canceled, Expired].find((one) => one === status) ?? Active;

/** The status and code of a reserve or proposal. */
@Component({
  selector: 'reserve-status',
  imports: [TranslatePipe],
  template: `
    @if (label(); as key) {
      <b [class]="look()">{{ key | translate }}</b>
    }
    @if (reserve().code; as code) {
      {{ codeMark() }}{{ code }}
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 2px 4px;
      margin-block-start: 2px;
      color: var(--ink-second);
      font-size: 12px;
      line-height: 20px;
    }
    b {
      padding-inline: 8px;
      border-radius: 10px;
      background: var(--good-ground);
      color: var(--good);
      font-weight: 550;
    }
    .expired {
      background: var(--waiting-ground);
      color: var(--waiting);
    }
    .canceled {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
})
export class ReserveStatusComponent {
  readonly reserve = input.required<PropertyReserve>();
  /** The translation key for accepted reserves that are no proposals. */
  readonly accepted = input('reserve_active');

  /** Stands before the code, in all languages. */
  readonly codeMark = input(' - Cód. ');

  protected readonly look = computed(() => lookOf(this.reserve()));
  protected readonly label = computed(() => {
    const { status, proposal } = this.reserve();
    // This status is its own translation key.
    if (status === 'deal_win') return status;
    if (status === 'accepted') return proposal ? 'proposal_accepted' : this.accepted();
    // Any status other than canceled or expired has the look of an active one. Comparing the two
    // keeps just the three statuses that have a text: an expired proposal gives
    // 'proposal_expired', and an unknown status gives no label.
    return status === this.look() ? `${proposal ? 'proposal' : 'reserve'}_${status}` : '';
  });
}
