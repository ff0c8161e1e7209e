import { computed, inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE_FORM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { mayWriteAgreements } from '#core/user/agreement-rights';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import type { DealLoss } from '../pipelines/deal-lost-reason';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';
import type { PropertyReserve } from '../property-reserve';
import { mayReserve, reserveParamsOf } from '../reserves/reserve-rules';
import { leaseStart, reserveForLease, standingProposal, statusChange } from './deal-progress';
import { OpenedDeal } from './opened-deal.service';

/** Closes and reopens the deal: its win, with the steps suggested before it, its loss, and the lease that follows. */
@Injectable()
export class DealClosing {
  readonly #opened = inject(OpenedDeal);
  readonly #reasons = inject(DealLostReasonService);
  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  /** The last answer about a loss. Its comment stays until the user writes another. */
  #lostReason: DealLoss = { lost_reason: '', lost_comment: '' };
  #busy = false;

  /** Agencies of the type "saas" have neither properties nor leases. */
  readonly #isSaas = computed(() => !hasProperties(getAccountType(this.#user()?.profile)));
  /** Whether a sale or rental lacks the proposal that names its property, and wasn't won with a reserve. */
  readonly #lacksProposal = computed(
    () =>
      !this.#isSaas() &&
      mayReserve(this.#rules()) &&
      this.#opened.pipelineType() === 'default' &&
      ['buy', 'rent'].includes(this.#opened.deal().interest) &&
      !standingProposal(this.#opened.reserves()) &&
      !this.#opened.reserves().some(({ status }) => status === 'deal_win'),
  );

  /** Whether the user may write leases. */
  erpEnabled(): boolean {
    return mayWriteAgreements(this.#rules()) && !this.#isSaas();
  }

  /** Canceling any of the questions cancels the win. After adding a proposal, the user has to start the win again. */
  win(): Promise<void> {
    return this.#alone(async () => {
      // The reserves shown decide. This answer counts at the next press.
      void this.#opened.readReserves();
      if (this.#lacksProposal()) {
        const proposes = await this.#suggestProposal();
        if (proposes) await this.#addPropertyReserve();
        if (proposes !== false) return;
      }
      const { status, interest } = this.#opened.deal();
      if (status !== 'in progress') return;
      const leases = this.erpEnabled() && interest !== 'buy' && this.#opened.pipelineType() !== 'cards';
      const withLease =
        leases &&
        (await this.#dialogs.ask({ title: 'create_lease_sugestion_title', message: 'would_like_create_lease' }));
      if (withLease === undefined) return;
      const saving = this.#opened.save(statusChange('win', this.#opened.details()!.pipelines));
      if (!(await this.#dialogs.during(saving)) || !withLease) return;
      // The server has chosen one of several proposals, and given its price to the deal.
      await Promise.all([this.#dialogs.during(this.#opened.readAgain(), 'loading'), this.#readReserves()]);
      const reserve = reserveForLease(this.#opened.reserves());
      if (reserve) this.#openLease(reserve);
    });
  }

  lose(): Promise<void> {
    return this.#alone(async () => {
      if (this.#opened.deal().status !== 'in progress') return;
      const reading = firstValueFrom(this.#reasons.getDealLostReasons('true')).catch(() => undefined);
      const dealsLostReasons = (await this.#dialogs.during(reading, 'loading'))?.deals_lost_reasons;
      if (!dealsLostReasons) return this.#notices.error('deal_update_error');
      const loss = await this.#navigation.openModal('LostReasonFormComponent', { dealsLostReasons }, LARGE_FORM);
      if (!loss) return;
      this.#lostReason = { ...loss, lost_comment: loss.lost_comment || this.#lostReason.lost_comment };
      await this.#dialogs.during(this.#opened.save(statusChange('lost', [], this.#lostReason)));
    });
  }

  reopen(): Promise<void> {
    return this.#alone(async () => void (await this.#opened.save(statusChange('in progress', []))));
  }

  createLease(): Promise<void> {
    return this.#alone(async () => {
      await this.#readReserves();
      if (this.#opened.reservesState() === 'read') this.#openLease(reserveForLease(this.#opened.reserves()));
    });
  }

  #readReserves(): Promise<void> {
    return this.#dialogs.during(this.#opened.readReserves(), 'loading');
  }

  #suggestProposal(): Promise<boolean | undefined> {
    const { status, interest } = this.#opened.deal();
    return this.#dialogs.ask({
      title: 'attention_with_exclamation',
      message: status === 'win' ? 'add_proposal_after_win' : 'create_property_reserve_subtitle',
      params: { status: this.#texts.getTranslation(interest === 'buy' ? 'solded' : 'rented').toLowerCase() },
    });
  }

  async #addPropertyReserve(): Promise<void> {
    const params = { ...reserveParamsOf(this.#opened.deal(), this.#opened.contact()), proposal: true };
    if (!(await this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM_FORM))) return;
    this.#opened.historyChanged();
    await this.#readReserves();
  }

  #openLease(reserve: PropertyReserve | undefined): void {
    const start = leaseStart(this.#opened.deal(), this.#opened.contact(), reserve, this.#dates.style().timeZone);
    // The leases page opens the wizard, and shows the lease afterwards.
    void this.#navigation.push('leases-page', start);
  }

  async #alone(work: () => Promise<void>): Promise<void> {
    if (this.#busy || !this.#opened.canWrite()) return;
    this.#busy = true;
    try {
      await work();
    } finally {
      this.#busy = false;
    }
  }
}
