/*
 * Shows a proposal as a card that opens the proposed item, with projected content below it. The
 * answer buttons appear while the status is 'pending' and the reader isn't the proposer.
 */
import { Component, output } from '@angular/core';
import { AnswerButtonsComponent } from './answer-buttons.component';
import { AboutProposal } from './carrying-message';
import type { ProposalAnswer } from './chat-items.service';
import { ProposalItemComponent } from './proposal-item.component';

/** A proposed partnership, with buttons for the owner of the property or deal to answer it. */
@Component({
  selector: 'proposal-message',
  imports: [AnswerButtonsComponent, ProposalItemComponent],
  template: `
    <button type="button" class="open" (click)="showProposalItem()">
      <proposal-item resultProposalTitle="proposal_request" [messageItem]="card()" />
    </button>
    <ng-content />
    @if (item().status === 'pending' && !proposer()) {
      <answer-buttons (answered)="proposalUpdate.emit($event)" />
    }
  `,
  styleUrl: './carried.css',
})
export class ProposalMessageComponent extends AboutProposal {
  /**
   * Passes the chosen answer on without storing it. The buttons stay until the item has another
   * status.
   */
  readonly proposalUpdate = output<ProposalAnswer>();
}
