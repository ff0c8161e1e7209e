import { Component, computed, effect, inject, input, type OnInit, untracked, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { ParamsOf, RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen, type ScreenParams } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import { LeaseDetailsComponent } from '../details/lease-details.component';
import type { LeaseSummary } from '../lease';
import type { LeaseFromDeal } from '../names';
import type { SavedInWizard } from '../wizard/lease-form.component';
import { LeaseChanges } from './lease-changes.service';
import { LeaseListComponent } from './lease-list.component';
import { LeaseRows } from './lease-rows';

type Params = ParamsOf<'leases-page'>;

const NO_REQUESTS = { openDocument: false, bailInvoice: false, documentActivity: false };
const onDesktop = (): boolean => screenType() === ScreenType.desktop;

/** The agency's leases: a list beside the one that is open. */
@Component({
  selector: 'leases-page',
  imports: [LeaseDetailsComponent, LeaseListComponent, SplitPageComponent],
  template: `
    <split-page emptyMessage="lease_not_selected" [list]="list" [details]="openCode() ? details : undefined" />
    <ng-template #list>
      <lease-list
        [rows]="rows"
        [openCode]="openCode()"
        (clickOnItem)="getLease($event)"
        (createLease)="createLease()"
      />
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
          (leaseRenewed)="screen.setParams(paramsOfSaved($event))"
          (leaseDeleted)="closeDetails()"
          (closed)="closeDetails()"
        />
      }
    </ng-template>
  `,
  styles: `
    :host {
      display: block;
      block-size: 100%;
    }
  `,
})
export class LeasesPage implements OnInit {
  /** The declaration of "leases-page" tells what these mean. */
  readonly code = input<RecordKey>();
  readonly row = input<LeaseSummary>();
  readonly openDocument = input<boolean>();
  readonly bailInvoice = input<boolean>();
  readonly documentActivity = input<boolean>();
  readonly dealValue = input<LeaseFromDeal['dealValue']>();
  readonly dealContact = input<LeaseFromDeal['dealContact']>();
  readonly propertyReserve = input<LeaseFromDeal['propertyReserve']>();
  readonly dealStartDate = input<LeaseFromDeal['dealStartDate']>();
  readonly dealEndDate = input<LeaseFromDeal['dealEndDate']>();
  readonly dealDuration = input<LeaseFromDeal['dealDuration']>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);
  private readonly panes = viewChild.required(SplitPageComponent);

  protected readonly noRequests = NO_REQUESTS;
  protected readonly rows = inject(LeftLists).take('leases', () => new LeaseRows());
  protected readonly openCode = computed(() =>
    this.code() && this.code() !== 'all' ? String(this.code()) : undefined,
  );
  /** A phone that was sent to one lease reads no list. */
  readonly #showsList = computed(() => onDesktop() || !this.openCode());
  #started = false;

  constructor() {
    this.rows.firstFound.pipe(takeUntilDestroyed()).subscribe((first) => onDesktop() && this.getLease(first));
    inject(LeaseChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(({ code, deleted }) => this.#started && this.rows.refresh(deleted && code === this.openCode()));
    effect(() => {
      if (this.#started || !this.#showsList()) return;
      this.#started = true;
      untracked(() => this.rows.start(!this.openCode() && !this.dealContact()));
    });
  }

  ngOnInit(): void {
    if (!this.code()) this.screen.setParams({ code: 'all' });
    if (this.dealContact()) void this.createLease();
  }

  protected getLease(row: LeaseSummary): void {
    this.panes().open({ ...NO_REQUESTS, code: row.code, row });
  }

  protected closeDetails(): void {
    this.panes().close({ ...NO_REQUESTS, code: 'all', row: undefined });
  }

  protected async createLease(): Promise<void> {
    const { dealValue, dealContact, dealStartDate, dealEndDate, dealDuration, propertyReserve }: Params =
      this.screen.params();
    const saved = await this.#navigation.openModal(
      'LeaseFormComponent',
      { dealValue, dealContact, dealStartDate, dealEndDate, dealDuration, propertyReserve },
      { style: 'modal-tablet-full-screen modal-desktop-large-size', closeOnOutside: false },
    );
    if (!saved) return;
    this.rows.showUsual();
    // The document form belongs to the details.
    if (onDesktop() || saved.openDocument) this.panes().open(this.paramsOfSaved(saved));
    else this.#notices.show('lease_created');
  }

  protected paramsOfSaved({ lease, openDocument }: SavedInWizard): ScreenParams {
    return { ...NO_REQUESTS, code: lease.code!, row: undefined, openDocument };
  }
}
