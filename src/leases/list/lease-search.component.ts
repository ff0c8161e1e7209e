/*
 * Lets the user search the leases and closes its screen with the row picked. The question for the
 * paged list is built from the inputs and the typed search: a typed search replaces the initial
 * one, and clearing it brings the initial one back. Each page is requested through leasePage.
 * Hiding the search closes the screen without a row.
 */
import { Component, inject, input, signal } from '@angular/core';
import { tap } from 'rxjs';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { pagedList } from '#widgets/lists/paged-list';
import { LEASES } from '../inputs/lists/agreement-kind';
import { AgreementPickerComponent } from '../inputs/lists/agreement-picker.component';
import { PickerText } from '../inputs/lists/picker-text';
import type { LeaseSummary } from '../lease';
import type { LeaseSearch } from '../lease-answers';
import { LeaseService } from '../lease.service';
import { LeaseListItemComponent } from './lease-list-item.component';
import { leasePage } from './lease-pages';
import { LeaseSearchHeaderComponent } from './lease-search-header.component';

/** A search for the lease to link to another record. Closes with the chosen row. */
@Component({
  selector: 'lease-search',
  imports: [AgreementPickerComponent, LeaseListItemComponent, LeaseSearchHeaderComponent, ListRowDirective],
  template: `
    <agreement-picker [kind]="kind" [rows]="leases" (picked)="screen.close($event)">
      <lease-search-header
        [(searchText)]="text.value"
        (searchLeases)="typed.set($event)"
        (cleared)="typed.set(undefined)"
        (hideSearch)="screen.close()"
      />
      <lease-list-item *listRow="let lease of leases" [leaseContractItem]="lease" />
    </agreement-picker>
  `,
  styles: ':host { display: block; min-block-size: 0; block-size: 100% }',
})
export class LeaseSearchComponent {
  /** Restricts every search to the leases of this landlord. */
  readonly owner_id = input<RecordKey>();
  /**
   * Sent together with owner_id in the question, whether or not the user has typed.
   */
  readonly owner_type = input<string>();
  /** The search until the user types one. Needs both inputs. */
  readonly search_text = input<string>();
  readonly search_type = input<string>();
  readonly screen = inject<Screen<LeaseSummary>>(Screen);

  readonly #leases = inject(LeaseService);
  readonly #notices = inject(NoticeService);
  protected readonly kind = LEASES;
  protected readonly text = new PickerText();
  /**
   * Undefined until the user searches and again after clearing, which makes the question fall back
   * to the inputs.
   */
  protected readonly typed = signal<LeaseSearch | undefined>(undefined);
  protected readonly leases = pagedList({
    keepsRows: true,
    // The owner stays in the question whatever is typed. With owner_id 7 and the initial search
    // 'Ana' in 'tenants.fullname', the question holds owner_id '7' and that text and type; typing
    // 'Rui' replaces only the text and type.
    question: (): LeaseSearch => {
      const [search_text, search_type] = [this.search_text(), this.search_type()];
      // A text without its type, or a type without its text, is ignored, and the list starts with
      // the owner as its only restriction.
      const first = search_text && search_type ? { search_text, search_type } : {};
      return { owner_id: this.owner_id()?.toString(), owner_type: this.owner_type(), ...(this.typed() ?? first) };
    },
    // The follow step gets the typed search and not the whole question, so it sees undefined while
    // the initial search runs. The tap shows a notice but lets the error pass on, so the paged
    // list still learns that the page failed.
    load: (at, search) =>
      leasePage(at, (cursor, page) => this.#leases.searchLeases(search, cursor, page)).pipe(
        this.text.follow(at, this.typed()),
        tap({ error: () => this.#notices.error('leases_contracts_get_error') }),
      ),
  });
}
