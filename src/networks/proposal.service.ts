/*
 * Sends and reads partnership proposals, with one address per kind of item. Every request goes
 * through one helper that builds the address or fails for kinds without proposals. A successful
 * answer to a proposal also signals all open lists to read again, which works across screens
 * because the service is a single shared instance.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable, startWith, Subject, switchMap, tap, throwError } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import { LinkTargetType } from '#core/utils/enumerations';
import type { NetworkProposal, ProposalLists } from './network-proposal';

/** Partnership proposals on partners' properties and deals. Errors are passed on unchanged. */
@Injectable({ providedIn: 'root' })
export class ProposalService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);
  /**
   * Fires after each saved answer, whatever the item, so each follower reads its own list again.
   */
  readonly #answered = new Subject<void>();

  /** Only properties and deals have proposals on the server. */
  requestUrl(kind: LinkTargetType): string | undefined {
    if (kind === LinkTargetType.Property) return '/proposal/property/';
    return kind === LinkTargetType.Deal ? '/proposal/deal/' : undefined;
  }

  /**
   * The network travels in the body, not in the address.
   */
  createProposal(
    itemId: string,
    networkDatabase: string,
    kind: LinkTargetType,
    message: string,
  ): Observable<{ db_key: string }> {
    const proposal = { network_group_database: networkDatabase, message };
    return this.#at(kind, itemId, (address) =>
      this.#requests.new_record(address, JSON.stringify({ proposal }), 'db_key'),
    );
  }

  /** The proposals on one item, or on all items of the agency. */
  getProposals(kind: LinkTargetType, itemId = ''): Observable<ProposalLists> {
    return this.#at(kind, itemId, (address) => this.#requests.read<ProposalLists>(address));
  }

  /** Emits the current proposals, and again after the user has answered one. */
  followProposals(kind: LinkTargetType, itemId = ''): Observable<ProposalLists> {
    // The initial value triggers the first read without waiting for an answer. A newer read
    // cancels one still running, so an outdated list can't arrive last. A failed read ends the
    // stream.
    return this.#answered.pipe(
      startWith(undefined),
      switchMap(() => this.getProposals(kind, itemId)),
    );
  }

  /**
   * Takes just three fields from the proposal, so a caller may pass a whole one without sending
   * the rest.
   */
  updateProposal(
    itemId: string,
    { network_group_database, db_key, status }: Pick<NetworkProposal, 'network_group_database' | 'db_key' | 'status'>,
    kind: LinkTargetType,
  ): Observable<true> {
    // The signal is given only on success, and before the caller receives true.
    return this.#post(kind, itemId, { network_group_database, db_key, status }).pipe(
      tap(() => this.#answered.next()),
      map(() => true as const),
    );
  }

  #post<T>(kind: LinkTargetType, itemId: string, proposal: object): Observable<T> {
    return this.#at(kind, itemId, (address) => this.#requests.new_post<T>(address, JSON.stringify({ proposal })));
  }

  /**
   * Item "7" of a deal gives "/proposal/deal/7"; without an item the address ends in the slash and
   * stands for all items. For a contact nothing is sent, and the error comes through the
   * observable instead of being thrown at the caller.
   */
  #at<T>(kind: LinkTargetType, itemId: string, send: (address: string) => Observable<T>): Observable<T> {
    const path = this.requestUrl(kind);
    return path
      ? send(this.#api.apiUrl() + path + encodeURIComponent(itemId))
      : throwError(() => new Error('Contacts have no proposals'));
  }
}
