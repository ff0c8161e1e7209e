import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { NetworkProposal } from '#networks/network-proposal';
import type { Property } from '#properties/property';
import { UserActions } from '#users/user-actions.service';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { PopoverItemsComponent } from '#widgets/popovers/popover-items.component';
import type { Deal } from '../deal';
import { ProposalActions } from './proposal-actions.service';
import { ProposalPartnerComponent } from './proposal-partner.component';

const ANSWERS = [
  { name: 'accept', status: 'accepted' },
  { name: 'refuse', status: 'refused' },
] as const;
/** An answer can't be changed. */
const AFTER_ANSWER = [{ name: 'show_realtor_page', status: undefined }] as const;

/** The partners with whom an item is shared, each with the status of the proposal. */
@Component({
  selector: 'proposals-details',
  imports: [DetailsCardComponent, ProposalPartnerComponent, TranslatePipe, ViewMoreComponent],
  template: `
    @if (list().length) {
      <details-card [heading]="'property_shared_realtors' | translate">
        <view-more #more staysOpen [items]="list()">
          @for (proposal of more.shown(); track proposal.db_key) {
            @let state = 'proposal_property_' + proposal.status | translate;
            <div class="row">
              <proposal-partner [user]="proposal.user" />
              <button
                type="button"
                class="button"
                aria-haspopup="listbox"
                [class]="proposal.status"
                (click)="showOptions($event, proposal)"
              >
                {{ state }}<i class="icon" aria-hidden="true">arrow_drop_down</i>
              </button>
            </div>
          }
        </view-more>
      </details-card>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    .row {
      display: flex;
      align-items: center;
      gap: 8px;
      padding: 12px 18px;
    }
    .row + .row {
      border-block-start: 1px solid var(--line);
    }
    .accepted {
      color: var(--good);
    }
  `,
})
export class ProposalsDetailsComponent {
  readonly itemDbId = input.required<string>();
  readonly proposals = input.required<readonly NetworkProposal[]>();
  readonly proposalType = input.required<LinkTargetType>();
  readonly item = input<Deal | Property>();

  readonly #actions = inject(ProposalActions);
  readonly #navigation = inject(Navigation);
  readonly #users = inject(UserActions);
  protected readonly list = linkedSignal(this.proposals);

  protected async showOptions(event: Event, proposal: NetworkProposal): Promise<void> {
    const how = { event, style: 'popover-default' };
    const items = proposal.status === 'pending' ? ANSWERS : AFTER_ANSWER;
    const chosen = await this.#navigation.openPopover(PopoverItemsComponent, { items }, how);
    if (!chosen) return;
    const { status } = chosen;
    if (!status) return this.#users.openUserPage(proposal.user.email);
    if (!(await this.#actions.answer(proposal, status, this.itemDbId(), this.proposalType()))) return;
    const answered = { ...proposal, status };
    this.list.update((all) => all.map((other) => (other.db_key === proposal.db_key ? answered : other)));
  }
}
