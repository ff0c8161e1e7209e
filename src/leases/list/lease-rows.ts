/*
 * Connects the shared agreement rows to the lease requests. The constructor gives the base class
 * the stored choice, the usual list, the known lists and the error text; read turns each of its
 * questions into one of three requests, and leasePage shapes the answer.
 */
import { inject } from '@angular/core';
import type { Observable } from 'rxjs';
import { textChoice } from '#core/choices/local-choices';
import { LEASES } from '../inputs/lists/agreement-kind';
import { AgreementRows, type AgreementsPage, type AgreementsQuestion } from '../inputs/lists/agreement-rows';
import type { LeaseSummary } from '../lease';
import type { LeaseList, LeaseSearch } from '../lease-answers';
import { leaseSmartLists, rangedLeaseLists } from '../lease-smart-lists';
import { LeaseService } from '../lease.service';
import { leasePage } from './lease-pages';

/**
 * Shared with the list component, which clears it when the user leaves for the calendar.
 */
export const leaseSmartFilter = textChoice('lease_smart_filter', 'agency');
const USUAL_LIST = 'actives_except_vacation_rental';

export type LeaseTotals = Omit<LeaseList, 'leases' | 'cursor'>;

/** The rows of the leases page, from a smart list or a search. */
export class LeaseRows extends AgreementRows<LeaseSummary, LeaseSearch, LeaseTotals> {
  readonly #leases = inject(LeaseService);

  constructor() {
    super({
      choice: leaseSmartFilter,
      usual: USUAL_LIST,
      all: leaseSmartLists,
      ranged: rangedLeaseLists,
      failed: LEASES.failed,
    });
  }

  /**
   * The text is the paged list's own cursor. leasePage takes it apart into the cursor and page
   * number that the requests below need.
   */
  protected override read(
    { smartList, search, range: { start, end } }: AgreementsQuestion<LeaseSearch>,
    text: string,
  ): Observable<AgreementsPage<LeaseSummary, LeaseTotals>> {
    return leasePage(text, (cursor, page) => {
      // A smart list wins over a search, and it is the only case that uses the range. With
      // neither, the plain contracts are read.
      if (smartList) return this.#leases.searchLeasesBySmartList(smartList, start, end, cursor, page);
      return search ? this.#leases.searchLeases(search, cursor, page) : this.#leases.getContracts(cursor, page);
    });
  }
}
