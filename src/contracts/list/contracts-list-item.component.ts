/*
 * Shows one contract as a row with its subject, value, payer, type and code. The subject and the
 * payer are derived from the input by computed signals, so they are worked out again only when the
 * row gets another contract.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { StatusBadgeComponent } from '#leases/inputs/cards/status-badge.component';
import type { Contract } from '../contract';
import { payerName, subjectOf } from '../contract-lines';

/** A row of the contracts list. */
@Component({
  selector: 'contracts-list-item',
  imports: [StatusBadgeComponent, TranslatePipe, ValueFormatPipe],
  template: `
    @let contract = contractItem();
    <b [class.without-address]="!contract.property" [title]="subject()">{{ subject() }}</b>
    <b class="amount">{{ contract.value | valueFormat: 'currency' }}</b>
    @if (contact(); as name) {
      <span class="contact"><i class="icon" aria-hidden="true">person</i> {{ name }}</span>
    }
    <span class="marks">
      @if (showStatus()) {
        <status-badge kind="contract" [status]="contract.status" [colors]="colors" />
      }
      <span class="type">{{ contract.contract_type | translate }}</span>
      {{ 'code_abbreviated' | translate }} {{ contract.code }}
    </span>
  `,
  styleUrl: '../../leases/inputs/lists/agreement-row.css',
  styles: `
    .contact {
      grid-column: 1 / -1;
    }
  `,
})
export class ContractsListItemComponent {
  readonly contractItem = input.required<Contract>();
  /**
   * Off by default. The contract search turns it on for its rows, and the contracts list does so
   * unless it shows its usual smart list.
   */
  readonly showStatus = input(false);

  protected readonly colors = ['active', 'ended', 'canceled'];
  protected readonly subject = computed(() => subjectOf(this.contractItem()));
  /**
   * An empty name drops the whole contact line from the row, icon included.
   */
  protected readonly contact = computed(() => payerName(this.contractItem()));
}
