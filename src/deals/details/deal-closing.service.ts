import { computed, inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dates } from '#core/dates/dates.service';
import { type DialogChoice, Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE_FORM, SLIM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { mayWriteAgreements } from '#core/user/agreement-rights';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { addressLine } from '#properties/address-line';
import { likelyValue } from '../asked-price';
import { AskedPrices } from '../asked-prices.service';
import { preferredProperty } from '../data/release-rules';
import type { DealLoss } from '../pipelines/deal-lost-reason';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';
import { chooseWinning, finalityOf, type PropertyReserve } from '../property-reserve';
import { holds, mayChangeReserve, mayReserve, reserveParamsOf } from '../reserves/reserve-rules';
import { leaseStart, reserveForLease, standingProposal, statusChange } from './deal-progress';
import { OpenedDeal } from './opened-deal.service';
import { SoldProperty } from './sold-property.service';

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
  readonly #values = new ValueFormatPipe();
  readonly #prices = inject(AskedPrices);
  readonly #sold = inject(SoldProperty);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  /** The answer about a loss that the server has refused, to offer it again. */
  #refusedLoss: DealLoss | undefined;
  #busy = false;

  /** Agencies of the type "saas" have neither properties nor leases. */
  readonly #isSaas = computed(() => !hasProperties(getAccountType(this.#user()?.profile)));
  /** Whether a sale or rental lacks the proposal that names its property, and wasn't won with a reserve. */
  readonly lacksProposal = computed(
    () =>
      !this.#isSaas() &&
      mayReserve(this.#rules()) &&
      this.#opened.pipelineType() === 'default' &&
      ['buy', 'rent'].includes(this.#opened.deal().interest) &&
      this.#opened.reservesState() !== 'loading' &&
      !standingProposal(this.#opened.reserves()) &&
      !this.#opened.reserves().some(({ status }) => status === 'deal_win'),
  );

  /** Whether the user may write leases. */
  erpEnabled(): boolean {
    return mayWriteAgreements(this.#rules()) && !this.#isSaas();
  }

  /** Canceling any of the questions cancels the win. */
  win(): Promise<void> {
    return this.#alone(async () => {
      // Another user may have closed the deal, or changed its proposals, since the page opened.
      await Promise.all([this.#readDeal(), this.#readReserves()]);
      if (this.#opened.deal().status === 'lost') return;
      if (this.lacksProposal()) {
        const known = this.#reserveToPropose();
        const wanted = await this.#suggestProposal(known);
        if (wanted === undefined || (wanted && !(await this.#addPropertyReserve(known)))) return;
      }
      const { status, interest } = this.#opened.deal();
      if (status !== 'in progress') return;
      const value = await this.#chooseValue();
      if (value === undefined) return;
      const isChanged = value !== this.#opened.deal().value;
      const leases = this.erpEnabled() && interest !== 'buy' && this.#opened.pipelineType() !== 'cards';
      const withLease =
        leases &&
        (await this.#dialogs.ask({ title: 'create_lease_sugestion_title', message: 'would_like_create_lease' }));
      if (withLease === undefined) return;
      if ((leases || isChanged) && (await this.#hasLostProposal()))
        return this.#notices.error('deal_proposal_ended', { duration: 6000 });
      const change = statusChange('win', this.#opened.details()!.pipelines);
      const saving = this.#opened.save({ ...change, ...(isChanged && { value }) });
      if (!(await this.#dialogs.during(saving)) || (!withLease && interest !== 'buy')) return;
      // If there were several proposals, the server has now chosen one.
      await this.#readReserves();
      const reserve = reserveForLease(this.#opened.reserves());
      if (!withLease) return this.#sold.offerNewOwner(reserve, this.#opened.contact());
      this.#openLease(reserve);
    });
  }

  lose(): Promise<void> {
    return this.#alone(async () => {
      if (this.#opened.deal().status !== 'in progress') return;
      const reading = firstValueFrom(this.#reasons.getDealLostReasons('true')).catch(() => undefined);
      const [answer] = await Promise.all([this.#dialogs.during(reading, 'loading'), this.#readDeal()]);
      if (this.#opened.deal().status !== 'in progress') return;
      const dealsLostReasons = answer?.deals_lost_reasons;
      if (!dealsLostReasons) return this.#notices.error('deal_update_error');
      const params = { dealsLostReasons, typed: this.#refusedLoss };
      const loss = await this.#navigation.openModal('LostReasonFormComponent', params, SLIM_FORM);
      const reserve = reserveForLease(this.#opened.reserves());
      const saved = !loss || (await this.#dialogs.during(this.#opened.save(statusChange('lost', [], loss))));
      this.#refusedLoss = saved ? undefined : loss;
      if (!loss || !saved) return;
      await this.#showPaidCommissions();
      await this.#sold.offerLeaseEnd(reserve, this.#opened.contact());
    });
  }

  reopen(): Promise<void> {
    return this.#alone(async () => {
      const wasWon = this.#opened.deal().status === 'win';
      const saved = await this.#opened.save(statusChange('in progress', []));
      if (saved && wasWon) await this.#showPaidCommissions();
    });
  }

  createLease(): Promise<void> {
    return this.#alone(async () => {
      await this.#readReserves();
      if (this.#opened.reservesState() === 'read') this.#openLease(reserveForLease(this.#opened.reserves()));
    });
  }

  /**
   * The value at which the deal is won. If another one than the deal's is likelier, the user chooses: a discount that
   * deal and proposal agree on needs no question. Undefined if they cancel.
   */
  async #chooseValue(): Promise<number | undefined> {
    const { value, interest } = this.#opened.deal();
    const won = chooseWinning(this.#opened.reserves().filter(holds));
    if (!won) return value;
    const proposed = won.proposal ? won.value : 0;
    const reading = firstValueFrom(this.#prices.read({ ...won, finality: finalityOf(interest) }));
    const asked = await this.#dialogs.during(reading, 'loading');
    const likely = likelyValue(value, proposed, asked);
    if (likely === value) return value;
    const choice = (key: string, amount: number): DialogChoice<number> => ({
      value: amount,
      name: `${this.#texts.getTranslation(key)}: ${this.#values.transform(amount, 'currency')}`,
    });
    const choices = [
      choice('value_of_proposal', proposed),
      choice('price_of_property', asked),
      choice('value_of_deal', value),
    ].filter((one, i, all) => one.value && all.findIndex((other) => other.value === one.value) === i);
    // The deal may have no value yet, if it is a card.
    if (choices.length < 2) return likely;
    return this.#dialogs.choose(
      {
        title: 'deal_won_value',
        message: 'deal_won_value_message',
        list: [addressLine(won.property)].filter(Boolean),
        yes: 'continue',
      },
      choices,
      likely,
    );
  }

  /** Another user may have sold or rented the property while the question was open. */
  async #hasLostProposal(): Promise<boolean> {
    const proposal = standingProposal(this.#opened.reserves());
    if (proposal) await this.#readReserves();
    return !!proposal && !standingProposal(this.#opened.reserves());
  }

  /** The server cancels commissions when a deal is no longer won, except for those that were paid. */
  async #showPaidCommissions(): Promise<void> {
    await this.#readDeal();
    const paid = this.#opened.deal().commissions.filter(({ has_transaction }) => has_transaction);
    const money = (value: number): string => String(this.#values.transform(value, 'currency'));
    const list = paid.map(({ contact, value, paid_value = value }) => {
      const params = { paid: money(paid_value), value: money(value) };
      const amount = paid_value < value ? this.#texts.getTranslation('deal_commission_paid_part', params) : params.paid;
      return `${contact?.name ?? ''}: ${amount}`;
    });
    if (list.length) await this.#dialogs.alert('deal_commissions_paid', 'deal_commissions_paid_message', { list });
  }

  #readDeal(): Promise<boolean> {
    return this.#dialogs.during(this.#opened.readAgain(), 'loading');
  }

  #readReserves(): Promise<void> {
    return this.#dialogs.during(this.#opened.readReserves(), 'loading');
  }

  /** The latest reserve that can become the proposal, or expired proposal that the user may extend. */
  #reserveToPropose(): PropertyReserve | undefined {
    const own = this.#opened.reserves().filter((one) => mayChangeReserve(this.#rules(), this.#user()?.uid, one));
    return own.findLast(holds) ?? own.findLast(({ proposal, status }) => proposal && status === 'expired');
  }

  #suggestProposal(known: PropertyReserve | undefined): Promise<boolean | undefined> {
    const { status, interest } = this.#opened.deal();
    const open = known?.status === 'expired' ? 'extend_proposal_before_win' : 'create_property_reserve_subtitle';
    return this.#dialogs.ask({
      title: 'attention_with_exclamation',
      message: status === 'win' ? 'add_proposal_after_win' : open,
      params: { status: this.#texts.getTranslation(interest === 'buy' ? 'solded' : 'rented').toLowerCase() },
    });
  }

  /** Resolves with whether the deal has its proposal now. */
  async #addPropertyReserve(known: PropertyReserve | undefined): Promise<boolean> {
    const deal = this.#opened.deal();
    const start = known ? { reserveId: known.db_id! } : { property: preferredProperty(deal.visits) };
    const params = { ...reserveParamsOf(deal, this.#opened.contact()), proposal: true, ...start };
    if (!(await this.#navigation.openModal('PropertyReserveFormComponent', params, SLIM_FORM))) return false;
    this.#opened.historyChanged();
    await this.#readReserves();
    return !this.lacksProposal();
  }

  #openLease(reserve: PropertyReserve | undefined): void {
    const start = leaseStart(this.#opened.deal(), this.#opened.contact(), reserve, this.#dates.style().timeZone);
    // For a contact, the leases page opens the wizard, and shows the lease afterwards.
    if (start.dealContact) void this.#navigation.push('leases-page', start);
    else void this.#navigation.openModal('LeaseFormComponent', start, LARGE_FORM);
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
