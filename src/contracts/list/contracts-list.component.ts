import { Component, computed, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { agreementRights } from '#leases/inputs/cards/agreement-rights';
import { ListRangeComponent } from '#leases/inputs/cards/list-range.component';
import { ListTotalsComponent } from '#leases/inputs/cards/list-totals.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { SmartListCatalog } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import type { Contract } from '../contract';
import { ContractSmartListEnum, contractSmartLists } from '../contract-smart-lists';
import type { ContractRows } from './contract-rows';
import { ContractsListItemComponent } from './contracts-list-item.component';
import { ContractsSearchHeaderComponent } from './contracts-search-header.component';

const NEW_CONTRACT = [{ name: 'contract', icon: 'assignment' }];

/** The column of the contracts: which ones, their rows, and what they come to. */
@Component({
  selector: 'contracts-list',
  imports: [
    AddButtonComponent,
    ContractsListItemComponent,
    ContractsSearchHeaderComponent,
    ItemEmptyMessageComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRangeComponent,
    ListRowDirective,
    ListTotalsComponent,
    LongListComponent,
    SmartListComponent,
    TranslatePipe,
  ],
  templateUrl: './contracts-list.component.html',
  styles: `
    :host {
      display: block;
      min-block-size: 0;
    }
    [over] {
      block-size: 100%;
    }
    .with-footer {
      --add-button-lift: 56px;
    }
  `,
})
export class ContractsListComponent {
  readonly rows = input.required<ContractRows>();
  /** The contract that is open beside the list. */
  readonly openCode = input<string>();
  readonly clickOnItem = output<Contract>();
  readonly createContract = output();

  readonly #rights = agreementRights();
  protected readonly choosing = signal(false);
  protected readonly toggleSearch = linkedSignal(() => !!untracked(this.rows().search));
  protected readonly searchText = linkedSignal(() => this.rows().search()?.search_text ?? '');
  protected readonly addOptions = computed(() => (this.#rights.write() ? NEW_CONTRACT : []));
  protected readonly showStatus = computed(() => this.rows().selectedSmartList() !== ContractSmartListEnum.actives);
  protected readonly title = computed(() => (this.showStatus() && this.rows().selectedSmartList()) || 'contracts');
  protected readonly openRow = computed(() => {
    const shown = this.rows().list.rows();
    return shown.find(({ code }) => code === this.openCode())?.db_id ?? undefined;
  });

  constructor() {
    inject(SmartListCatalog).register('contracts', () => contractSmartLists);
  }

  protected onSmartListSelected(filter: string): void {
    this.choosing.set(false);
    this.toggleSearch.set(false);
    this.rows().onSmartListSelected(filter);
  }

  protected dropSearch(): void {
    this.searchText.set('');
    if (this.rows().search()) this.rows().showUsual();
  }
}
