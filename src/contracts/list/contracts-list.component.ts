/*
 * Wraps the shared agreement list for contracts. The rows come from the parent and hold the list,
 * its totals and the search; the template passes them down and sends typed searches back to them.
 * Opening a row or asking for a new contract is only passed on as an output, so the parent decides
 * what happens next.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { CONTRACTS } from '#leases/inputs/lists/agreement-kind';
import { AgreementListComponent } from '#leases/inputs/lists/agreement-list.component';
import type { ListTotals } from '#leases/inputs/lists/list-totals.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { SmartListCatalog } from '#widgets/smart-lists/smart-list-catalog.service';
import type { Contract } from '../contract';
import { contractSmartLists } from '../contract-smart-lists';
import type { ContractRows } from './contract-rows';
import { ContractsListItemComponent } from './contracts-list-item.component';
import { ContractsSearchHeaderComponent } from './contracts-search-header.component';

/** The list of contracts with their total value. */
@Component({
  selector: 'contracts-list',
  imports: [AgreementListComponent, ContractsListItemComponent, ContractsSearchHeaderComponent, ListRowDirective],
  template: `
    <agreement-list
      #column
      [kind]="kind"
      [rows]="rows()"
      [openCode]="openCode()"
      [totals]="totals()"
      (opened)="clickOnItem.emit($event)"
      (created)="createContract.emit()"
      (listChosen)="column.showList($event)"
    >
      @if (column.toggleSearch()) {
        <contracts-search-header
          listSearch
          [(searchText)]="column.searchText"
          (searchContracts)="rows().onSearch($event, false)"
          (hideSearch)="column.hideSearch()"
        />
      }
      <contracts-list-item
        *listRow="let contract of rows().list"
        [contractItem]="contract"
        [showStatus]="!rows().showsUsual()"
      />
    </agreement-list>
  `,
  styles: ':host { display: block; min-block-size: 0 }',
})
export class ContractsListComponent {
  /**
   * Created by the parent, so the state of the list doesn't depend on this component staying on
   * the page.
   */
  readonly rows = input.required<ContractRows>();
  /** The code of the contract that is open beside the list. */
  readonly openCode = input<string>();
  readonly clickOnItem = output<Contract>();
  readonly createContract = output();

  protected readonly kind = CONTRACTS;
  /**
   * With a count of 0, or none yet, there are no totals to show. Otherwise the count also picks
   * the noun's key: 1 gives `contract`, 2 gives `contracts`. A total value that is still absent
   * counts as 0.
   */
  protected readonly totals = computed((): ListTotals | undefined => {
    const count = this.rows().list.count();
    const amounts = [{ name: 'total', value: this.rows().totals() ?? 0 }];
    return count ? { count, name: count > 1 ? 'contracts' : 'contract', amounts } : undefined;
  });

  constructor() {
    // `inject` needs an injection context, so this call can't move to a later event handler. The
    // catalog gets a function, which reads the lists when it is called.
    inject(SmartListCatalog).register('contracts', () => contractSmartLists);
  }
}
