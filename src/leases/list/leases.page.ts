/*
 * Shows the list of leases beside the details of the open one, or a locked message when access is
 * refused. The open lease and the requests for its details travel as screen parameters: events
 * from the details change those parameters or close the details, and the inputs carry the new
 * values back down. Creating a lease runs the wizard in a modal and then shows the result in the
 * usual list. The shared base class supplies the open code, its row and the handling of changes.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { LeaseDetailsComponent } from '../details/lease-details.component';
import { AgreementsScreen } from '../inputs/lists/agreements-screen';
import type { LeaseSummary } from '../lease';
import { LeaseChanges } from '../lease-changes.service';
import type { LeaseFromDeal } from '../names';
import type { SavedInWizard } from '../wizard/lease-form.component';
import { LeaseListComponent } from './lease-list.component';
import { LeaseRows } from './lease-rows';

/** The list of leases next to the details of the chosen one. */
@Component({
  selector: 'leases-page',
  imports: [
    ItemEmptyMessageComponent,
    LeaseDetailsComponent,
    LeaseListComponent,
    PageHeaderComponent,
    SplitPageComponent,
    TranslatePipe,
  ],
  template: `
    @if (refused()) {
      <page-header [title]="'leases' | translate" />
      <item-empty-message icon="lock" message="not_permitted" />
    } @else {
      <split-page emptyMessage="lease_not_selected" [list]="list" [details]="openCode() ? details : undefined" />
    }
    <ng-template #list>
      <lease-list [rows]="rows" [openCode]="openCode()" (clickOnItem)="open($event)" (createLease)="createLease()" />
    </ng-template>
    <ng-template #details>
      @defer (on immediate) {
        <lease-details
          [code]="openCode()"
          [lease]="row()"
          [openDocument]="!!openDocument()"
          [bailInvoice]="!!bailInvoice()"
          [documentActivity]="!!documentActivity()"
          (requestsDone)="screen.setParams(noRequests)"
          (leaseRenewed)="screen.setParams(paramsOf($event))"
          (leaseDeleted)="closeDetails()"
          (closed)="closeDetails()"
        />
      }
    </ng-template>
  `,
})
export class LeasesPage extends AgreementsScreen<LeaseSummary> {
  /** See "leases-page" in `names.ts` for these inputs. */
  readonly bailInvoice = input<boolean>();
  readonly documentActivity = input<boolean>();
  readonly dealValue = input<LeaseFromDeal['dealValue']>();
  readonly dealBooksCommission = input<LeaseFromDeal['dealBooksCommission']>();
  /**
   * Also the sign that the page was opened from a deal: any value other than undefined starts the
   * wizard in ngOnInit.
   */
  readonly dealContact = input<LeaseFromDeal['dealContact']>();
  readonly propertyReserve = input<LeaseFromDeal['propertyReserve']>();
  readonly dealStartDate = input<LeaseFromDeal['dealStartDate']>();
  readonly dealEndDate = input<LeaseFromDeal['dealEndDate']>();
  readonly dealDuration = input<LeaseFromDeal['dealDuration']>();

  readonly #navigation = inject(Navigation);
  /**
   * Written to the parameters once the details report the requests as done. Otherwise the flags
   * would stay set and keep asking for the same thing.
   */
  protected override readonly noRequests = { openDocument: false, bailInvoice: false, documentActivity: false };
  /**
   * LeaseRows calls inject while it is built, so it needs an injection context, which a field
   * initializer provides.
   */
  protected readonly rows = inject(LeftLists).take('leases', () => new LeaseRows());

  constructor() {
    super();
    // Injected here because inject no longer works once construction is over, for example in
    // ngOnInit.
    this.follow(inject(LeaseChanges));
    // Names the same module as the deferred block in the template, so its code can be loaded
    // before a lease is opened.
    fetchAhead(() => [import('../details/lease-details.component')]);
  }

  override ngOnInit(): void {
    super.ngOnInit();
    // Inputs have no values yet in the constructor, so this check has to wait until here. The
    // wizard is not awaited.
    if (this.dealContact() !== undefined) void this.createLease();
  }

  protected async createLease(): Promise<void> {
    // The parameters are passed on whole, so the wizard receives the deal's values without this
    // class copying them one by one.
    const fromDeal: LeaseFromDeal = this.screen.params();
    const saved = await this.#navigation.openModal('LeaseFormComponent', fromDeal, LARGE_FORM);
    // Closing the wizard without saving leaves the list and the parameters as they were.
    if (!saved) return;
    // The current search or smart list may not contain the new lease, so the list goes back to the
    // usual one before the lease is shown.
    this.rows.showUsual();
    this.showCreated(this.paramsOf(saved), 'lease_created');
  }

  /**
   * Used for both a created and a renewed lease, so both open with the same parameters.
   */
  protected paramsOf({ leaseId, lease, openDocument }: SavedInWizard): {
    code: string;
    row: LeaseSummary;
    openDocument: boolean;
  } {
    // The db_id comes after the spread, so leaseId wins over a db_id already in the lease. The
    // code must be present in what the wizard returns, since it becomes the parameter that opens
    // the details.
    return { code: lease.code!, row: { ...lease, db_id: leaseId } as LeaseSummary, openDocument };
  }
}
