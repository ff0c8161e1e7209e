import { booleanAttribute, Component, computed, ElementRef, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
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
 * A search that asks where to look: below the typed text stands a row for each field, or for each value
 * that the server suggests in it. The host runs the search.
 *
 *     <field-search-bar [searchFields]="[{ value: null }, { value: 'code', display_value: 'code' }]" (searched)="find($event)" />
 */
@Component({
  selector: 'field-search-bar',
  imports: [SearchBoxComponent, TranslatePipe],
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
      (left)="hideSearch.emit()"
    />
    @if (isOpen()) {
      <!-- The focus stays in the box, whose keys reach every row. -->
      <ul
        role="listbox"
        tabindex="-1"
        [attr.aria-label]="'search_in' | translate"
        (mousedown)="$event.preventDefault()"
      >
        @for (row of rows(); track row.id) {
          <!-- eslint-disable-next-line @angular-eslint/template/click-events-have-key-events, @angular-eslint/template/interactive-supports-focus -->
          <li
            role="option"
            [id]="id + row.id"
            [class.hidden-field]="row.field.value === null"
            [class.autocomplete-suggestion-active]="row.id === activeSuggestion()"
            [attr.aria-selected]="row.id === activeSuggestion()"
            [attr.aria-disabled]="row.text === undefined || null"
            (mousemove)="activeSuggestion.set(row.id)"
            (click)="find(row)"
          >
            @if (row.field.display_value; as label) {
              <span class="field">{{ label | translate }}: </span>
              <span class="text">{{ row.text === undefined ? ('none' | translate) : searchFormater(row.text) }}</span>
            }
          </li>
        }
      </ul>
    }
  `,
  styles: `
    :host {
      position: var(--search-position, relative);
      display: block;
    }
    ul {
      position: absolute;
      inset: calc(100% + 4px) 0 auto;
      z-index: 5;
      max-block-size: min(480px, 50dvh);
      margin: 0;
      padding: 8px;
      overflow: hidden auto;
      overscroll-behavior: contain;
      border-radius: var(--corner-card);
      background: var(--card);
      box-shadow: var(--shadow);
      color: var(--ink);
    }
    li {
      display: flex;
      align-items: center;
      gap: 6px;
      min-block-size: var(--button);
      padding: 0 12px;
      border-radius: var(--corner);
      white-space: nowrap;
      cursor: pointer;
    }
    .hidden-field {
      display: none;
    }
    .autocomplete-suggestion-active {
      background: var(--chip);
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
  readonly searchFields = input.required<readonly SearchField<Key>[]>();
  /** What is typed. A host whose fields have suggestions follows it. */
  readonly searchText = model('');
  /** A translation key. */
  readonly hint = input('search');
  readonly permanent = input(false, { transform: booleanAttribute });
  /** Suggestions are on their way. */
  readonly loading = input(false);
  readonly searched = output<FieldSearch<Key>>();
  /** The text has been emptied. */
  readonly cleared = output();
  readonly hideSearch = output();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly id = `suggestion-${nextId++}-`;
  protected readonly searchFormater = searchFormater;
  protected readonly listVisible = signal(false);
  protected readonly activeSuggestion = signal<string | undefined>(undefined);
  protected readonly rows = computed(() => suggestionRows(this.searchFields(), this.searchText()));
  protected readonly isOpen = computed(() => this.listVisible() && !!this.searchText());

  protected onSearch(text: string): void {
    this.searchText.set(text);
    this.listVisible.set(true);
    this.activeSuggestion.set('0-0');
    if (!text) this.cleared.emit();
  }

  protected clearSearchBar(): void {
    this.onSearch('');
  }

  protected find(row: SuggestionRow<Key> | undefined): void {
    if (!row?.text) return;
    this.listVisible.set(false);
    this.searched.emit({ field: row.field.value, text: row.text });
  }

  protected inputKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Escape') this.hideSearch.emit();
    else if (event.key === 'ArrowDown') this.#move(1);
    else if (event.key === 'ArrowUp') this.#move(-1);
    else if (event.key === 'Enter') this.find(this.rows().find(({ id }) => id === this.activeSuggestion()));
    else return;
    event.preventDefault();
  }

  #move(step: 1 | -1): void {
    const next = rowBeside(this.rows(), this.activeSuggestion(), step);
    this.listVisible.set(true);
    this.activeSuggestion.set(next);
    this.#host.querySelector(`#${this.id}${next}`)?.scrollIntoView({ block: 'nearest' });
  }
}
