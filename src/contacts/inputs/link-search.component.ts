/*
 * Searches contacts while the user types and hands the chosen one to the parent component. Typed
 * text goes through `#asked`, a debounced stream that fills `#found`; with a `contactList`, that
 * list is filtered locally instead and no search runs. `contacts` unites both sources, and the
 * open state and the highlighted entry derive from it. Choosing a result or the extra entry
 * empties the box, so text left in it means that nobody was chosen.
 */
import { Component, computed, forwardRef, inject, input, linkedSignal, model, output, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, type Observable, of, Subject, switchMap, tap, timer } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { foldAccents } from '#core/texts/fold-accents';
import { FieldFrameComponent } from '#widgets/fields/field-frame.component';
import { SuggestionListComponent } from '#widgets/fields/suggestions/suggestion-list.component';
import { SuggestionRowComponent } from '#widgets/fields/suggestions/suggestion-row.component';
import { TextFieldBase } from '#widgets/fields/text-field-base';
import { contactName } from '../contact';
import { type ContactLinkType, ContactLinkTypeEnum } from '../contact-enums';
import { ContactFinder } from './contact-finder.service';
import { FoundContactComponent, type FoundContact } from './found-contact.component';

/** Debounce of the search, in milliseconds. */
const PAUSE = 300;
/**
 * Differs from 0, which stands for no highlighted entry.
 */
const NOT_FOUND = -1;
/** Values of `notFoundOptionCaption` that offer to create a contact. */
export const CREATES = ['quick_contact_create', 'guarantee_sponsor_create'];

/**
 * The search box of `links` with its results. The highlighted entry is a result, counted from 1, or `NOT_FOUND`, the
 * entry that offers something else.
 */
@Component({
  selector: 'link-search',
  imports: [FieldFrameComponent, FoundContactComponent, SuggestionListComponent, SuggestionRowComponent, TranslatePipe],
  templateUrl: './link-search.component.html',
  styles: `
    suggestion-row {
      gap: 12px;
      min-block-size: var(--row);
    }
    .not-found {
      color: var(--link);
      font-weight: 550;
    }
  `,
  providers: [{ provide: TextFieldBase, useExisting: forwardRef(() => LinkSearchComponent) }],
})
export class LinkSearchComponent extends TextFieldBase<string> {
  override readonly value = model('');
  readonly searchType = input<ContactLinkType>(ContactLinkTypeEnum.Contact);
  readonly contactType = input<string>();
  readonly contactList = input<readonly FoundContact[]>();
  readonly notFoundOptionCaption = input('');
  /** The host takes the typed text, so that nobody need be chosen. */
  readonly keepsText = input(false);
  readonly chosen = output<FoundContact>();
  /** Emits the search box as the anchor of a popover. */
  readonly notFound = output<Element>();
  readonly searched = output<string>();
  readonly contactsFound = output<readonly FoundContact[]>();

  readonly #finder = inject(ContactFinder);
  readonly #notices = inject(NoticeService);
  readonly #asked = new Subject<string>();
  readonly #wanted = signal(false);
  /**
   * True from typing until the results arrive or the search fails.
   */
  readonly #searching = signal(false);
  protected readonly listId = computed(() => `${this.id()}-results`);

  /** The text at the last check of the form. Text without a chosen contact is an error. */
  readonly #leftWith = signal('');
  /**
   * The error holds while the text equals the one last checked. After a check of 'Ann', 'Ann' is
   * an error, but 'Anna' isn't until the next check.
   */
  protected override readonly ownErrors = computed(() =>
    !this.keepsText() && this.value().trim() && this.value() === this.#leftWith()
      ? [{ kind: 'unchosen', message: 'link_unchosen' }]
      : [],
  );

  readonly #found = signal<readonly FoundContact[]>([]);
  /**
   * Even an empty `contactList` takes precedence, because an empty array is truthy.
   */
  protected readonly contacts = computed(() =>
    this.contactList() ? this.filterContactList(this.value()) : this.#found(),
  );
  protected readonly caption = computed(() => this.notFoundOptionCaption());
  protected readonly creates = computed(() => CREATES.includes(this.caption()));
  /**
   * Resets when the contacts or the caption change: to the first result, else to the extra entry,
   * else to 0. Mouse and arrow keys overwrite it until then.
   */
  protected readonly selectedItemIndex = linkedSignal((): number =>
    this.contacts().length ? 1 : this.caption() ? NOT_FOUND : 0,
  );
  protected readonly isOpen = computed(() => {
    // A fixed list can open as soon as the box is entered; a search needs some text first.
    const asked = !!this.value().trim() || !!this.contactList();
    return this.#wanted() && asked && (this.contacts().length > 0 || !!this.caption());
  });

