import { computed, effect, inject, type Signal, untracked } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { catchError, defaultIfEmpty, of } from 'rxjs';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { Dates } from '#core/dates/dates.service';
import { NoticeService } from '#core/notices/notice.service';
import { toQueryText } from '#core/requests/query-text';
import { CurrentUserService } from '#core/user/current-user.service';
import { PropertyCalendarService } from '#properties/property-calendar.service';
import { isSettled, type PropertyReserve, type PropertyToReserve } from '../property-reserve';
import { PropertyReserveService } from '../property-reserve.service';
import { clashes, mayChangeReserve, unavailableDays } from './reserve-rules';

/** What the form was opened with. */
interface Given {
  property: Signal<PropertyToReserve | undefined>;
  dealId: Signal<string | undefined>;
  /** The stored reserve that is edited. */
  stored: Signal<PropertyReserve | undefined>;
}

/**
 * Finds conflicts of a reserve while it is edited. If a request fails, there is no warning, but the server still
 * checks. Create it in an injection context.
 */
export class ReserveClashes {
  readonly #reserves = inject(PropertyReserveService);
  readonly #calendar = inject(PropertyCalendarService);
  readonly #dates = inject(Dates);
  readonly #user = inject(CurrentUserService).user;
  readonly #rules = inject(PermissionStoreService).rules;
  readonly #reserve: Signal<PropertyReserve>;
  readonly #given: Given;

  constructor(reserve: Signal<PropertyReserve>, given: Given) {
    this.#reserve = reserve;
    this.#given = given;
    const notices = inject(NoticeService);
    effect(() => {
      const isRead = this.#items.value().length && !this.#ofContact.isLoading();
      if (isRead && untracked(this.periodTaken)) notices.error('reserve_date_exists');
    });
  }

  readonly #property = computed(() => this.#reserve().property_id ?? undefined);
  /** Active proposals are looked up for a new reserve, and for a property that the user chooses later. */
  readonly #chosenProperty = computed(() =>
    this.#property() === this.#given.stored()?.property_id ? undefined : this.#property(),
  );
  /** With a given property or a stored reserve, only a deal that the user links is checked. */
  readonly #deal = computed(() => {
    const { deal_id } = this.#reserve();
    const { property, dealId, stored } = this.#given;
    const isGiven = stored() ? deal_id === stored()!.deal_id : property() && deal_id === dealId();
    return isGiven ? undefined : deal_id || undefined;
  });
  readonly #contactQuery = computed(() => {
    const { contact_type, contact_id, property_id } = this.#reserve();
    return contact_id && property_id ? toQueryText({ contact_type, contact_id, property_id }) : undefined;
  });

  readonly #items = rxResource({
    params: this.#property,
    stream: ({ params }) =>
      this.#calendar.getPropertyCalendarItems(params, 'property_reserve', true).pipe(catchError(() => of([]))),
    defaultValue: [],
  });
  readonly #ofContact = rxResource({
    params: this.#contactQuery,
    stream: ({ params }) => this.#reserves.getReserveList(params).pipe(catchError(() => of([]))),
    defaultValue: [],
  });
  readonly #onProperty = this.#activeProposal(this.#chosenProperty);
  readonly #onDeal = this.#activeProposal(this.#deal);

  /** The contact's other reserves of this property. A proposal or an ended reserve can't become this proposal. */
  readonly #contactsOthers = computed(() => {
    const { db_id, proposal } = this.#reserve();
    return this.#ofContact
      .value()
      .filter((other) => other.db_id !== db_id && !(proposal && (other.proposal || isSettled(other))));
  });
  /**
   * The reserve of this property that the contact already has. Another user's reserve can't become the proposal, so it
   * isn't offered.
   */
  readonly found = computed(() => {
    const { proposal } = this.#reserve();
    return this.#contactsOthers().findLast((other) => !proposal || this.#canBecomeProposal(other));
  });

  /**
   * Days of the property's other reserves. A proposal can be for the same days as a reserve of its contact that can't
   * become the proposal.
   */
  readonly unavailableDates = computed(() => {
    const exempt = this.#reserve().proposal
      ? this.#contactsOthers().filter((other) => !this.#canBecomeProposal(other))
      : [];
    const keys = [this.#reserve(), ...exempt].map(({ db_id }) => String(db_id));
    const others = this.#items.value().filter(({ db_id }) => !keys.includes(String(db_id)));
    return unavailableDays(others, this.#dates.style().timeZone);
  });

  readonly activeProposalMessage = computed(() => {
    const onProperty = this.#onProperty();
    const { db_id, vacation_rental } = this.#given.property() ?? {};
    const isHolidayHome = vacation_rental && Number(db_id) === this.#reserve().property_id;
    if (onProperty && !(onProperty.finality === 'rent' && isHolidayHome)) return 'property_active_proposals';
    return this.#onDeal() ? 'deal_active_proposals' : '';
  });

  readonly periodTaken = computed(() =>
    clashes(this.#reserve(), this.unavailableDates(), this.#dates.style().timeZone),
  );

  mayEdit(reserve: PropertyReserve): boolean {
    return !isSettled(reserve) && mayChangeReserve(this.#rules(), this.#user()?.uid, reserve);
  }

  /** A stored proposal has a record of its own. */
  #canBecomeProposal(reserve: PropertyReserve): boolean {
    return !this.#reserve().db_id && this.mayEdit(reserve);
  }

  #activeProposal(key: Signal<string | number | undefined>): Signal<PropertyReserve | undefined> {
    const asked = rxResource({
      params: key,
      stream: ({ params }) => this.#reserves.checkProposalsExists(params).pipe(defaultIfEmpty(undefined)),
    });
    return computed(() => (asked.value()?.db_id === this.#reserve().db_id ? undefined : asked.value()));
  }
}
