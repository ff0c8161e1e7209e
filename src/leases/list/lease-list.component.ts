import { Component, computed, inject, input, linkedSignal, output, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { CalendarTypeEnum } from '#calendar/calendar-enums';
import { forgetChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListHeadComponent } from '#widgets/list-pane/list-head.component';
import { ListPaneComponent } from '#widgets/list-pane/list-pane.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { SmartListCatalog } from '#widgets/smart-lists/smart-list-catalog.service';
import { SmartListComponent } from '#widgets/smart-lists/smart-list.component';
import { agreementRights } from '../inputs/cards/agreement-rights';
import { ListRangeComponent } from '../inputs/cards/list-range.component';
import { type ListTotal, ListTotalsComponent } from '../inputs/cards/list-totals.component';
import type { LeaseSummary } from '../lease';
import { leaseSmartLists } from '../lease-smart-lists';
import { LeaseListItemComponent } from './lease-list-item.component';
import { type LeaseRows, leaseSmartFilter, USUAL_LIST } from './lease-rows';
import { LeaseSearchHeaderComponent } from './lease-search-header.component';

const NEW_LEASE = [{ name: 'lease', icon: 'vpn_key' }];

/** The column of the leases: which ones, their rows, and what they come to. */
@Component({
  selector: 'lease-list',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    LeaseListItemComponent,
    LeaseSearchHeaderComponent,
    ListHeadComponent,
    ListPaneComponent,
    ListRangeComponent,
    ListRowDirective,
    ListTotalsComponent,
    LongListComponent,
    SmartListComponent,
    SupportHelperComponent,
    TranslatePipe,
  ],
  templateUrl: './lease-list.component.html',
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
export class LeaseListComponent {
  readonly rows = input.required<LeaseRows>();
  /** The lease that is open beside the list. */
  readonly openCode = input<string>();
  readonly clickOnItem = output<LeaseSummary>();
  readonly createLease = output();

  readonly #navigation = inject(Navigation);
  readonly #rights = agreementRights();

  protected readonly choosing = signal(false);
  protected readonly toggleSearch = linkedSignal(() => !!untracked(this.rows().search));
  protected readonly searchText = linkedSignal(() => this.rows().search()?.search_text ?? '');
  protected readonly addOptions = computed(() => (this.#rights.write() ? NEW_LEASE : []));
  protected readonly title = computed(() => {
    const list = this.rows().selectedSmartList();
    return !list || list === USUAL_LIST ? 'leases' : list;
  });
  protected readonly online = computed(() => this.rows().totals()?.count_lease_digital_real_estate ?? 0);
  protected readonly openRow = computed(
    () =>
      this.rows()
        .list.rows()
        .find(({ code }) => code === this.openCode())?.db_id,
  );
  protected readonly totals = computed((): ListTotal[] => {
    const { count, value_total, management_fee_total } = this.rows().totals() ?? {};
    if (!count) return [];
    const fees = { name: count > 1 ? 'list_management_fees' : 'management_fee', value: management_fee_total ?? 0 };
    return [{ name: count > 1 ? 'leases' : 'lease', value: value_total ?? 0 }, ...(fees.value ? [fees] : [])];
  });

  constructor() {
    inject(SmartListCatalog).register('leases', () => leaseSmartLists);
  }

  protected onSmartListSelected(filter: string): void {
    if (filter === 'calendar_lease_vacation') {
      forgetChoice(leaseSmartFilter);
      void this.#navigation.push('calendar', { calendar_type: CalendarTypeEnum.vacation });
      return;
    }
    this.choosing.set(false);
    this.toggleSearch.set(false);
    this.rows().onSmartListSelected(filter);
  }

  protected hideSearch(): void {
    this.toggleSearch.set(false);
    this.dropSearch();
  }

  protected dropSearch(): void {
    this.searchText.set('');
    if (this.rows().search()) this.rows().showUsual();
  }
}
