import { Component, computed, inject, input, type OnInit, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { screenType, ScreenType } from '#core/environment/screen-type';
import type { RecordKey } from '#core/navigation/names';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { SplitPageComponent } from '#widgets/lists/split-page.component';
import type { Contract } from '../contract';
import { ContractChanges } from '../contract-changes.service';
import { ContractDetailsComponent } from '../details/contract-details.component';
import { ContractRows } from './contract-rows';
import { ContractsListComponent } from './contracts-list.component';

const onDesktop = (): boolean => screenType() === ScreenType.desktop;

/** The agency's contracts: a list beside the one that is open. */
@Component({
  selector: 'contracts',
  imports: [ContractDetailsComponent, ContractsListComponent, SplitPageComponent],
  template: `
    <split-page emptyMessage="contract_not_selected" [list]="list" [details]="openCode() ? details : undefined" />
    <ng-template #list>
      <contracts-list
        [rows]="rows"
        [openCode]="openCode()"
        (clickOnItem)="getContract($event)"
        (createContract)="createContract()"
      />
    </ng-template>
    <ng-template #details>
      @defer (on immediate) {
        <contract-details
          [code]="openCode()"
          [contract]="row()"
          [openDocument]="!!openDocument()"
          (documentOpened)="screen.setParams({ openDocument: false })"
          (contractDeleted)="closeDetails()"
          (closed)="closeDetails()"
        />
      }
    </ng-template>
  `,
  styles: ':host { display: block; block-size: 100% }',
})
export class ContractsPage implements OnInit {
  /** The declaration of "contracts-page" tells what these mean. */
  readonly code = input<RecordKey>();
  readonly row = input<Contract>();
  readonly openDocument = input<boolean>();

  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  protected readonly screen = inject(Screen);
  private readonly panes = viewChild.required(SplitPageComponent);

  protected readonly rows = inject(LeftLists).take('contracts', () => new ContractRows());
  protected readonly openCode = computed(() => (this.code() === 'all' ? undefined : this.code()?.toString()));

  constructor() {
    this.rows.firstFound.pipe(takeUntilDestroyed()).subscribe((first) => onDesktop() && this.getContract(first));
    inject(ContractChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => this.rows.refresh());
  }

  ngOnInit(): void {
    if (!this.code()) this.screen.setParams({ code: 'all' });
    this.rows.start(!this.openCode());
  }

  protected getContract(row: Contract): void {
    this.panes().open({ code: row.code, row, openDocument: false });
  }

  protected closeDetails(): void {
    this.panes().close({ code: 'all', row: undefined, openDocument: false });
  }

  protected async createContract(): Promise<void> {
    const options = { style: 'modal-tablet-full-screen modal-desktop-large-size', closeOnOutside: false };
    const saved = await this.#navigation.openModal('ContractFormComponent', {}, options);
    if (!saved) return;
    this.rows.refresh();
    // The document form belongs to the details.
    if (onDesktop() || saved.openDocument) this.panes().open({ ...saved, row: undefined });
    else this.#notices.show('contract_created');
  }
}
