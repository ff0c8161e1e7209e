/*
 * Shows the contract list beside the open contract's details, or a message with a lock when access
 * is refused. A clicked row goes to the inherited open method, and the split page gets the details
 * template only while openCode is set. Closing and deleting both end in closeDetails. New
 * contracts come from a modal form, whose result goes to showCreated.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { AgreementsScreen } from '#leases/inputs/lists/agreements-screen';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { Contract } from '../contract';
import { ContractChanges } from '../contract-changes.service';
import { ContractDetailsComponent } from '../details/contract-details.component';
import { ContractRows } from './contract-rows';
import { ContractsListComponent } from './contracts-list.component';

/** The agency's contracts, beside the details of the open one. */
@Component({
  selector: 'contracts',
  imports: [
    ContractDetailsComponent,
    ContractsListComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    SplitPageComponent,
    TranslatePipe,
  ],
  template: `
    @if (refused()) {
      <page-header [title]="'contracts' | translate" />
      <item-empty-message icon="lock" message="not_permitted" />
    } @else {
      <split-page emptyMessage="contract_not_selected" [list]="list" [details]="openCode() ? details : undefined" />
    }
    <ng-template #list>
      <contracts-list
        [rows]="rows"
        [openCode]="openCode()"
        (clickOnItem)="open($event)"
        (createContract)="createContract()"
      />
    </ng-template>
    <ng-template #details>
      @defer (on immediate) {
        <contract-details
          [code]="openCode()"
          [contract]="row()"
          [openDocument]="!!openDocument()"
          (documentOpened)="screen.setParams(noRequests)"
          (contractDeleted)="closeDetails()"
          (closed)="closeDetails()"
        />
      }
    </ng-template>
  `,
})
export class ContractsPage extends AgreementsScreen<Contract> {
  readonly #navigation = inject(Navigation);
  /**
   * Passes a function instead of an instance, so new rows are built only if take calls it.
   */
  protected readonly rows = inject(LeftLists).take('contracts', () => new ContractRows());

  constructor() {
    super();
    // inject works only in an injection context, such as this constructor.
    this.follow(inject(ContractChanges));
    fetchAhead(() => [import('../details/contract-details.component')]);
  }

  protected async createContract(): Promise<void> {
    // The empty object holds no contract, so the form creates one instead of editing.
    const saved = await this.#navigation.openModal('ContractFormComponent', {}, LARGE_FORM);
    if (!saved) return;
    // The new contract may be missing in other lists.
    this.rows.showPlain();
    // Hands on the whole result, as its openDocument obliges the opener to open the document form.
    this.showCreated(saved, 'contract_created');
  }
}
