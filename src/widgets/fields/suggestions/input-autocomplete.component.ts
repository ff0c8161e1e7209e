import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  DestroyRef,
  effect,
  ElementRef,
  forwardRef,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, defer, from, of, take } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { foldAccents } from '#core/texts/fold-accents';
import { FieldFrameComponent } from '../field-frame.component';
import { type AutocompleteOption, matchOptions, OptionFinder, type OptionSearch } from './option-finder';
import { holdClicks } from './hold-clicks';
import { SuggestionListComponent } from './suggestion-list.component';
import { SuggestionRowComponent } from './suggestion-row.component';
import { TextFieldBase } from '../text-field-base';

/** How many suggestions are drawn at once; more follow as the user scrolls. */
const PIECE = 60;

/**
 * A text field with suggestions, from a list or from a search while the user types. The value is the typed text, or the
 * `value` of the chosen suggestion.
 */
@Component({
  selector: 'input-autocomplete',
  imports: [FieldFrameComponent, SuggestionListComponent, SuggestionRowComponent, TranslatePipe],
  templateUrl: './input-autocomplete.component.html',
  styleUrl: './input-autocomplete.component.css',
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => InputAutocompleteComponent) }],
  host: { '[class.dropdownVisible]': 'isOpen()' },
})
export class InputAutocompleteComponent<T extends AutocompleteOption = AutocompleteOption> extends TextFieldBase<
  string | null
