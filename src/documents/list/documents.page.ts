/*
 * Joins the header, the contact search, the filter dialog and the list of documents around one
 * DocumentRows object. Each control ends in a method of that object, which updates its signals and
 * restarts the list. The strip of active choices and the message for an empty list follow from the
 * same signals. Saved changes and a return to the screen restart the list without touching the
 * filter.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { merge } from 'rxjs';
import { type ContactSummary, contactName } from '#contacts/contact';
import { ContactSearchBarComponent } from '#contacts/list/search/contact-search-bar.component';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { LeftLists } from '#widgets/list-pane/left-lists.service';
import { ResultStripComponent } from '#widgets/list-pane/result-strip.component';
import { fetchAhead } from '#widgets/lists/fetch-ahead';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { DocumentRights } from '../document-rights';
import { DocumentUtilsService } from '../document-utils.service';
import { DocumentRows } from './document-rows';
import { DocumentsListComponent } from './documents-list.component';

const NEW_DOCUMENT = [{ name: 'document', icon: 'description' }];

/** The agency's documents, filtered by kind, status or contact. */
@Component({
  selector: 'documents-page',
  imports: [
    AddButtonComponent,
    ContactSearchBarComponent,
    DocumentsListComponent,
    PageHeaderComponent,
    ResultStripComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'documents' | translate" [count]="rows.list.count()">
      <button
        type="button"
        class="icon-button"
        [attr.aria-label]="'document_search_by_contact' | translate"
        [attr.aria-expanded]="searching()"
        (click)="toggleSearch()"
      >
        <i class="icon" aria-hidden="true">search</i>
      </button>
      <button type="button" class="icon-button" [attr.aria-label]="'filter' | translate" (click)="openFilter()">
        <i class="icon" aria-hidden="true">filter_list</i>
      </button>
      <add-button [options]="additions()" (chosen)="utils.showFormDocument()" />
    </page-header>
    @if (searching()) {
      <div class="search">
        @defer (on immediate) {
          <contact-search-bar
            clearOnSelect="false"
            doNotHideSearchOnMobile
            (contactSelected)="onContactSelected($event)"
            (clearSearch)="onClearSearch()"
            (hideSearch)="onHideSearch()"
          />
        }
      </div>
    }
    @if (narrowedBy(); as words) {
      <result-strip [withLink]="false" (cleared)="showAll()">{{ words }}</result-strip>
    }
    @if (working()) {
      <span class="spinner" role="status" [attr.aria-label]="'wait' | translate"></span>
    }
    <documents-list
      [inert]="working()"
      [documents]="rows.list"
      [filterParams]="rows.filterParams()"
      [narrowed]="!!narrowedBy()"
      [(place)]="rows.place"
      (sortDocument)="rows.ask($event)"
      (clickDocument)="utils.editDocument($event)"
    />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      block-size: 100%;
      background: var(--card);
    }
    .search {
      padding: 8px 16px;
      border-block-end: 1px solid var(--line);
    }
    contact-search-bar {
      max-inline-size: 480px;
      margin-inline-start: auto;
    }
    .spinner {
      position: absolute;
      inset: 0;
      margin: auto;
    }
    [inert] {
      opacity: 0.5;
    }
  `,
})
export class DocumentsPage {
  readonly #navigation = inject(Navigation);
  readonly #rights = inject(DocumentRights);
  readonly #texts = inject(TranslateUtils);
  protected readonly utils = inject(DocumentUtilsService);

  /**
   * Taken from LeftLists under a key, with a function to build it, so the page must not assume
   * that the object is new: it may already hold a filter or contact.
   */
  protected readonly rows = inject(LeftLists).take('documents', () => new DocumentRows());
  protected readonly searching = signal(false);
  /**
   * The initial value covers the time before showLoading first emits. While true, the list is
   * inert and a spinner lies over it.
   */
  protected readonly working = toSignal(this.utils.showLoading, { initialValue: false });
  /**
   * Without the right to write, the button gets no options.
   */
  protected readonly additions = computed(() => (this.#rights.on().write ? NEW_DOCUMENT : []));
  /**
   * The contact comes first, then kind and status, such as "A · Signed" for contact A and one
   * status. Empty parts are dropped, so without any choice the text is empty, which hides the
   * strip and selects the message for a list that has no documents at all.
   */
  protected readonly narrowedBy = computed(() => {
    const choices = this.rows.narrowedBy().map((key) => this.#texts.getTranslation(key));
    return [contactName(this.rows.contact() ?? {}), ...choices].filter(Boolean).join(' · ');
  });

  /**
   * The subscription is made here because takeUntilDestroyed without an argument, like inject,
   * needs an injection context.
   */
  constructor() {
    fetchAhead((registry) => [registry.code('DocumentFormComponent')]);
    // Runs at each creation of the page, whether or not the rows object was just built.
    this.rows.list.restart();
    // Either source is enough: a change reported by the utils service, or the screen being shown
    // again.
    merge(this.utils.updateEmit, inject(Screen).shownAgain)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.rows.list.restart());
  }

  protected toggleSearch(): void {
    // Closing by the button takes the same path as the search bar's own closing, so the contact is
    // cleared too.
    if (this.searching()) this.onHideSearch();
    else this.searching.set(true);
  }

  protected onContactSelected(contact: ContactSummary): void {
    this.rows.narrowTo(contact);
  }

  /**
   * Does nothing if no contact was chosen, as narrowTo compares the keys first.
   */
  protected onClearSearch(): void {
    this.rows.narrowTo(undefined);
  }

  /**
   * A contact filter must not outlast the bar in which it was chosen, so both go together.
   */
  protected onHideSearch(): void {
    this.searching.set(false);
    this.onClearSearch();
  }

  /**
   * Closes the bar directly instead of through onHideSearch. That would clear the contact with a
   * restart of its own, followed by a second one from rows.showAll.
   */
  protected showAll(): void {
    this.searching.set(false);
    this.rows.showAll();
  }

  protected async openFilter(): Promise<void> {
    // Imported on demand, so the code of the dialog is not part of the page's own static imports.
    const { DocumentFilterComponent } = await import('./document-filter.component');
    const params = { filterParams: this.rows.filterParams() };
    const filter = await this.#navigation.openModal(DocumentFilterComponent, params, { style: 'lateral-menu-right' });
    // A dialog closed without a result leaves filter and list as they are. A result is merged, so
    // fields it lacks, such as the order, keep their values.
    if (filter) this.rows.ask(filter);
  }
}
