/*
 * Shows the pending proposals of one target type and lets the user open the item of a proposal or
 * answer it. The type input drives the resource that loads the list, and the same type goes along
 * with an answer. Opening hands the item to the navigation, while an answered proposal drops out
 * of the loaded list without another request.
 */
import { Component, inject, input } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { NetworkProposal } from '#networks/network-proposal';
import { ProposalService } from '#networks/proposal.service';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { ProposalActions } from './proposal-actions.service';
import { ProposalPartnerComponent } from './proposal-partner.component';

/** The partnership proposals for the agency's properties or deals that wait for an answer. */
@Component({
  selector: 'proposals-list',
  imports: [
    PageHeaderComponent,
    ProfileImageComponent,
    ProposalPartnerComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './proposals-list.component.html',
  styleUrl: '../inputs/sheet.css',
  styles: `
    .item,
    .answer {
      display: flex;
      align-items: center;
      gap: 8px 12px;
      text-align: start;
    }
    .item {
      --size: 56px;
    }
    .item > span {
      display: grid;
    }
    .item:hover b {
      color: var(--link);
    }
    .answer {
      flex-wrap: wrap;
    }
    .answer span {
      display: flex;
      gap: 8px;
      margin-inline-start: auto;
    }
    b {
      font-weight: 550;
    }
    small {
      color: var(--ink-second);
    }
    .sheet .message {
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--field);
      white-space: pre-line;
    }
  `,
})
export class ProposalsListComponent {
  readonly proposalType = input.required<LinkTargetType>();

  readonly #service = inject(ProposalService);
  readonly #actions = inject(ProposalActions);
  readonly #navigation = inject(Navigation);
  /**
   * Loads anew when the type input changes. The value is undefined until a load succeeds, which
   * the update in answer() has to allow for.
   */
  protected readonly proposals = rxResource({
    params: this.proposalType,
    stream: ({ params }) => this.#service.getProposals(params).pipe(map(({ pending }) => pending)),
  });

  protected async showItem({ property, deal }: NetworkProposal): Promise<void> {
    // A property takes precedence if a proposal has both. It opens as a modal, whereas a deal is a
    // page that is pushed after makeRoom() has agreed. With neither item nothing happens.
    if (property) await this.#navigation.openModal('property/show', { code: property.code }, LARGE);
    else if (deal && (await this.#navigation.makeRoom()))
      await this.#navigation.push('deal/details', { deal_id: deal.db_id });
  }

  protected async answer(proposal: NetworkProposal, status: 'accepted' | 'refused'): Promise<void> {
    // Same precedence as in showItem(), so the answer concerns the item that a click opens.
    const itemId = (proposal.property ?? proposal.deal)?.db_id ?? '';
    // The row stays if the result is falsy. Proposals are compared by identity, so the argument
    // must be the object from the list, not a copy.
    if (await this.#actions.answer(proposal, status, itemId, this.proposalType()))
      this.proposals.update((all) => all?.filter((other) => other !== proposal));
  }
}
