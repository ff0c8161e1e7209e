/*
 * Shows a PagedList of documents through data-table, with cell templates for the table and a
 * listRow template for mobile rows. Both layouts take their actions button from one shared
 * template, which opens the menu of the utils service. The component changes neither filter nor
 * rows: a new order and an opened document leave as outputs, which documents-page handles. The
 * filter comes back in as an input, and the sort state of the table is derived from it.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { TranslateUtils } from '#core/language/translate-utils';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import type { ListPlace } from '#widgets/lists/rows/list-view';
import type { PagedList } from '#widgets/lists/paged-list';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableColumn } from '#widgets/table/table-columns';
import { TableCellDirective, TableRowDirective } from '#widgets/table/table-templates';
import type { DocumentListFilter, DocumentSummary } from '../document';
import { documentKinds } from '../document-kinds';
import { DocumentStatusComponent } from '../document-status.component';
import { DocumentUtilsService } from '../document-utils.service';
import { DocumentItemComponent } from './document-item.component';
import { DocumentItemMobileComponent } from './document-item-mobile.component';
import { aboutOf } from './document-lines';

/**
 * Each name is also the key by which a tableCell template in the component finds its column, so
 * renaming one means renaming the other. The sortable names are what the table can report back as
 * an order. The name column is the one not marked as fixed.
 */
const columnsFor = (kindWidth: number): TableColumn<DocumentSummary>[] => [
  { name: 'created_at', width: 112, fixed: true, sortable: true },
  { name: 'document_type', title: 'type', width: kindWidth, fixed: true, sortable: true },
  { name: 'status', width: 204, fixed: true, sortable: true },
  { name: 'name', width: 150, sortable: true },
  { name: 'button', title: '', width: 60, fixed: true, align: 'end' },
];

/** Documents in a sortable table, or in rows on phones. */
@Component({
  selector: 'documents-list',
  imports: [
    DataTableComponent,
    DocumentItemComponent,
    DocumentItemMobileComponent,
    DocumentStatusComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LocalizedDatePipe,
    NgTemplateOutlet,
    TableCellDirective,
    TableRowDirective,
    TranslatePipe,
  ],
  template: `
    @let rows = documents();
    <data-table
      opens
      failedText="document_get_list_error"
      [label]="'documents' | translate"
      [drawAhead]="200"
      [rows]="rows"
      [columns]="columns()"
      [sort]="sort()"
      [(place)]="place"
      (sortChange)="sortDocument.emit($event!)"
      (opened)="clickDocument.emit($event)"
    >
      <document-item *tableRow="let cells"><ng-container [ngTemplateOutlet]="cells" /></document-item>
      <time *tableCell="let row of rows; named: 'created_at'">{{ row.created_at | localizedDate: 'shortDate' }}</time>
      <span *tableCell="let row of rows; named: 'document_type'" class="kind">
        @if (!narrow()) {
          <i class="icon" aria-hidden="true">{{ documentKinds[row.document_type].icon }}</i>
        }
        {{ row.document_type | translate }}
      </span>
      <document-status *tableCell="let row of rows; named: 'status'" [status]="row.status" />
      <list-text *tableCell="let row of rows; named: 'name'" [main]="row.name" [more]="aboutOf(row)" />
      <ng-container *tableCell="let row of rows; named: 'button'">
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </ng-container>
      <document-item-mobile *listRow="let row of rows" [documentItem]="row">
        <ng-container *ngTemplateOutlet="menu; context: { row }" />
      </document-item-mobile>
      <item-empty-message
        whenEmpty
        [icon]="narrowed() ? 'search_off' : 'description'"
        [message]="narrowed() ? 'documents_none_found' : 'documents_empty'"
      />
    </data-table>
    <ng-template #menu let-row="row">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="('actions' | translate) + ': ' + row.name"
        (mousedown)="press($event, row)"
        (click)="$event.detail || utils.showMenu($event, row)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }
    time {
      color: var(--ink-second);
      font-variant-numeric: tabular-nums;
    }
    .kind {
      display: flex;
      align-items: center;
      gap: 8px;
    }
    .kind .icon {
      color: var(--brand-second);
    }
    @media (max-width: 1023px) {
      /* Room for the button that adds, below the last row. */
      data-table ::ng-deep .content {
        margin-block-end: 88px;
      }
    }
  `,
})
export class DocumentsListComponent {
  /**
   * The same PagedList that the page restarts, so new rows arrive without a new input value.
   */
  readonly documents = input.required<PagedList<DocumentSummary>>();
  readonly filterParams = input<DocumentListFilter>({});
  /** Whether a filter or a contact hides other documents. */
  readonly narrowed = input(false);
  /**
   * Two-way, because the page binds it to a signal of its DocumentRows. The scroll position thus
   * lives outside this component.
   */
  readonly place = model<ListPlace>();
  readonly clickDocument = output<DocumentSummary>();
  /**
   * Carries an order, not a whole filter. The page passes it to DocumentRows.ask, which merges it,
   * so the chosen kind and status survive a new order.
   */
  readonly sortDocument = output<DocumentListFilter>();

  readonly #texts = inject(TranslateUtils);
  protected readonly utils = inject(DocumentUtilsService);
  /** Tablets show no icon of the kind, to leave room for the name. */
  protected readonly narrow = computed(() => screenType() === ScreenType.tablet);
  /**
   * On tablets the kind column gives up 32 pixels, 172 instead of 204, together with its icon.
   * Other screen types get 204.
   */
  protected readonly columns = computed(() => columnsFor(this.narrow() ? 172 : 204));
  /**
   * Picks just the two order fields out of the filter. With the default empty filter both are
   * undefined, so no column is named as sorted.
   */
  protected readonly sort = computed(() => {
    const { order_by, sort_by } = this.filterParams();
    return { order_by, sort_by };
  });
  protected readonly documentKinds = documentKinds;
  /**
   * Adds the translation to the imported function, so that the template can call it with the row
   * alone. A row with contacts A, A and B and a lease with code 12 gives the translated word for
   * lease, then "12 · A, B".
   */
  protected readonly aboutOf = (row: DocumentSummary): string => aboutOf(row, (key) => this.#texts.getTranslation(key));

  /** The menu opens when the button is pressed. Keyboards only click. */
  protected press(event: MouseEvent, row: DocumentSummary): void {
    // Zero is the main button. Presses of the others are left to the browser.
    if (event.button) return;
    // A mouse press is followed by a click, which must not open the menu a second time. The click
    // handler in the template therefore stops when detail is above zero, and goes on when it is 0,
    // as for a click made with the keyboard.
    void this.utils.showMenu(event, row);
    // Stops the default action of the press, which would move the focus to the button while the
    // menu opens. It runs without waiting for the menu, since a browser ignores the call once the
    // event has been dispatched.
    event.preventDefault();
  }
}
