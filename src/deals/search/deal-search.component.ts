/*
 * Finds a deal by text, optionally among those of one contact, and closes the screen with the
 * chosen or newly created one. The inputs, the typed text and the widened flag together form a
 * query, and the paged list loads its rows for that query page by page. The keyboard handler and
 * the creation of a deal end in the same way as a choice: they close the screen with a deal.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable } from 'rxjs';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { nextPageCursor, readPageCursor } from '#widgets/lists/page-cursor';
import { pagedList, type RowsPage } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import type { Deal } from '../deal';
import type { DealQuery } from '../deal-board';
import { DealService } from '../deal.service';
import { dealCode } from '../inputs/deal-card';
import { DealCreation } from '../inputs/deal-creation.service';

/** Searches a deal to link to, or creates one. Closes with the deal. */
@Component({
  selector: 'deal-search',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    PageHeaderComponent,
    ProfileImageComponent,
    ResultStripComponent,
    SearchBoxComponent,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './deal-search.component.html',
  styleUrl: './deal-search.component.css',
})
export class DealSearchComponent {
  /** Limits the search to deals of this contact. */
  readonly contact_id = input<RecordKey>('');
  /**
   * Sent only together with contact_id, and left out once the search is widened.
   */
  readonly contact_type = input('');
  readonly showAddButton = input(false);
  /** A type of pipeline group, or "all". By default, everything except cards. */
  readonly pipeline_type = input('');
  readonly screen = inject<Screen<Deal>>(Screen);

  readonly #deals = inject(DealService);
  readonly #creation = inject(DealCreation);
  private readonly list = viewChild.required(LongListComponent);

  protected readonly searchTerm = signal('');
  /**
   * The typed text once it has settled. The query uses this and not searchTerm, so the rows can
   * lag behind the field.
   */
  readonly #asked = settledText(this.searchTerm);
  /** Whether the user has extended the search to deals of all contacts. */
  protected readonly widened = signal(false);
  /**
   * False without a contact, and also after the user has widened the search.
   */
  protected readonly ofContact = computed(() => !!this.contact_id() && !this.widened());
  /**
   * The caller must ask for the button and the user must be allowed to create deals.
   */
  protected readonly mayAdd = computed(() => this.showAddButton() && this.#creation.allowed());
  protected readonly dealList = pagedList({
    // Conditions that are not set are left out, since spreading false or '' adds nothing. For
    // contact 12 without text or pipeline type, the query holds only contact_id '12', its type and
    // with_participant.
    question: (): DealQuery => ({
      // The second of a couple is only a participant of their deal.
      ...(this.ofContact() && {
        contact_id: String(this.contact_id()),
        contact_type: this.contact_type(),
        with_participant: true,
      }),
      ...(this.pipeline_type() && { pipeline_type: this.pipeline_type() }),
      ...(this.#asked() && { search_text: this.#asked() }),
    }),
    load: (cursor, query) => this.#page(query, cursor),
    // The same key is used by focusRow in onKey, so the two must stay alike.
    key: (deal: Deal) => deal.db_key,
  });

  /**
   * One line about a deal, such as "code · contact · stage". Missing parts are skipped along with
   * their separator.
   */
  protected about(deal: Deal): string {
    return [dealCode(deal), deal.contact?.name, deal.stage_name].filter(Boolean).join(' · ');
  }

  /**
   * Lets the user go from the search box to the results: the down arrow moves to the first row and
   * Enter takes that deal.
   */
  protected onKey(event: KeyboardEvent): void {
    const [first] = this.dealList.rows();
    // While the typed text differs from the one searched for, the rows belong to the older text,
    // and Enter would pick a deal the user did not mean.
    if (!first || this.#asked() !== this.searchTerm().trim()) return;
    // Enter needs a text, so that pressing it in an empty box does not take whatever deal comes
    // first.
    if (event.key === 'ArrowDown') this.list().focusRow(first.db_key);
    else if (event.key === 'Enter' && this.#asked()) this.screen.close(first);
    else return;
    // Reached only for a key that was handled. Other keys keep their normal effect in the box.
    event.preventDefault();
  }

  protected async addNewDeal(): Promise<void> {
    // After widening, the new deal is no longer tied to the contact, so the form starts without
    // one.
    const contact = this.ofContact() ? { db_id: String(this.contact_id()), type: this.contact_type() } : undefined;
    const deal = await this.#creation.open({ createDealBySearch: true, contactDealLink: true, contact });
    // If creation ends without a deal, the search stays open.
    if (deal) this.screen.close(deal);
  }

  /**
   * Translates between the list, which keeps its position as a string, and the service, which
   * takes the position that readPageCursor makes of it. The next cursor is built from the current
   * position and the one the service returns.
   */
  #page(query: DealQuery, cursor: string): Observable<RowsPage<Deal>> {
    const at = readPageCursor(cursor);
    return this.#deals
      .searchDeals(query, at)
      .pipe(map(({ deals, cursor: next, count }) => ({ rows: deals, cursor: nextPageCursor(at, next), count })));
  }
}
