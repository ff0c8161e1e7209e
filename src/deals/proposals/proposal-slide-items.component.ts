import { Component, computed, effect, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LinkTargetType } from '#core/utils/enumerations';
import type { ProposalLists } from '#networks/network-proposal';
import { ProposalService } from '#networks/proposal.service';
import { ProposalActions } from './proposal-actions.service';
import { ProposalPartnerComponent } from './proposal-partner.component';

/** The partnership proposals for an item that wait for an answer, side by side. */
@Component({
  selector: 'proposal-slide-items',
  imports: [ProposalPartnerComponent, TranslatePipe],
  template: `
    @if (pending().length) {
      <div #slides class="slides" [class.in-pairs]="inPairs()" (scroll)="follow(slides)">
        @for (entry of pending(); track entry.db_key) {
          <div class="slide">
            <proposal-partner caption="proposal_partner_pending" [user]="entry.user" />
            <button type="button" class="button" (click)="showProposals()">{{ 'proposal_accept' | translate }}</button>
          </div>
        }
      </div>
      @if (pending().length > 1) {
        <div class="pager">
          @for (entry of pending(); track entry.db_key) {
            <button
              type="button"
              [attr.aria-label]="entry.user.fullname"
              [attr.aria-current]="$index === shown()"
              (click)="show(slides, $index)"
            ></button>
          }
        </div>
      }
    }
  `,
  styleUrl: './proposal-slide-items.component.css',
  host: { '[class.slide-fixed]': 'slideFixed()' },
})
export class ProposalSlideItemsComponent {
  readonly itemDbId = input.required<string>();
  readonly proposal = input.required<LinkTargetType>();
  readonly slideFixed = input<boolean>();
  readonly proposalsFound = output<ProposalLists>();

  readonly #service = inject(ProposalService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #read = rxResource({
    params: () => ({ kind: this.proposal(), id: this.itemDbId() }),
    stream: ({ params }) => this.#service.getProposals(params.kind, params.id),
  });
  /** The last reply for this item. It stays if a later request fails. */
  readonly #proposals = linkedSignal({
    source: this.itemDbId,
    computation: (): ProposalLists | undefined => undefined,
  });
  protected readonly pending = computed(() => this.#proposals()?.pending ?? []);
  protected readonly inPairs = computed(() => this.pending().length > 1 && this.proposal() !== LinkTargetType.Deal);
  protected readonly shown = signal(0);

  constructor() {
    inject(ProposalActions)
      .answered.pipe(takeUntilDestroyed())
      .subscribe(() => this.#read.reload());
    effect(() => {
      const status = this.#read.status();
      untracked(() => {
        if (status === 'error') this.#notices.error(this.#proposals() ? 'proposal_get_error' : 'proposal_error_get');
        if (status !== 'resolved') return;
        this.#proposals.set(this.#read.value());
        this.proposalsFound.emit(this.#read.value()!);
      });
    });
  }

  protected follow({ scrollLeft, scrollWidth, clientWidth }: HTMLElement): void {
    this.shown.set(Math.round((scrollLeft / (scrollWidth - clientWidth || 1)) * (this.pending().length - 1)));
  }

  protected show(slides: HTMLElement, index: number): void {
    slides.children[index]?.scrollIntoView({ block: 'nearest', inline: 'start' });
  }

  protected async showProposals(): Promise<void> {
    await this.#navigation.openModal('ProposalsListComponent', { proposalType: this.proposal() }, MEDIUM);
    this.#read.reload();
  }
}
