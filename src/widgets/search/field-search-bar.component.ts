/*
 * Turns typed text into rows to choose from and emits the chosen field and text. The search box
 * reports typing and keys; onSearch stores the text, opens the list and marks the first row. Arrow
 * keys and the mouse move activeSuggestion, and Enter and a click both end in find, which emits
 * searched. A parent that loads suggestions follows searchText and passes them back through
 * searchFields, from which the rows are computed anew.
 */
import { booleanAttribute, Component, computed, ElementRef, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { SuggestionListComponent } from '#widgets/fields/suggestions/suggestion-list.component';
import { SuggestionRowComponent } from '#widgets/fields/suggestions/suggestion-row.component';
import { SearchBoxComponent } from './search-box.component';
import {
  type FieldSearch,
  rowBeside,
  type SearchField,
  searchFormater,
  type SuggestionRow,
  suggestionRows,
} from './search-field';

let nextId = 0;

/**
 * A search with a choice of fields: below the typed text there is a row for each field, or for each value that the
 * server suggests for it. The parent runs the search.
 *
 *     <field-search-bar [searchFields]="[{ value: null }, { value: 'code', display_value: 'code' }]" (searched)="find($event)" />
 */
@Component({
  selector: 'field-search-bar',
  imports: [SearchBoxComponent, SuggestionListComponent, SuggestionRowComponent, TranslatePipe],
  template: `
    <search-box
      [text]="searchText()"
      [hint]="hint()"
      [permanent]="permanent()"
      [loading]="loading()"
      [activeId]="isOpen() ? id + activeSuggestion() : undefined"
      (typed)="onSearch($event)"
      (pressed)="inputKeyDown($event)"
      (cleared)="clearSearchBar()"
      (left)="permanent() ? clearSearchBar() : hideSearch.emit()"
    />
    @if (isOpen()) {
      <suggestion-list [field]="box()" [listId]="id" [label]="'search_in' | translate">
        @for (row of rows(); track row.id) {
          <suggestion-row
            [id]="id + row.id"
            [class.hidden-field]="row.field.value === null"
            [class.autocomplete-suggestion-active]="row.id === activeSuggestion()"
            [selected]="row.id === activeSuggestion()"
            [attr.aria-disabled]="row.text === undefined || null"
            (mousemove)="activeSuggestion.set(row.id)"
            (click)="find(row)"
          >
            @if (row.field.display_value; as label) {
              <span class="field">{{ label | translate }}: </span>
              <span class="text">{{ row.text === undefined ? ('none' | translate) : searchFormater(row.text) }}</span>
            }
          </suggestion-row>
        }
      </suggestion-list>
    }
  `,
  styles: `
    :host {
      display: block;
    }
    suggestion-row {
      color: var(--ink);
      white-space: nowrap;
    }
    suggestion-row.hidden-field {
      display: none;
    }
    .field {
      color: var(--ink-second);
    }
    .text {
      overflow: hidden;
      font-weight: 550;
      text-overflow: ellipsis;
    }
    [aria-disabled] {
      cursor: default;
    }
    [aria-disabled] .text {
      color: var(--ink-quiet);
      font-weight: 400;
    }
  `,
  host: { '(focusout)': 'listVisible.set(false)' },
})
export class FieldSearchBarComponent<Key extends string = string> {
  /**
   * The order matters: typing marks the first field's first row. With a null field in front, Enter
   * searches all fields until another row is chosen.
   */
  readonly searchFields = input.required<readonly SearchField<Key>[]>();
  /** The typed text. A parent that loads suggestions listens to it. */
  readonly searchText = model('');
  /** A translation key. */
  readonly hint = input('search');
  /**
   * In a permanent bar the back arrow empties the text and Escape just closes the list. Otherwise
   * both emit hideSearch.
   */
  readonly permanent = input(false, { transform: booleanAttribute });
  /** The suggestions are loading. */
  readonly loading = input(false);
  readonly searched = output<FieldSearch<Key>>();
  /** The user has emptied the text. */
  readonly cleared = output();
  readonly hideSearch = output();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Keeps element ids apart when several bars are on the page: row "2-0" of the first bar becomes
   * "suggestion-0-2-0".
   */
  protected readonly id = `suggestion-${nextId++}-`;
  protected readonly searchFormater = searchFormater;
  protected readonly listVisible = signal(false);
  /**
   * May name a row that is gone after new suggestions arrive. Then Enter does nothing, and the
   * next arrow key starts at the first or last usable row.
   */
  protected readonly activeSuggestion = signal<string | undefined>(undefined);
  protected readonly rows = computed(() => suggestionRows(this.searchFields(), this.searchText()));
  /**
   * The text is checked too, because clearing goes through onSearch, which sets listVisible even
   * for an empty text.
   */
  protected readonly isOpen = computed(() => this.listVisible() && !!this.searchText());

  /** The element whose width the suggestions take: in a list, all that replaces its head. */
  protected box(): HTMLElement {
    return this.#host.closest('[listSearch]') ?? this.#host;
  }

  protected onSearch(text: string): void {
    this.searchText.set(text);
    this.listVisible.set(true);
    // Each change of the text drops an earlier choice, since the rows may now mean something else.
    this.activeSuggestion.set('0-0');
    if (!text) this.cleared.emit();
  }

  protected clearSearchBar(): void {
    this.onSearch('');
  }

  protected find(row: SuggestionRow<Key> | undefined): void {
    // Covers a missing row, a field without suggestions and an empty text.
    if (!row?.text) return;
    this.listVisible.set(false);
    // Emits the whole text: for "name: Ana" the row shows only Ana, but the parent receives "name:
    // Ana".
    this.searched.emit({ field: row.field.value, text: row.text });
  }

  protected inputKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Escape') this.#leave();
    else if (event.key === 'ArrowDown') this.#move(1);
    else if (event.key === 'ArrowUp') this.#move(-1);
    else if (event.key === 'Enter') this.find(this.rows().find(({ id }) => id === this.activeSuggestion()));
    else return;
    // Reached only for the four keys above, so other keys still type. Without it the up and down
    // arrows would also move the caret in the text.
    event.preventDefault();
  }

  /** A permanent bar only closes its suggestions. */
  #leave(): void {
    this.listVisible.set(false);
    if (!this.permanent()) this.hideSearch.emit();
  }

  /**
   * Also reopens a list that Escape has closed. With rows 0-0, 1-0 and a 2-0 without text, down
   * from 1-0 skips 2-0 and continues at 0-0, which is invisible if its field is null.
   */
  #move(step: 1 | -1): void {
    this.listVisible.set(true);
    this.activeSuggestion.update((id) => rowBeside(this.rows(), id, step));
  }
}
