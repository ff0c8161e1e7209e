/*
 * Links records to the draft in two stages: the lease or deal first, then the owners, charges and
 * rent of the property. Each stage has its own request slot, so a new agreement doesn't cancel the
 * reading of a property. Choices by the user go through `draft.change`, while values that follow
 * from a link go through `draft.follow` and don't count as edits. Replies arrive while the user
 * may be typing, so they are merged into the current draft and don't replace it.
 */
import { computed, inject, Injectable } from '@angular/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE, LARGE_FORM, MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { queryPair } from '#core/requests/query-text';
import type { Deal } from '#deals/deal';
import { DealService } from '#deals/deal.service';
import { PropertyReserveService } from '#deals/property-reserve.service';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import { PropertiesService } from '#properties/properties.service';
import { LatestAnswer } from '#core/requests/latest-answer';
import { editedOver } from '#core/utils/edited-over';
import type { CfAnalysis } from '../../analysis';
import type { Lease, LeaseProperty, LeaseSummary } from '../../lease';
import { LeaseService } from '../../lease.service';
import { AnalysisDraft } from './analysis-draft.service';
import { chargesOf, propertyLink, termsOfDeal } from './analysis-rules';
import { addLeaseSuitors } from './suitors';

/** Links a lease or deal and a property to the analysis, and takes over their applicants and values. */
@Injectable()
export class AnalysisLinks {
  readonly #draft = inject(AnalysisDraft);
  readonly #leases = inject(LeaseService);
  readonly #deals = inject(DealService);
  readonly #reserves = inject(PropertyReserveService);
  readonly #properties = inject(PropertiesService);
  readonly #picker = inject(PropertyPicker);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  /** Replacing or removing a link cancels its request. */
  readonly #agreement = new LatestAnswer();
  readonly #values = new LatestAnswer();

