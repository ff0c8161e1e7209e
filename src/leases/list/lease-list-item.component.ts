/*
 * Renders one lease as a row built from a single input. The address, the paying tenant and the fee
 * are computed signals, so they follow the input when the row is given another lease; the other
 * values are read straight from the lease in the template. The row holds no state and emits
 * nothing, so opening or picking it is left to the list around it.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { StatusBadgeComponent } from '../inputs/cards/status-badge.component';
import { joined, streetOf } from '../inputs/property-lines';
import type { LeaseSummary } from '../lease';
import { leaseManagementValue } from '../management-fee';

/** A row of the list: address, paying tenant, rent and the agency's fee. */
@Component({
  selector: 'lease-list-item',
  imports: [StatusBadgeComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let lease = leaseContractItem();
    <b [title]="address()">{{ address() }}</b>
    <b class="amount">{{ lease.value | valueFormat: 'currency' }}</b>
    <span>
      @if (tenantPayer(); as tenant) {
        <i class="icon" aria-hidden="true">person</i> {{ tenant.fullname || tenant.name }}
      }
    </span>
    <span class="amount" [title]="'management_fee' | translate">{{ fee() | valueFormat: 'currency' }}</span>
    <span class="marks">
      <status-badge kind="lease" [status]="lease.status" />
      <span class="type">{{ lease.lease_type | translate }}</span>
      {{ 'code_abbreviated' | translate }} {{ lease.code }}
    </span>
  `,
  styleUrl: '../inputs/lists/agreement-row.css',
})
export class LeaseListItemComponent {
  readonly leaseContractItem = input.required<LeaseSummary>();

  /**
   * The property may be missing. It is then passed to streetOf as undefined, and the neighborhood
   * is undefined too.
   */
  protected readonly address = computed(() => {
    const { property } = this.leaseContractItem();
    return joined(', ', streetOf(property), property?.neighborhood);
  });
  /**
   * The first tenant marked as payer. Without tenants or without a payer this is undefined, and
   * the template leaves the span empty.
   */
  protected readonly tenantPayer = computed(() => this.leaseContractItem().tenants?.find(({ payer }) => payer));
  protected readonly fee = computed(() => leaseManagementValue(this.leaseContractItem()));
}
