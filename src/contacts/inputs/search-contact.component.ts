/*
 * Lets the user pick contacts or users from a list that follows the typed text. The text and a
 * retry counter form `#question`; each new question cancels the one before and leads to an
 * `#answer`, from which the loading state, the failure and the rows derive. An empty text asks for
 * the latest entries, other text goes to the finder after a pause. With single selection a choice
 * is emitted at once, with multiple selection it is collected in `picked`.
 */
import { booleanAttribute, Component, computed, inject, input, output, signal, viewChild } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, type Observable, of, startWith, switchMap, timer } from 'rxjs';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { ChoiceListComponent, type ChoiceState } from '#widgets/popovers/choice-list.component';
import { contactName } from '../contact';
import {
  ContactLinkTypeEnum,
  type SearchContactOption,
  SearchContactOptionEnum,
  type SearchOption,
  SearchOptionEnum,
} from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { ContactCreation } from './contact-creation.service';
import { ContactFinder } from './contact-finder.service';
import { FoundContactComponent, type FoundContact } from './found-contact.component';

/**
 * Debounce of typed text, in milliseconds.
 */
const PAUSE = 300;

/**
 * The state of one question: empty while it runs, then with either `rows` or `failed`.
 */
interface Answer {
  rows?: readonly FoundContact[];
  failed?: boolean;
}

/** Picks one or several contacts or users. Before the user types, it offers the newest contacts. */
@Component({
  selector: 'search-contact',
  imports: [ChoiceListComponent, FoundContactComponent, InputFieldComponent, ItemEmptyMessageComponent, TranslatePipe],
  templateUrl: './search-contact.component.html',
  styleUrl: './search-contact.component.css',
})
export class SearchContactComponent {
  readonly searchOption = input<SearchOption>(SearchOptionEnum.Contact);
  readonly searchContactOption = input<SearchContactOption>(SearchContactOptionEnum.All);
  /** A translated text. */
  readonly title = input('');
  readonly placeholder = input('');
  readonly multipleSelection = input(false, { transform: booleanAttribute });
  /** Whether to offer the agency's users too. */
  readonly getUsers = input(false, { transform: booleanAttribute });
  /** Whether to offer leads too. */
  readonly globalSearch = input(true, { transform: booleanAttribute });
  /** The e-mail address of a user who isn't offered, usually the current user. */
  readonly userLoggedEmail = input('');
  /** Whether to offer creating a contact that isn't found. Filters switch it off. */
  readonly creates = input(true, { transform: booleanAttribute });
  readonly emityEntity = output<FoundContact | readonly FoundContact[]>();
  readonly onClose = output<void>();

  readonly #finder = inject(ContactFinder);
  readonly #contacts = inject(ContactsService);
  readonly #creation = inject(ContactCreation);
  protected readonly list = viewChild<ChoiceListComponent<FoundContact>>('list');
  protected readonly text = signal<FieldValue>('');
  readonly #attempt = signal(0);
  /**
   * Each recomputation makes a new object, which counts as a change. Raising `#attempt` therefore
   * asks again even though the text is the same.
   */
  readonly #question = computed(() => ({ text: String(this.text() ?? '').trim(), attempt: this.#attempt() }));