  readonly pending = computed(() => this.#agreement.pending() || this.#values.pending());

  /** Resolves when all linked records have been read. */
  async settled(): Promise<void> {
    // The order matters: the reply for a deal starts the reading of the property, so waiting for
    // the values first could miss that request.
    await this.#agreement.settled();
    await this.#values.settled();
  }

  async searchLease(): Promise<void> {
    const row = await this.#navigation.openModal('LeaseSearch', { search_text: 'all', search_type: 'status' }, MEDIUM);
    if (!row) return;
    // An analysis has one agreement, so choosing a lease drops the deal. This call also marks the
    // draft as edited, which the `follow` calls below don't.
    this.#draft.change({ deal: null });
    this.#linkLease(row);
    this.#agreement.ask({
      ask: () => this.#leases.getLeaseByCode(row.code!),
      // The applicants are added to the list as it is when the reply arrives, so those added
      // meanwhile stay.
      take: (lease) => this.#draft.follow(({ suitors }) => ({ suitors: addLeaseSuitors(suitors, lease) })),
    });
    this.#setValues();
  }

  setLease(lease: Lease): void {
    this.#linkLease(lease);
    // The whole lease is at hand here, so its charges are taken directly and nothing is requested.
    const charges = lease.property && chargesOf(lease.property);
    this.#draft.follow(({ suitors }) => ({ ...charges, suitors: addLeaseSuitors(suitors, lease) }));
  }

  async searchDeal(): Promise<void> {
    const deal = await this.#navigation.openModal('DealSearchComponent', {}, MEDIUM);
    if (!deal) return;
    this.#draft.change({ lease: null });
    // The name is missing if the user may not see the contact.
    if (deal.contact?.name) this.#draft.addContacts([deal.contact]);
    // Without an active reserve, the empty fallback leaves the draft's values as they are.
    this.#linkDeal(deal, ['active'], {});
  }

  setDeal(deal: Deal): void {
    // Without a matching reserve, the deal's value becomes the rent: a deal of 1500 proposes 1500,
    // one without a value 0.
    this.#linkDeal(deal, ['active', 'accepted'], { lease_value: deal.value || 0 });
  }

  /** Takes the terms of the first reserve in one of the states `stands`, or else `otherwise`. */
  #linkDeal({ db_id, db_key, title }: Deal, stands: readonly string[], otherwise: Partial<CfAnalysis>): void {
    const deal_key = String(db_id ?? db_key);
    this.#draft.follow({ deal: { deal_key, title } });
    // Taken after the deal is linked, so that `editedOver` can compare the draft at the time of
    // the request with the draft at the time of the reply.
    const asked = this.#draft.analysis();
    this.#agreement.ask({
      ask: () => this.#reserves.getReserveList(queryPair('deal_id', deal_key)),
      take: (reserves) => {
        const terms = termsOfDeal(reserves, stands) ?? otherwise;
        this.#draft.follow((now) => editedOver(now, asked, terms));
        // Must follow the terms: `#suggestRent` fills in a rent only where they have left none.
        this.#setValues();
      },
      fail: () => this.#notices.error('analysis_reserves_error', { duration: 6000 }),
    });
  }

  async searchProperty(): Promise<void> {
    const row = await this.#picker.pickOne({ showFilter: true, propertySearchType: 'properties' });
    if (!row) return;
    // Search results lack the owners.
    const property = propertyLink({ ...row, owners: undefined });
    // A row without an asking rent, or with 0, keeps the present rent.
    this.#draft.change({ property, ...(row.rental_value && { lease_value: row.rental_value }) });
    this.#setValues();
  }

  async addOwners(): Promise<void> {
    // Requires a linked property.
    const { _id, db_id: dbId, code } = this.#draft.analysis().property!;
    const saved = await this.#navigation.openModal('property/edit', { _id, form_type: 'edit', dbId, code }, LARGE_FORM);
    if (saved) this.#draft.follow({ property: propertyLink(saved) });
  }

  removeAgreement(): void {
    // Otherwise a late reply could bring back terms of the removed deal. Applicants and values
    // already taken over stay.
    this.#agreement.cancel();
    this.#draft.change({ lease: null, deal: null });
  }

  removeProperty(): void {
    this.#values.cancel();
    this.#draft.change({ property: null });
  }

  async openProperty(): Promise<void> {
    const { code } = this.#draft.analysis().property!;
    await this.#navigation.openModal('property/show', { code }, LARGE);
  }

  #linkLease({ db_id, code, source, value, property }: Lease | LeaseSummary): void {
    const title = `${this.#texts.getTranslation('lease')} ${code}`;
    this.#draft.follow({
      lease: { db_id: String(db_id), code: code!, title, source },
      lease_value: value,
      ...(property && { property: propertyLink(property) }),
    });
  }

  /** Reads the owners and charges of the linked property. */
  #setValues(): void {
    const asked = this.#draft.analysis();
    const linked = asked.property;
    if (!linked) return;
    this.#values.ask({
      ask: () => this.#properties.getProperty(null, linked.code, linked.db_id),
      take: ({ property }) => {
        // The address from the link wins over the one just read, while the owners and charges come
        // from the reply.
        const read = { property: { ...propertyLink(property), address: linked.address }, ...chargesOf(property) };
        this.#draft.follow((now) => editedOver(now, asked, read));
        this.#suggestRent(property);
      },
    });
  }

  /** Fills in a missing rent: the deal's value, else the property's asking rent. */
  #suggestRent({ rental_value }: LeaseProperty): void {
    // Looks at the rent again when it runs, so one typed while the deal was being read stays. With
    // none typed, a deal value of 0 and an asking rent of 1800 give 1800.
    const suggest = (rent?: number | null): void =>
      this.#draft.follow(({ lease_value }) => ({ lease_value: lease_value || rent || 0 }));
    const { deal, lease_value } = this.#draft.analysis();
    if (!deal || lease_value) return suggest(rental_value);
    // Uses the same slot as the property, so removing the property cancels this request too.
    this.#values.ask({
      ask: () => this.#deals.getDeal(deal.deal_key),
      take: ({ deal: details }) => suggest(details.deal.value || rental_value),
    });
  }
}
