import { Component, computed, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { Contract, ContractSearchParams } from '../contract';
import { ContractService } from '../contract.service';
import { contractPage } from './contract-pages';
import { ContractsListItemComponent } from './contracts-list-item.component';
import { ContractsSearchHeaderComponent } from './contracts-search-header.component';

/** Finds the contract that something is to be linked to, and closes with its row. */
@Component({
  selector: 'contract-search',
  imports: [
    ContractsListItemComponent,
    ContractsSearchHeaderComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'contract_search_title' | translate" />
    <contracts-search-header
      (searchContracts)="typed.set($event)"
      (cleared)="typed.set(undefined)"
      (hideSearch)="screen.close()"
    />
    <long-list
      failedText="contracts_get_error"
      [label]="'contracts' | translate"
      [rows]="contractItens"
      (opened)="screen.close($event)"
    >
      <contracts-list-item *listRow="let contract of contractItens" [contractItem]="contract" [showStatus]="true" />
      <item-empty-message whenEmpty icon="search_off" message="contract_search_nothing" />
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    contracts-search-header {
      margin: 12px 16px;
    }
  `,
})
export class ContractSearchComponent {
  /** The customer whose contracts are offered, whatever is searched. */
  readonly contactId = input<RecordKey>();
  readonly contactType = input<string>();
  /** What is listed until somebody searches; it takes both. */
  readonly searchText = input<string>();
  readonly searchType = input<string>();
  readonly screen = inject<Screen<Contract>>(Screen);

  readonly #contracts = inject(ContractService);
  protected readonly typed = signal<ContractSearchParams | undefined>(undefined);
  readonly #contractSearchParams = computed((): ContractSearchParams => {
    const [search_text, search_type] = [this.searchText(), this.searchType()];
    const search = this.typed() ?? (search_text && search_type ? { search_text, search_type } : {});
    return { ...search, contact_id: this.contactId()?.toString(), contact_type: this.contactType() };
  });
  protected readonly contractItens = pagedList({
    question: this.#contractSearchParams,
    load: (cursor, search) => this.#contracts.searchContracts(search, cursor).pipe(map(contractPage)),
  });
}
