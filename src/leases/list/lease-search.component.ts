import { Component, inject, input, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { LeaseSummary } from '../lease';
import type { LeaseSearch } from '../lease-answers';
import { LeaseService } from '../lease.service';
import { LeaseListItemComponent } from './lease-list-item.component';
import { leasePage } from './lease-pages';
import { LeaseSearchHeaderComponent } from './lease-search-header.component';

/** Finds the lease that something is to be linked to, and closes with its row. */
@Component({
  selector: 'lease-search',
  imports: [
    ItemEmptyMessageComponent,
    LeaseListItemComponent,
    LeaseSearchHeaderComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'lease_search_title' | translate" />
    <lease-search-header
      listSearch
      (searchLeases)="onSearchLeases($event)"
      (cleared)="typed.set(undefined)"
      (hideSearch)="screen.close()"
    />
    <long-list
      failedText="leases_contracts_get_error"
      [label]="'leases' | translate"
      [rows]="leases"
      (opened)="screen.close($event)"
    >
      <lease-list-item *listRow="let lease of leases" [leaseContractItem]="lease" />
      <item-empty-message whenEmpty icon="search_off" message="lease_search_nothing" />
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    lease-search-header {
      margin: 12px 16px;
    }
  `,
})
export class LeaseSearchComponent {
  /** The landlord whose leases are offered, whatever is searched. */
  readonly owner_id = input<RecordKey>();
  readonly owner_type = input<string>();
  /** What is listed until somebody searches; it takes both. */
  readonly search_text = input<string>();
  readonly search_type = input<string>();
  readonly screen = inject<Screen<LeaseSummary>>(Screen);

  readonly #leases = inject(LeaseService);
  protected readonly typed = signal<LeaseSearch | undefined>(undefined);
  protected readonly leases = pagedList({
    question: (): LeaseSearch => {
      const [search_text, search_type] = [this.search_text(), this.search_type()];
      const first = search_text && search_type ? { search_text, search_type } : {};
      return { owner_id: this.owner_id()?.toString(), owner_type: this.owner_type(), ...(this.typed() ?? first) };
    },
    load: (text, search) => leasePage(text, (cursor, page) => this.#leases.searchLeases(search, cursor, page)),
  });

  protected onSearchLeases(search: LeaseSearch): void {
    if (search.search_text?.trim()) this.typed.set(search);
  }
}
