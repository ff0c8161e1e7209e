/*
 * Lists the revisions that match a filter, shows one of them on its record's screen, and restores
 * records after a confirmation. The filter and the sort order are signals from which the query is
 * computed, and the paged list loads by that query. The table's columns in turn come from the
 * loaded rows. Requests for a single revision go through `#ask`, which reports failures itself,
 * and the resulting targets are opened by `#open`.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map, type Observable, of, switchMap, tap, timer } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { addMonths, toDate } from '#core/dates/day';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { DataTableComponent } from '#widgets/table/data-table.component';
import type { TableSort } from '#widgets/table/table-columns';
import { TableCellDirective } from '#widgets/table/table-templates';
import { type Revision, type RevisionFilter, toRevisionQuery } from '../revision';
import { RevisionService } from '../revision.service';
import { actionName, revisionColumns } from './revision-columns';
import { offeredTypes, RevisionFilterComponent } from './revision-filter.component';
import { RevisionRestoredModalComponent } from './revision-restored-modal.component';
import { restoredTarget, revisionTarget, type RevisionTarget } from './revision-targets';

/** Debounce for the code field, in milliseconds. */
const TYPING = 250;

/** Administrators look at earlier states of records and restore them. */
@Component({
  selector: 'revisions-page',
  imports: [
    DataTableComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    RevisionFilterComponent,
    TableCellDirective,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  templateUrl: './revisions.page.html',
  styleUrl: './revisions.page.css',
})
export class RevisionsPage {
  readonly accountType = input('');

  readonly #service = inject(RevisionService);
  readonly #parameters = inject(ParametersService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  /**
   * Templates can reach only members of the class, so the imported function is exposed here.
   */
  protected readonly actionName = actionName;

  /**
   * The user's changes are kept until something read here changes, such as `accountType`, and then
   * the filter starts afresh. It begins with the last month: if today is 2024-05-07, the period
   * runs from 2024-04-07 to 2024-05-07. Contacts replace properties for accounts that aren't
   * offered those.
   */
  protected readonly filterRevision = linkedSignal((): RevisionFilter => ({
    register_type: offeredTypes(this.accountType()).includes('property') ? 'property' : 'contact',
    start_at: toDate(addMonths(this.#dates.today(), -1)),
    end_at: toDate(this.#dates.today()),
    action: 'all',
    user_id: '',
    code: '',
  }));
  protected readonly registerType = computed(() => this.filterRevision().register_type);
  /** Whether the filter is open on phones. */
  protected readonly showFilter = signal(false);
  /**
   * May become undefined when the table has no sorting. The query then falls back to descending
   * order.
   */
  protected readonly sort = signal<Partial<TableSort> | undefined>({ order_by: 'date', sort_by: 'desc' });
  /**
   * The result is a text, so a filter object with the same content gives an equal query and
   * doesn't count as a change.
   */
  readonly #query = computed(() =>
    toRevisionQuery(this.filterRevision(), this.sort()?.sort_by === 'asc' ? 'ASC' : 'DESC'),
  );

  protected readonly revisions = pagedList({
    // The type is part of the question because it goes into the request's path, not into the query
    // text.
    question: () => ({ type: this.registerType(), query: this.#query() }),
    key: (revision: Revision) => revision.revision_key,
    // Only the first page waits, and only if a code is entered, since each typed character changes
    // the filter. Further pages have a cursor and load at once, as do other changes while the code
    // is empty.
    load: (cursor, { type, query }) =>
      (!cursor && this.filterRevision().code ? timer(TYPING) : of(0)).pipe(
        switchMap(() => this.#service.getRevisions(type, query, cursor)),
        map((page) => ({ rows: page.revisions, cursor: page.cursor })),
        tap({ error: (key: string) => this.#notices.error(key) }),
      ),
  });
  /** The columns, read from the first row. An empty result keeps those of the last one. */
  readonly #revisionDetailsKey = linkedSignal<Revision | undefined, string[]>({
    // The first row stands for all, as the rows of one list share their columns. Before any row
    // has arrived, the columns are "date" and "user".
    source: () => this.revisions.rows()[0],
    computation: (first, before) => (first ? Object.keys(first.details) : (before?.value ?? ['date', 'user'])),
  });
  protected readonly columns = computed(() =>
    revisionColumns(
      this.#revisionDetailsKey(),
      (words) => this.#texts.translateKnown(words),
      (day) => this.#dates.format(day, 'dd MMM y'),
    ),
  );

  protected async showRevision({ revision_key }: Revision): Promise<void> {
    // Read before the request, because the filter may change while it runs and the answer still
    // belongs to this type.
    const type = this.registerType();
    const revision = await this.#ask(this.#service.getRevision(type, revision_key), 'loading');
    // Empty after a failure, which `#ask` has already reported.
    if (revision) await this.#open(revisionTarget(type, revision));
  }

  protected async confirmRestore(revisionItem: Revision): Promise<void> {
    // Kept for the whole process, so that the question, the request and the check for settings all
    // concern the same type.
    const type = this.registerType();
    const question = {
      title: `restore_${type}`,
      message: 'are_sure_revision',
      yes: 'restore',
      no: 'cancel',
      yesFirst: true,
    } as const;
    if (!(await this.#dialogs.confirm(question))) return;
    // The row supplies just the key. The server does the restoring and returns the keys for
    // opening the record.
    const result = await this.#ask(this.#service.restoreRevision(type, revisionItem.revision_key), 'wait');
    if (!result) return;
    // Update the settings that all forms use, such as the currency.
    if (type === 'parameters') this.#parameters.getParameters().subscribe({ error: () => undefined });
    // Some restores succeed with a notice, so this doesn't end the process.
    if (result.details.message) this.#notices.show(result.details.message);
    const params = { revisionItem, remarks: result.details.remarks ?? [] };
    const style = 'modal-question modal-small-fixed-size';
    // Resolves to the value the modal was closed with, so the record opens only if the user asked
    // to see it.
    if (await this.#navigation.openModal(RevisionRestoredModalComponent, params, { style }))
      await this.#open(restoredTarget(result));
  }

  #ask<T>(request: Observable<T>, meanwhile: string): Promise<T | void> {
    // Turns a failed request into a notice and resolves without a value. Callers therefore need no
    // try block, but have to check the result before using it.
    return this.#dialogs.during(firstValueFrom(request), meanwhile).catch((key: string) => this.#notices.error(key));
  }

  async #open(target: RevisionTarget | undefined): Promise<void> {
    // The presence of `modal` decides between a modal and a page. An undefined target does
    // nothing, so callers can pass the result of the target functions unchecked.
    if (target?.modal) await this.#navigation.openModal(target.name, target.params, target.modal);
    else if (target) await this.#navigation.push(target.name, target.params);
  }
}
