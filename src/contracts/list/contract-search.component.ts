/*
 * Lets the user pick one contract in a screen of its own. The preset search, the typed one and the
 * customer limit are combined into one computed question, from which the paged list loads its
 * rows. Picking a row closes the screen with that contract, while hiding the search closes it
 * without a result.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { map, tap } from 'rxjs';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { CONTRACTS } from '#leases/inputs/lists/agreement-kind';
import { AgreementPickerComponent } from '#leases/inputs/lists/agreement-picker.component';
import { PickerText } from '#leases/inputs/lists/picker-text';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { pagedList } from '#widgets/lists/paged-list';
import type { Contract, ContractSearchParams } from '../contract';
import { ContractService } from '../contract.service';
import { contractPage } from './contract-pages';
import { ContractsListItemComponent } from './contracts-list-item.component';
import { ContractsSearchHeaderComponent } from './contracts-search-header.component';

/** Searches for a contract to link. Closes with the chosen row. */
@Component({
  selector: 'contract-search',
  imports: [AgreementPickerComponent, ContractsListItemComponent, ContractsSearchHeaderComponent, ListRowDirective],
  template: `
    <agreement-picker [kind]="kind" [rows]="contractItens" (picked)="screen.close($event)">
      <contracts-search-header
        [(searchText)]="text.value"
        (searchContracts)="typed.set($event)"
        (hideSearch)="screen.close()"
      />
      <contracts-list-item *listRow="let contract of contractItens" [contractItem]="contract" [showStatus]="true" />
    </agreement-picker>
  `,
  styles: ':host { display: block; min-block-size: 0; block-size: 100% }',
})
export class ContractSearchComponent {
  /** Limits every search to this customer. */
  readonly contactId = input<RecordKey>();
  /**
   * Sent along with `contactId` in every search, whether preset or typed.
   */
  readonly contactType = input<string>();
  /** The search before the user types one. Both are required. */
  readonly searchText = input<string>();
  readonly searchType = input<string>();
  readonly screen = inject<Screen<Contract>>(Screen);

  readonly #contracts = inject(ContractService);
  readonly #notices = inject(NoticeService);
  protected readonly kind = CONTRACTS;
  protected readonly text = new PickerText();
  /**
   * Undefined until the user searches. From then on it replaces the preset search as a whole, not
   * field by field.
   */
  protected readonly typed = signal<ContractSearchParams | undefined>(undefined);
  /**
   * A preset text without a type, or the reverse, is ignored, which leaves a search by customer
   * alone. The customer's fields are spread last, so a typed search can't lift that limit. Without
   * a `contactId` the field stays undefined instead of becoming text.
   */
  readonly #contractSearchParams = computed((): ContractSearchParams => {
    const [search_text, search_type] = [this.searchText(), this.searchType()];
    const search = this.typed() ?? (search_text && search_type ? { search_text, search_type } : {});
    return { ...search, contact_id: this.contactId()?.toString(), contact_type: this.contactType() };
  });
  protected readonly contractItens = pagedList({
    question: this.#contractSearchParams,
    keepsRows: true,
    // Runs for each page with the cursor of the one before. `typed` is read when the load starts,
    // so `follow` gets the search as it was then, or undefined while the preset applies. `tap`
    // only shows the notice: the error still travels on to the paged list.
    load: (cursor, search) =>
      this.#contracts
        .searchContracts(search, cursor)
        .pipe(
          map(contractPage),
          this.text.follow(cursor, this.typed()),
          tap({ error: () => this.#notices.error(CONTRACTS.failed) }),
        ),
  });
}
