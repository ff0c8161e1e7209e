/*
 * Places the rows object from its parent in the shared agreement list and passes the list's events
 * on as outputs. The rows own the loaded leases, the search and the totals; this component derives
 * the totals line from them and shows the search header while the column asks for it. What opening
 * or creating a lease means is decided by the parent. One choice, the vacation calendar, leads to
 * another screen and is not passed to the column.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { CalendarTypeEnum } from '#calendar/calendar-enums';
import { forgetChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { SmartListCatalog } from '#widgets/smart-lists/smart-list-catalog.service';
import { LEASES } from '../inputs/lists/agreement-kind';
import { AgreementListComponent } from '../inputs/lists/agreement-list.component';
import type { ListTotals } from '../inputs/lists/list-totals.component';
import type { LeaseSummary } from '../lease';
import { leaseSmartLists } from '../lease-smart-lists';
import { LeaseListItemComponent } from './lease-list-item.component';
import { type LeaseRows, leaseSmartFilter } from './lease-rows';
import { LeaseSearchHeaderComponent } from './lease-search-header.component';

/** The list of leases with the totals of rents and fees. */
@Component({
  selector: 'lease-list',
  imports: [
    AgreementListComponent,
    LeaseListItemComponent,
    LeaseSearchHeaderComponent,
    ListRowDirective,
    SupportHelperComponent,
  ],
  template: `
    <agreement-list
      #column
      [kind]="kind"
      [rows]="rows()"
      [openCode]="openCode()"
      [totals]="totals()"
      [online]="rows().totals()?.count_lease_digital_real_estate ?? 0"
      (opened)="clickOnItem.emit($event)"
      (created)="createLease.emit()"
      (listChosen)="$event === 'calendar_lease_vacation' ? showStays() : column.showList($event)"
    >
      <support-helper pageType="leases" />
      @if (column.toggleSearch()) {
        <lease-search-header
          listSearch
          [(searchText)]="column.searchText"
          (searchLeases)="rows().onSearch($event)"
          (hideSearch)="column.hideSearch()"
        />
      }
      <lease-list-item *listRow="let lease of rows().list" [leaseContractItem]="lease" />
    </agreement-list>
  `,
  styles: ':host { display: block; min-block-size: 0 }',
})
export class LeaseListComponent {
  readonly rows = input.required<LeaseRows>();
  /** The code of the lease that is open next to the list. */
  readonly openCode = input<string>();
  readonly clickOnItem = output<LeaseSummary>();
  readonly createLease = output();

  readonly #navigation = inject(Navigation);
  protected readonly kind = LEASES;
  /**
   * Undefined before the totals arrive and when the count is 0. For example, a count of 2 with a
   * value_total of 900 and fees of 0 gives the single amount { name: 'leases', value: 900 },
   * because fees of 0 add no second amount.
   */
  protected readonly totals = computed((): ListTotals | undefined => {
    const { count, value_total, management_fee_total: fees } = this.rows().totals() ?? {};
    if (!count) return undefined;
    // Exactly one lease takes the singular keys, 'leasing' and 'management_fee'.
    const name = count > 1 ? 'leases' : 'leasing';
    const feesName = count > 1 ? 'list_management_fees' : 'management_fee';
    return {
      count,
      name,
      amounts: [{ name, value: value_total ?? 0 }, ...(fees ? [{ name: feesName, value: fees }] : [])],
    };
  });

  constructor() {
    // The lists are handed over inside a function, so they are looked up when the catalog calls it
    // and not here.
    inject(SmartListCatalog).register('leases', () => leaseSmartLists);
  }

  protected showStays(): void {
    // LeaseRows begins with this stored choice. Dropping it before leaving means that no earlier
    // smart list is remembered when the user comes back from the calendar.
    forgetChoice(leaseSmartFilter);
    void this.#navigation.push('calendar', { calendar_type: CalendarTypeEnum.vacation });
  }
}