  /**
   * `startWith` clears the last answer at once, so loading shows during the pause too. Errors are
   * caught inside the outer `switchMap`; further out, the first failure would end the stream and
   * later questions would get no answer.
   */
  readonly #answer = toSignal(
    toObservable(this.#question).pipe(
      switchMap(({ text }) =>
        timer(text ? PAUSE : 0).pipe(
          switchMap(() => (text ? this.#find(text) : this.#latest())),
          map((rows): Answer => ({ rows })),
          catchError(() => of<Answer>({ failed: true })),
          startWith<Answer>({}),
        ),
      ),
    ),
    { initialValue: {} as Answer },
  );
  /**
   * An empty array is truthy, so a search without results counts as finished.
   */
  protected readonly loading = computed(() => !this.#answer().rows && !this.#answer().failed);
  protected readonly failed = computed(() => !!this.#answer().failed);
  /**
   * An empty `userLoggedEmail` turns the filter off. Addresses are compared exactly, including
   * case.
   */
  protected readonly rows = computed(() =>
    (this.#answer().rows ?? []).filter((row) => !this.userLoggedEmail() || row.email !== this.userLoggedEmail()),
  );

  protected readonly offersCreation = computed(
    () => this.creates() && this.searchOption() === SearchOptionEnum.Contact && this.#creation.allowed(),
  );
  /**
   * 'nobody_yet' appears only for contacts and without text, when even the latest ones are none.
   */
  protected readonly emptyMessage = computed(() => {
    if (this.#question().text) return 'nobody_found';
    return this.searchOption() === SearchOptionEnum.Contact ? 'nobody_yet' : 'nobody_found';
  });

  protected readonly picked = signal<readonly FoundContact[]>([]);
  /**
   * The set is built once per change of `picked`, so each row needs just one lookup.
   */
  protected readonly stateOf = computed(() => {
    const picked = new Set(this.picked().map(keyOf));
    return (row: FoundContact): ChoiceState => ({ name: contactName(row), selected: picked.has(keyOf(row)) });
  });

  protected choose(row: FoundContact): void {
    if (!this.multipleSelection()) return this.emityEntity.emit(row);
    // Toggles the row. With [A, B], choosing B leaves [A], which is shorter, so B is removed;
    // choosing C removes nothing, so it is appended: [A, B, C]. Keys are compared because a later
    // search may return another object for the same contact.
    const others = this.picked().filter((other) => keyOf(other) !== keyOf(row));
    this.picked.update((picked) => (others.length < picked.length ? others : [...picked, row]));
  }

  protected onKey(event: KeyboardEvent): void {
    const [first] = this.rows();
    // Without rows, both keys keep their default behaviour.
    if (!first || (event.key !== 'ArrowDown' && event.key !== 'Enter')) return;
    event.preventDefault();
    // Enter in an empty box picks nobody, although the latest entries are listed.
    if (event.key === 'ArrowDown') this.list()?.focus();
    else if (this.text()) this.choose(first);
  }

  /** Creates a contact, adds it to those already picked, and closes the picker. */
  protected async create({ currentTarget }: Event): Promise<void> {
    // `currentTarget` is read in the parameter, during the event's dispatch; after an `await` it
    // would be null.
    const created = await this.#creation.createContactLink(
      currentTarget as Element,
      this.#question().text,
      this.searchContactOption(),
    );
    // Without a created contact nothing is emitted, and the picks stay.
    if (created) this.emityEntity.emit(this.multipleSelection() ? [...this.picked(), created] : created);
  }

  protected tryAgain(): void {
    this.#attempt.update((attempt) => attempt + 1);
  }

  #find(text: string): Observable<readonly FoundContact[]> {
    if (this.searchOption() === SearchOptionEnum.User) return this.#finder.users(text);
    const kind = this.searchContactOption();
    // Realtors are searched among users too, even if `getUsers` is off.
    const withUsers = this.getUsers() || kind === SearchContactOptionEnum.Realtor;
    return this.#finder.find(
      withUsers ? ContactLinkTypeEnum.Link : ContactLinkTypeEnum.Contact,
      text,
      this.#contactType(),
    );
  }

  #latest(): Observable<readonly FoundContact[]> {
    if (this.searchOption() === SearchOptionEnum.User) return this.#finder.users();
    const kind = this.#contactType();
    // Only a person or organization kind is sent as a filter; 'all' and undefined both leave it
    // out.
    return this.#contacts
      .getContacts('recently_created', {}, { limit: 30, ...(kind && kind !== 'all' && { contact_type: kind }) })
      .pipe(map(({ contacts }) => contacts));
  }

  /** The search's `contactType`; undefined also finds leads. */
  #contactType(): string | undefined {
    // Person and organization pass through unchanged. Of the others, `All` gives undefined with
    // `globalSearch` and 'all' without it, while `Contact` gives 'all' in both cases.
    const kind = this.searchContactOption();
    if (kind === SearchContactOptionEnum.Person || kind === SearchContactOptionEnum.Organization) return kind;
    return kind === SearchContactOptionEnum.Contact || !this.globalSearch() ? 'all' : undefined;
  }
}

/**
 * The prefix keeps a user and a contact with the same `db_id` apart, as 'user-7' and 'contact-7'.
 * Every type but 'user' counts as a contact.
 */
function keyOf({ type, db_id }: FoundContact): string {
  return `${type === 'user' ? 'user' : 'contact'}-${db_id}`;
}