> {
  readonly dataSource = input.required<readonly T[] | OptionSearch<T>>();
  readonly type = input('text');
  /** A search starts when this many characters are typed. */
  readonly minChars = input(1);
  readonly maxNumList = input(Infinity);
  /** A translation key. */
  readonly noMatchFoundText = input('not_found');
  readonly showAllItemsOnFocus = input(false, { transform: booleanAttribute });
  readonly arrowDropdown = input(false, { transform: booleanAttribute });
  readonly activeScroll = input(false, { transform: booleanAttribute });
  /**
   * Takes one entry after the other. The field is emptied at once, so that the user can already type the next one while
   * the entry is looked up.
   */
  readonly several = input(false, { transform: booleanAttribute });
  /** For searches, in which the typed text is no value. Enter takes the first suggestion, and waits for it. */
  readonly takesFirst = input(false, { transform: booleanAttribute });
  readonly valueSelected = output<T>();
  /** The user left the field with a text that matches no suggestion, or chose "not found". */
  readonly customSelected = output<string>();

  readonly #texts = inject(TranslateUtils);
  readonly #injector = inject(Injector);
  readonly #life = inject(DestroyRef);
  protected readonly finder = new OptionFinder<T>();
  protected readonly isLoading = this.finder.isLoading;

  readonly #chosen = signal<T | undefined>(undefined);
  /** What the user has typed since the last choice; undefined if nothing. */
  readonly #typed = signal<string | undefined>(undefined);
  /** The text in the field. For a suggestion's value it is `display_value`. */
  protected readonly text = linkedSignal(() => {
    const value = this.value() ?? '';
    const option = [this.#chosen(), ...this.#fixedList()].find((option) => option?.value === value);
    return option && value ? this.textOf(option) : value;
  });
  readonly #fixedList = computed((): readonly T[] => {
    const source = this.dataSource();
    return typeof source === 'function' ? [] : source;
  });
  readonly #foldedList = computed(() =>
    this.#fixedList().map((option) => ({ option, folded: foldAccents(this.textOf(option)) })),
  );
  protected readonly minCharsEntered = computed(() => (this.#typed()?.trim().length ?? 0) >= this.minChars());
  protected readonly filteredList = computed(() => {
    const typed = this.#typed();
    const listed =
      typeof this.dataSource() === 'function'
        ? this.finder.found()
        : typed
          ? matchOptions(this.#foldedList(), typed)
          : this.#fixedList();
    return listed.slice(0, this.maxNumList());
  });
  protected readonly emptyList = computed(() => !this.filteredList().length);
  protected readonly limit = linkedSignal({ source: this.filteredList, computation: () => PIECE });
  protected readonly shownList = computed(() => this.filteredList().slice(0, this.limit()));
  protected readonly itemIndex = linkedSignal({
    source: this.filteredList,
    computation: (): number => (this.takesFirst() ? 0 : -1),
  });
  readonly #wanted = signal(false);
  protected readonly isOpen = computed(
    () => this.#wanted() && (!this.emptyList() || this.isLoading() || this.finder.failed() || this.minCharsEntered()),
  );
  protected readonly listId = computed(() => `${this.id()}-options`);
  /** The user left the field while the search was running. */
  readonly #unsettled = signal(false);
  /** The host doesn't know yet what the typed text stands for. */
  readonly #untold = signal(false);
  #justEntered = false;
  /** The number of entries that are being looked up. */
  #lookUps = 0;

  constructor() {
    super();
    const host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    effect((onCleanup) => {
      // On some phones a tap on a button doesn't take the focus from the field.
      if (this.#untold()) onCleanup(holdClicks(host, () => this.#keepTyped()));
    });
    this.finder.answers.pipe(takeUntilDestroyed()).subscribe();
    effect(() => {
      if (this.#unsettled() && !this.isLoading()) untracked(() => this.#settle());
    });
  }

  protected readonly textOf = (option: T): string => this.#texts.translateKnown(option.display_value);

  /** Takes a suggestion; without one keeps the typed text. */
  protected selectOne(option?: T): void {
    this.#wanted.set(false);
    if (!option) return this.#settle();
    this.#typed.set(undefined);
    this.#chosen.set(option);
    this.value.set(this.several() ? '' : option.value);
    this.text.set(this.several() ? '' : this.textOf(option));
    this.writeNow(this.text());
    this.finder.stop();
    this.#tell(() => this.valueSelected.emit(option));
  }

  /** Emits after the host has received the new value, so that the host can replace it, such as by an empty one. */
  #tell(emit: () => void): void {
    const told = (): void => {
      emit();
      if (this.#typed() === undefined) this.#endTelling();
    };
    afterNextRender(told, { injector: this.#injector });
  }

  #endTelling(): void {
    if (!this.#lookUps) this.#untold.set(false);
  }

  protected onInput(event: Event): void {
    const { value } = event.target as HTMLInputElement;
    this.#justEntered = false;
    this.#typed.set(value);
    if (value.trim()) this.#untold.set(true);
    else this.#endTelling();
    this.value.set(value);
    this.text.set(value);
    this.#wanted.set(value !== '' || this.showAllItemsOnFocus());
    this.search();
    this.onTyped(value);
  }

  /** Moves the focus to the field and shows the suggestions for its text. */
  suggest(): void {
    this.focus();
    this.#typed.set(this.text());
    this.#untold.set(!!this.text());
    this.#wanted.set(true);
    this.search();
  }

  protected search(): void {
    const source = this.dataSource();
    if (typeof source !== 'function') return;
    if (this.minCharsEntered()) this.finder.ask(source, this.#typed()!.trim());
    else this.finder.stop();
  }

  protected onKey(event: KeyboardEvent): void {
    const last = this.filteredList().length - 1;
    switch (event.key) {
      case 'ArrowDown':
        event.preventDefault();
        if (!this.isOpen()) return this.openAll();
        return this.#moveTo(this.itemIndex() >= last ? 0 : this.itemIndex() + 1);
      case 'ArrowUp':
        event.preventDefault();
        return this.#moveTo(this.itemIndex() <= 0 ? last : this.itemIndex() - 1);
      case 'Enter':
        // Without a suggestion yet, the open list shows that the search is running or found nothing.
        if (this.takesFirst() && this.isOpen() && (this.isLoading() || this.emptyList())) return event.preventDefault();
        if (!this.isOpen() || this.itemIndex() < 0) return this.#keepTyped();
        event.preventDefault();
        return this.selectOne(this.filteredList()[this.itemIndex()]);
      case 'Escape':
        if (!this.isOpen()) return;
        // Close only the list, not the dialog around the field.
        event.preventDefault();
        event.stopPropagation();
        return this.#wanted.set(false);
    }
  }

  /** In a field to choose from a list, typing replaces the text that was there, as it does after the Tab key. */
  protected onClick(): void {
    if (this.#justEntered && this.arrowDropdown()) this.native()?.nativeElement.select();
    this.#justEntered = false;
    if (this.showAllItemsOnFocus()) this.openAll();
  }

  protected enter(): void {
    this.#justEntered = true;
    this.#unsettled.set(false);
    this.#endTelling();
    this.#typed.set(undefined);
    if (this.showAllItemsOnFocus()) this.openAll();
    this.onFocus();
  }

  protected openAll(): void {
    if (this.isDisabled() || this.readonly()) return;
    this.#wanted.set(true);
    const chosen =
      this.#typed() === undefined ? this.filteredList().findIndex(({ value }) => value === this.value()) : -1;
    if (chosen >= 0) this.#moveTo(chosen);
  }

  protected toggle(event: Event): void {
    event.preventDefault();
    event.stopPropagation();
    const wasOpen = this.isOpen();
    this.focus();
    if (wasOpen) this.#wanted.set(false);
    else this.openAll();
  }

  protected leave(): void {
    this.#keepTyped();
    this.onBlur();
  }

  #keepTyped(): void {
    this.#wanted.set(false);
    if (!this.isLoading()) this.#settle();
    else if (this.several()) this.#lookUp();
    else this.#unsettled.set(true);
  }

  /** Searches for the typed entry, apart from the search for what the user types next. */
  #lookUp(): void {
    const [source, typed] = [this.dataSource(), this.#typed()?.trim()];
    if (!typed || typeof source !== 'function') return;
    this.#empty();
    this.#lookUps++;
    defer(() => from(source(typed)))
      .pipe(
        take(1),
        catchError(() => of<readonly T[]>([])),
        takeUntilDestroyed(this.#life),
      )
      .subscribe((options) => {
        this.#lookUps--;
        const option = this.#named(typed, options);
        this.#tell(() => (option ? this.valueSelected.emit(option) : this.customSelected.emit(typed)));
      });
  }

  #empty(): void {
    this.#typed.set(undefined);
    this.value.set('');
    this.text.set('');
    this.writeNow('');
    this.finder.stop();
  }

  #named(typed: string, options: readonly T[]): T | undefined {
    return options.find((option) => foldAccents(this.textOf(option)) === foldAccents(typed));
  }

  /** Chooses the suggestion whose text equals the typed one, if there is one. */
  #settle(): void {
    this.#unsettled.set(false);
    const typed = this.#typed()?.trim();
    if (!typed) return this.#endTelling();
    const option = this.#named(typed, [...this.#fixedList(), ...this.finder.found()]);
    if (option) return this.selectOne(option);
    if (this.several()) this.#empty();
    else this.#typed.set(undefined);
    this.#tell(() => this.customSelected.emit(typed));
  }

  #moveTo(index: number): void {
    this.itemIndex.set(index);
    if (index >= this.limit()) this.limit.set(index + PIECE);
  }

  protected showMore(): void {
    this.limit.update((limit) => limit + PIECE);
  }
}
