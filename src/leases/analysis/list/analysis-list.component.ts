import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { contactName } from '#contacts/contact';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { PagedList } from '#widgets/lists/paged-list';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import type { AnalysisFilter, CfAnalysis } from '../../analysis';
import { joined } from '../../inputs/property-lines';
import { AnalysisStatusComponent } from '../analysis-status.component';
import { AnalysisRights } from '../analysis-rights';
import { AnalysisUtilsService } from '../analysis-utils.service';

const COLUMNS: TableColumn<CfAnalysis>[] = [
  { name: 'created_at', title: 'date', width: 124, fixed: true, format: 'date', sortable: true },
  { name: 'type', width: 124, fixed: true, sortable: true },
  { name: 'status', width: 176, fixed: true, sortable: true },
  { name: 'name', width: 200, sortable: true },
  { name: 'button', title: '', width: 64, fixed: true },
];

/** A table of analyses; a list on phones. */
@Component({
  selector: 'analysis-list',
  imports: [
    AnalysisStatusComponent,
    DataTableComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    NgTemplateOutlet,
    TableCellDirective,
    TranslatePipe,
    ValueFormatPipe,
  ],
  template: `
    <data-table
      opens
      failedText="analysis_list_error"
      [label]="'analysis_financing' | translate"
      [rows]="analysis()"
      [columns]="columns"
      [sort]="filterParams()"
      (sortChange)="sortAnalysis.emit({ ...filterParams(), ...$event })"
      (opened)="clickAnalysis.emit($event)"
    >
      <span *tableCell="let row of analysis(); named: 'type'">{{ row.type | translate }}</span>
      <analysis-status *tableCell="let row of analysis(); named: 'status'" [status]="row.status" />
      <list-text *tableCell="let row of analysis(); named: 'name'" [main]="row.name" [more]="about(row)" />
      <ng-container *tableCell="let row of analysis(); named: 'button'">
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </ng-container>
      <div *listRow="let row of analysis()" class="analysis-item-mobile">
        <list-text [main]="row.name" />
        <p>
          <analysis-status [status]="row.status" />
          {{ row.created_at | valueFormat: 'date' }}
        </p>
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </div>
      <item-empty-message whenEmpty icon="fact_check" [message]="emptyMessage()" />
    </data-table>
    <ng-template #menu let-row="row">
      <button
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="('actions' | translate) + ': ' + row.name"
        (click)="utils.showMenu($event, row)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    </ng-template>
  `,
  styles: `
    :host {
      display: contents;
    }
    .analysis-item-mobile {
      display: grid;
      flex: 1;
      grid-template-columns: minmax(0, 1fr) auto;
      align-items: center;
      gap: 2px 8px;
      min-inline-size: 0;
    }
    .analysis-item-mobile .icon-button {
      grid-area: 1 / 2 / 3;
      margin-inline-end: -8px;
    }
    p {
      display: flex;
      align-items: center;
      gap: 8px;
      margin: 0;
      color: var(--ink-second);
      font-size: 14px;
    }
  `,
})
export class AnalysisListComponent {
  readonly analysis = input.required<PagedList<CfAnalysis>>();
  readonly filterParams = input.required<AnalysisFilter>();
  readonly clickAnalysis = output<CfAnalysis>();
  readonly sortAnalysis = output<AnalysisFilter>();

  protected readonly utils = inject(AnalysisUtilsService);
  readonly #rights = inject(AnalysisRights);
  protected readonly columns = COLUMNS;
  protected readonly emptyMessage = computed(() => {
    if (this.filterParams().status !== 'all') return 'analysis_filter_empty';
    return this.#rights.mayWrite() ? 'analysis_list_empty' : 'analysis_list_empty_readonly';
  });

  /** The applicants and the address of the property. */
  protected about({ suitors, property }: CfAnalysis): string {
    return joined(' · ', joined(', ', ...suitors.map(({ suitor }) => contactName(suitor))), property?.address);
  }
}
