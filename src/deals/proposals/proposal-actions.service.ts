import { inject, Injectable } from '@angular/core';
import { firstValueFrom, Subject } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { NoticeService } from '#core/notices/notice.service';
import { RequestError } from '#core/requests/request-error';
import type { LinkTargetType } from '#core/utils/enumerations';
import type { NetworkProposal } from '#networks/network-proposal';
import { whyUnanswered } from '#networks/proposal-refusals';
import { ProposalService } from '#networks/proposal.service';

/** Actions for a partner's proposal. */
@Injectable({ providedIn: 'root' })
export class ProposalActions {
  readonly #proposals = inject(ProposalService);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #answered = new Subject<void>();

  /** Emits after a proposal was answered, also by another user. */
  readonly answered = this.#answered.asObservable();

  /** Resolves with whether the answer was saved. Asks before refusing, because an answer can't be changed. */
  async answer(
    proposal: NetworkProposal,
    status: 'accepted' | 'refused',
    itemId: string,
    kind: LinkTargetType,
  ): Promise<boolean> {
    const question = { title: 'partnership_refuse_question', params: { name: proposal.user.fullname }, danger: true };
    if (status === 'refused' && !(await this.#dialogs.confirm({ ...question, yes: 'refuse', no: 'cancel' })))
      return false;
    try {
      await this.#dialogs.during(firstValueFrom(this.#proposals.updateProposal(itemId, { ...proposal, status }, kind)));
    } catch (error) {
      this.#notices.error(whyUnanswered(error, 'partnership_answer_error'));
      if (RequestError.from(error).status === 409) this.#answered.next();
      return false;
    }
    this.#answered.next();
    this.#notices.show(status === 'accepted' ? 'partnership_accepted' : 'partnership_refused');
    return true;
  }
}