  constructor() {
    super();
    // An empty text skips the pause and yields an empty list at once. This subscription serves the
    // component for its whole life, so `#search` has to catch its own errors: one that got here
    // would end it.
    this.#asked
      .pipe(
        // `switchMap` also cancels a running search.
        switchMap((text) => (text ? timer(PAUSE).pipe(switchMap(() => this.#search(text))) : of([]))),
        takeUntilDestroyed(),
      )
      .subscribe((found) => {
        this.#found.set(found);
        this.#searching.set(false);
      });
  }

  protected onInput(event: Event): void {
    const text = (event.target as HTMLInputElement).value;
    this.value.set(text);
    this.#wanted.set(true);
    this.onTyped(text);
    if (this.contactList()) return;
    // Set before the pause starts, because during those 300 ms the list still shows the results of
    // the previous text, which Enter must not choose.
    this.#searching.set(!!text.trim());
    this.#asked.next(text.trim());
  }

  protected onKey(event: KeyboardEvent): void {
    if (!['Enter', 'Escape', 'ArrowUp', 'ArrowDown'].includes(event.key)) return;
    // Keep Escape from closing the dialog, and Enter from submitting the form.
    event.preventDefault();
    // Escape matches neither branch: its default is prevented and nothing else happens here.
    if (event.key === 'Enter') this.#enter();
    else if (event.key !== 'Escape') this.contactChangeFocus(event.key === 'ArrowUp' ? 'previous' : 'next');
  }

  override revealErrors(): void {
    this.#leftWith.set(this.value());
    super.revealErrors();
  }

  protected enterBox(): void {
    this.#wanted.set(true);
    this.onFocus();
  }

  protected leave(): void {
    this.#wanted.set(false);
    this.onBlur();
  }

  protected onAddContact(contact: FoundContact): void {
    this.#clear();
    this.chosen.emit(contact);
  }

  protected onDefaultOptionSelected(): void {
    // Before the box is emptied, because the parent component reads its text.
    this.notFound.emit(this.native()!.nativeElement.closest('.field-box')!);
    this.#clear();
  }

  protected contactsMouseOver(index: number): void {
    this.selectedItemIndex.set(index);
  }

  protected contactChangeFocus(to: 'previous' | 'next'): void {
    // With a caption and two results the places are [-1, 1, 2].
    const places = [...(this.caption() ? [NOT_FOUND] : []), ...this.contacts().map((_, i) => i + 1)];
    const at = places.indexOf(this.selectedItemIndex()) + (to === 'next' ? 1 : -1);
    // The places form a ring. Of three, going back from the first gives `at(-1)`, the last, and
    // going on from the last gives 3 % 3 = 0, the first. Without places the remainder is NaN, `at`
    // finds nothing, and the result is 0.
    this.selectedItemIndex.set(places.at(at % places.length) ?? 0);
  }

  protected filterContactList(text: string): readonly FoundContact[] {
    // Both sides are folded, so 'Jose' also finds 'José'. An empty text matches every contact,
    // since each string includes ''.
    const wanted = foldAccents(text.trim());
    return this.contactList()!.filter((contact) => foldAccents(contactName(contact)).includes(wanted));
  }

  #enter(): void {
    // Ignore Enter until the search for the current text has ended.
    if (this.#searching() || !this.isOpen()) return;
    // Results are counted from 1. `NOT_FOUND` gives index -2, which is undefined in an array, so
    // the extra entry is taken instead.
    const contact = this.contacts()[this.selectedItemIndex() - 1];
    if (contact) this.onAddContact(contact);
    else if (this.caption()) this.onDefaultOptionSelected();
  }

  #clear(): void {
    this.#wanted.set(false);
    this.value.set('');
    // Empties `#found` and cancels a pending search; setting `value` alone would do neither.
    this.#asked.next('');
  }

  #search(text: string): Observable<readonly FoundContact[]> {
    // Emitted after the pause, so not for every key.
    this.searched.emit(text);
    return this.#finder.find(this.searchType(), text, this.contactType()).pipe(
      tap((found) => this.contactsFound.emit(found)),
      catchError(() => {
        this.#notices.error('search_error');
        // `EMPTY` emits nothing, so the subscriber in the constructor won't clear the flag and
        // Enter would stay ignored.
        this.#searching.set(false);
        return EMPTY;
      }),
    );
  }
}
