/*
 * Feeds the shared agreement list with contracts. The constructor tells the base class which smart
 * lists exist and which is usual, and `read` turns the current question into one service call,
 * whose reply becomes a page of rows plus the total value.
 */
import { inject } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { textChoice } from '#core/choices/local-choices';
import { CONTRACTS } from '#leases/inputs/lists/agreement-kind';
import { AgreementRows, type AgreementsPage, type AgreementsQuestion } from '#leases/inputs/lists/agreement-rows';
import type { Contract, ContractListReply, ContractSearchParams } from '../contract';
import { ContractSmartListEnum, contractSmartLists, rangedContractLists } from '../contract-smart-lists';
import { ContractService } from '../contract.service';
import { contractPage } from './contract-pages';

/** The listed contracts. `totals` is their total value. */
export class ContractRows extends AgreementRows<Contract, ContractSearchParams, number> {
  readonly #contracts = inject(ContractService);

  constructor() {
    super({
      choice: textChoice('contract_smart_filter', 'agency'),
      usual: ContractSmartListEnum.actives,
      all: contractSmartLists,
      ranged: rangedContractLists,
      failed: CONTRACTS.failed,
    });
  }

  /** Each choice begins with the default range, also that of the list that is already shown. */
  override onSmartListSelected(filter: string): void {
    // Has to come first, so that the base class handles the choice with the old range already
    // forgotten.
    this.forgetRange();
    super.onSmartListSelected(filter);
  }

  protected override read(
    { smartList, search, range }: AgreementsQuestion<ContractSearchParams>,
    cursor: string,
  ): Observable<AgreementsPage<Contract, number>> {
    // `getContracts` takes no cursor, so it can only give a first page. Without a smart list, an
    // empty cursor calls it, and a later page with a cursor is read from the `actives` list
    // instead.
    const ofList = (): Observable<ContractListReply> =>
      smartList || cursor
        ? this.#contracts.searchBySmartList(smartList ?? ContractSmartListEnum.actives, range.start, range.end, cursor)
        : this.#contracts.getContracts();
    // A search takes precedence over the smart list, and the date range isn't sent with it.
    const reply = search ? this.#contracts.searchContracts(search, cursor) : ofList();
    return reply.pipe(map((read) => ({ ...contractPage(read), totals: read.value_total ?? 0 })));
  }
}
