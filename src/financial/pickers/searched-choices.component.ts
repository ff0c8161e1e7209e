/*
 * Joins a search box to a list of choices and emits the value of the chosen one. The text typed
 * sets the search signal, from which rows and first are derived through the opener's find
 * function; the template and the keyboard both read these. Clicks and Enter end in the same choose
 * method, which lets only rows with a value through. The component doesn't keep the selection: the
 * opener passes it in and updates it after chosen.
 */
import { booleanAttribute, Component, computed, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ScreenType, screenType } from '#core/environment/screen-type';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';

/** A choice. Rows without a value are headings. */
export interface SearchedChoice<T> {
  text: string;
  /**
   * Only undefined marks a heading, so null, 0 or an empty text would still be a value that can be
   * chosen.
   */
  value?: T;
}

/** A search box with choices below. Arrow down moves into them, and Enter takes the first one. */
@Component({
  selector: 'searched-choices',
  imports: [ChoiceListComponent, SearchBoxComponent, TranslatePipe],
  template: `
    <search-box
      #box
      permanent
      tabindex="-1"
      [attr.cdkFocusInitial]="onPhone() ? null : ''"
      [text]="search()"
      [loading]="busy()"
      (focus)="box.focus()"
      (typed)="search.set($event)"
      (cleared)="search.set('')"
      (left)="search.set('')"
      (pressed)="onKey($event, list)"
    />
    <choice-list
      #list
      [items]="rows()"
      [stateOf]="stateOf"
      [lines]="true"
      [attr.aria-label]="label()"
      (chosen)="choose($event)"
    >
      <ng-template let-row let-selected="selected">
        @if (row.value === undefined) {
          <span class="group">{{ row.text }}</span>
        } @else {
          <span class="text">{{ row.text }}</span>
          @if (selected || checksAll()) {
            <i class="icon" [class.quiet]="!selected" aria-hidden="true">check</i>
          }
        }
      </ng-template>
    </choice-list>
    @if (!first() && !busy()) {
      <p role="status">{{ 'not_found' | translate }}</p>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-block-size: 0;
    }
    search-box {
      flex: none;
      margin: 12px 12px 0;
    }
    :host choice-list {
      inline-size: auto;
    }
    :host choice-list ::ng-deep .choice[aria-disabled] {
      align-items: end;
      padding-block-end: 4px;
      opacity: 1;
    }
    :host choice-list ::ng-deep [aria-selected='true'] {
      background: var(--chip);
      color: var(--brand);
      font-weight: 550;
    }
    .group {
      color: var(--ink-quiet);
      font-size: 12px;
      font-weight: 650;
    }
    .quiet {
      color: var(--line);
    }
    .text {
      flex: 1;
      overflow: hidden;
      text-overflow: ellipsis;
    }
    p {
      margin: 16px 24px 32px;
      color: var(--ink-second);
      text-align: center;
    }
  `,
})
export class SearchedChoicesComponent<T> {
  /**
   * Returns the choices for a search. A function, because Enter may follow the last letter before the opener has
   * rendered new rows.
   */
  readonly find = input.required<(search: string) => readonly SearchedChoice<T>[]>();
  /**
   * A model, so an opener can preset or follow the search. Clearing the box or leaving it sets it
   * back to an empty text, which brings back the unfiltered rows.
   */
  readonly search = model('');
  readonly selected = input<readonly (T | undefined)[]>([]);
  /**
   * While true, the "not found" text is held back, because an empty list may only mean that the
   * choices are still loading.
   */
  readonly busy = input(false);
  readonly selectedClass = input('selected');
  /** Every choice has a check icon, which stands out once it is selected. */
  readonly checksAll = input(false, { transform: booleanAttribute });
  /** Already translated. */
  readonly label = input.required<string>();
  readonly chosen = output<T>();

  /**
   * On a phone the box doesn't get the cdkFocusInitial attribute, since binding null removes it.
   */
  protected readonly onPhone = computed(() => screenType() === ScreenType.phone);
  protected readonly rows = computed(() => this.find()(this.search()));
  /**
   * Skips headings, so it is undefined both for no rows and for headings alone. Enter takes this
   * row, and the "not found" text depends on it.
   */
  protected readonly first = computed(() => this.rows().find((row) => row.value !== undefined));
  protected readonly stateOf = ({ text, value }: SearchedChoice<T>): ChoiceState => {
    if (value === undefined) return { name: '', disabled: true };
    // Objects are compared by identity: an equal copy of a selected value isn't shown as selected.
    const selected = this.selected().includes(value);
    return { name: text, selected, css: selected ? this.selectedClass() : '' };
  };

  protected choose(row: SearchedChoice<T> | undefined): void {
    if (row?.value !== undefined) this.chosen.emit(row.value);
  }

  protected onKey(event: KeyboardEvent, list: { focus(): void }): void {
    // Enter is taken only if the search has more than spaces, so a blank search never picks the
    // first row by accident. With a search that finds nothing, choose gets undefined and emits
    // nothing.
    if (event.key === 'ArrowDown') list.focus();
    else if (event.key === 'Enter' && this.search().trim()) this.choose(this.first());
    else return;
    // Reached only for the keys handled above; the others keep their normal effect, such as typing
    // a letter.
    event.preventDefault();
  }
}
