import {
  booleanAttribute,
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  model,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { isNumericValue } from '#core/masks/phone-format';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { settledText } from '#widgets/search/settled-text';
import { type ContactFilters, type ContactSummary, contactName } from '../../contact';
import { type ContactLinkType, ContactLinkTypeEnum } from '../../contact-enums';
import { type CheckedContacts, ContactListComponent } from '../contact-list.component';
import { SearchResults } from './search-results';

/**
 * Searches contacts while the user types. One can be picked with the pointer or the keyboard. Other areas use it to
 * filter their own lists by contact.
 */
@Component({
  selector: 'contact-search-bar',
  imports: [ContactListComponent, ItemEmptyMessageComponent, SearchBoxComponent, SeparateLineComponent, TranslatePipe],
  templateUrl: './contact-search-bar.component.html',
  styleUrl: './contact-search-bar.component.css',
  host: { '[class.covers]': 'covers()', '(document:pointerdown)': 'leave($event)' },
})
export class ContactSearchBarComponent {
  readonly linkType = input<ContactLinkType>(ContactLinkTypeEnum.Contact);
  readonly contactType = input('');
  readonly tags = input<string | string[]>();
  /** The filter of the surrounding list. If it shows inactive contacts, the search finds them, too. */
  readonly filterParams = input<ContactFilters>();
  readonly clearOnSelect = input(true, { transform: booleanAttribute });
  readonly hideOnSelect = input(true, { transform: booleanAttribute });
  readonly doNotHideSearchOnMobile = input(false, { transform: booleanAttribute });
  readonly hideResultListIfNothingFound = input(true, { transform: booleanAttribute });
  readonly searchByDescriptionOption = input(false, { transform: booleanAttribute });
  readonly descriptionTitle = input('search_by_description');
  readonly searchByReserveOption = input(false, { transform: booleanAttribute });
  /** Whether results can be checked for bulk actions. */
  readonly multiCheckAvailable = input(false, { transform: booleanAttribute });
  readonly contactsChecked = model<CheckedContacts>();
  /** Whether the bar is always visible. Then it doesn't take the focus when the page opens. */
  readonly permanent = input(false, { transform: booleanAttribute });
  /** Whether the results cover the list, below `--results-top`, instead of floating over the page. */
  readonly covers = input(false, { transform: booleanAttribute });
  readonly searchTerm = model('');

  readonly contactSelected = output<ContactSummary>();
  readonly searchByDescription = output<string>();
  readonly searchByReserve = output<string>();
  readonly hideSearch = output();
  readonly clearSearch = output();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly box = viewChild.required(SearchBoxComponent);
  protected readonly list = viewChild(ContactListComponent);

  /** Whether results and options are shown. Parent components may close them after a choice. */
  readonly areSuggestionsVisible = signal(false);
  protected readonly found = new SearchResults();
  readonly #text = computed(() => this.searchTerm().trim());
  /** The text that is searched for: the typed text after a pause. */
  readonly #asked = settledText(this.searchTerm);
  /** The text for which Enter was pressed before the answer. Its first result opens then, unless the user goes on. */
  #entered = '';
  readonly #question = computed(() => {
    const { inactive, smart_list } = this.filterParams() ?? {};
    return {
      text: this.#asked(),
      linkType: this.linkType(),
      contactType: this.contactType(),
      tags: this.tags(),
      inactive: !!inactive || smart_list === 'inactives',
    };
  });
  protected readonly activeName = computed(() => contactName(this.found.active() ?? {}));
  protected readonly onDesktop = computed(() => screenType() === ScreenType.desktop);
  protected readonly isNumber = computed(() => isNumericValue(this.#text()));
  protected readonly showsResults = computed(
    () => this.found.list.rows().length > 0 || !!this.found.list.failed() || !this.hideResultListIfNothingFound(),
  );
  protected readonly showsOptions = computed(
    () => this.searchByDescriptionOption() || (this.searchByReserveOption() && this.isNumber()),
  );
  /** How many contacts the search has found. */
  readonly count = computed(() => this.found.list.count());
  readonly isOpen = computed(
    () => !!this.#text() && this.areSuggestionsVisible() && (this.showsResults() || this.showsOptions()),
  );

  constructor() {
    effect(() => {
      const question = this.#question();
      untracked(() => {
        this.list()?.scrollToTop();
        this.found.ask(question);
      });
    });
    effect(() => {
      this.found.list.rows();
      untracked(() => this.#entered && this.#entered === this.#text() && this.#enter());
    });
  }

  focus(): void {
    this.box().focus();
  }

  /** Repeats the search, for example after a bulk action. */
  reloadContacts(): void {
    if (this.#asked()) this.found.list.restart();
  }

  selectContact(contact: ContactSummary): void {
    this.contactSelected.emit(contact);
    if (this.clearOnSelect()) this.searchTerm.set('');
    if (this.hideOnSelect()) this.areSuggestionsVisible.set(false);
    if (screenType() === ScreenType.phone && !this.doNotHideSearchOnMobile()) this.hideSearch.emit();
  }

  descriptionButtonClose(): void {
    this.searchByDescription.emit(this.#text());
    this.areSuggestionsVisible.set(false);
  }

  reserveButtonClose(): void {
    this.searchByReserve.emit(this.#text());
    this.areSuggestionsVisible.set(false);
  }

  hideSearchBar(): void {
    this.hideSearch.emit();
  }

  clearSearchBar(): void {
    this.searchTerm.set('');
    this.clearSearch.emit();
  }

  protected type(text: string): void {
    const before = this.#text();
    this.searchTerm.set(text);
    this.areSuggestionsVisible.set(true);
    if (before && !this.#text()) this.clearSearch.emit();
  }

  /** Closes the floating results after a tap elsewhere. */
  protected leave({ target }: Event): void {
    this.#entered = '';
    if (!this.covers() && !this.#host.contains(target as Node)) this.areSuggestionsVisible.set(false);
  }

  protected inputKeyDown(event: KeyboardEvent): void {
    this.#entered = '';
    if (event.key === 'Escape') this.hideSearchBar();
    else if (event.key === 'ArrowDown') this.#move(1);
    else if (event.key === 'ArrowUp') this.#move(-1);
    else if (event.key === 'Enter') this.#enter();
    else return;
    event.preventDefault();
  }

  #move(step: 1 | -1): void {
    this.areSuggestionsVisible.set(true);
    const key = this.found.move(step);
    if (key) this.list()?.reveal(key);
  }

  #enter(): void {
    const active = this.found.active();
    const isAnswered = this.found.isAnswered(this.#text());
    this.#entered = isAnswered ? '' : this.#text();
    if (active && isAnswered && this.isOpen()) this.selectContact(active);
  }
}
