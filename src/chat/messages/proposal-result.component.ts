/*
 * Shows the outcome of a proposal as a card that opens the item. The item's status is also the CSS
 * class of the button, so the styles can tell the outcomes apart.
 */
import { Component, computed } from '@angular/core';
import { AboutProposal } from './carrying-message';
import { ProposalItemComponent } from './proposal-item.component';

/** The answer to a proposal. */
@Component({
  selector: 'proposal-result',
  imports: [ProposalItemComponent],
  template: `
    <button type="button" class="open" [class]="item().status" (click)="showProposalItem()">
      <proposal-item [resultProposalTitle]="resultProposalTitle()" [messageItem]="card()" />
    </button>
    <ng-content />
  `,
  styleUrl: './carried.css',
})
export class ProposalResultComponent extends AboutProposal {
  /**
   * Every status except 'accepted', even a missing one, gives the refused heading.
   */
  protected readonly resultProposalTitle = computed(() =>
    this.item().status === 'accepted' ? 'chat_proposal_accepted' : 'chat_proposal_refused',
  );
}
