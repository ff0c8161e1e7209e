/*
 * Gathers what a new or stored lease needs and passes one finished lease to the draft. Nothing
 * runs until the observable from `open` is subscribed to. The draft is then filled once, after
 * both the agency's parameters and the deal's values have arrived, so an error in the parameters
 * leaves it untouched.
 */
import { inject, Injectable } from '@angular/core';
import { catchError, forkJoin, map, type Observable, of } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { ParametersService } from '#core/agency/parameters.service';
import { NoticeService } from '#core/notices/notice.service';
import { PropertiesService } from '#properties/properties.service';
import { toParty } from '../inputs/parties/parties';
import { PartyContacts } from '../inputs/parties/party-contacts.service';
import type { Lease } from '../lease';
import type { LeaseFromDeal } from '../names';
import { LeaseDraft } from './lease-draft.service';
import { type DealValues, newLease, toEdit, withDeal } from './opening';

/** Loads what the wizard needs and fills the draft. */
@Injectable()
export class LeaseOpening {
  readonly #draft = inject(LeaseDraft);
  readonly #parameters = inject(ParametersService);
  readonly #properties = inject(PropertiesService);
  readonly #people = inject(PartyContacts);
  readonly #notices = inject(NoticeService);

  open(stored: Lease | undefined, params: LeaseFromDeal): Observable<void> {
    // A stored lease takes precedence over the deal, and a deal value of 0 counts as no deal.
    // `of(undefined)` is needed because `forkJoin` emits nothing if one source completes without a
    // value.
    return forkJoin({
      parameters: this.#parameters.getParameters(),
      deal: !stored && params.dealValue ? this.#dealValues(params, params.dealValue) : of(undefined),
    }).pipe(map(({ parameters, deal }) => this.#fillDraft(parameters, stored, deal)));
  }

  #fillDraft({ rental = {}, codes = [] }: AgencyParameters, stored?: Lease, deal?: DealValues): void {
    this.#draft.rentalParams.set(rental);
    // True only if a rule for leases exists and doesn't generate its codes itself; without such a
    // rule it is false.
    this.#draft.typesCode.set(codes.some((rule) => rule.code_type === 'lease' && !rule.auto_generate));
    const lease = stored ? toEdit(stored) : newLease(rental, this.#draft.today());
    this.#draft.open(deal ? withDeal(lease, deal, rental) : lease);
  }

  /** Leaves out a contact or property that can't be read; the user then chooses one. */
  #dealValues(params: LeaseFromDeal, dealValue: number): Observable<DealValues> {
    const { dealContact, propertyReserve } = params;
    const reserved = propertyReserve?.property;
    // The catch belongs to the property request alone, so that its failure doesn't discard the
    // contact too.
    return forkJoin({
      contact: dealContact ? this.#people.read(dealContact) : of(undefined),
      opened: reserved
        ? this.#properties.getProperty(null, reserved.code, reserved.db_id).pipe(catchError(() => of(undefined)))
        : of(undefined),
    }).pipe(
      map(({ contact, opened }) => {
        if ((dealContact && !contact) || (reserved && !opened))
          this.#notices.error('lease_deal_values_incomplete', { duration: 8000 });
        // `||` also replaces a reserve value of 0: with a deal value of 1200, the result is 1200.
        return {
          value: propertyReserve?.value || dealValue,
          booksCommission: params.dealBooksCommission,
          property: opened?.property,
          tenant: contact && toParty(contact),
          reserve_id: propertyReserve?.db_id,
          guarantee: propertyReserve?.guarantee,
          startDate: params.dealStartDate,
          endDate: params.dealEndDate,
          duration: params.dealDuration,
        };
      }),
    );
  }
}
