/*
 * Keeps the chips of one recipient field and searches for people while the user types. The text
 * goes through a single stream that waits, searches and fills `contacts`, from which the keyboard
 * handler takes the active row. Picked rows and typed addresses both end in `addContact`, which
 * changes the chips first and then informs the host. The chips are derived again when the host's
 * addresses or the known people change, so a local change lasts only if the host stores it.
 */
import {
  Component,
  computed,
  type ElementRef,
  inject,
  input,
  linkedSignal,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, map, type Observable, of, Subject, switchMap, timer } from 'rxjs';
import { ContactLinkTypeEnum, type MailRecipientType, MailRecipientTypeEnum } from '#contacts/contact-enums';
import { ContactFinder } from '#contacts/inputs/contact-finder.service';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { SuggestionListComponent } from '#widgets/fields/suggestions/suggestion-list.component';
import { SuggestionRowComponent } from '#widgets/fields/suggestions/suggestion-row.component';
import { rowAfterKey } from '#widgets/popovers/list-keys';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import {
  type Addressable,
  chipsFor,
  hasAddress,
  readAddresses,
  type Recipient,
  type RecipientChange,
  type RecipientKind,
  toRecipient,
  TYPED,
  typedRecipient,
} from './recipient';

/**
 * Milliseconds without typing before a search starts.
 */
const PAUSE = 200;
/**
 * Shorter texts, counted after trimming, clear the results instead of searching.
 */
const SHORTEST = 2;
const MOST = 12;
let nextId = 0;

/**
 * The recipients of one kind, as chips, with a field that finds contacts and accepts addresses. The host stores the
 * addresses: it updates `emails` on `emailInsert` and `emailRemove`.
 */
@Component({
  selector: 'mail-search',
  imports: [
    ProfileImageComponent,
    SeparateLineComponent,
    SuggestionListComponent,
    SuggestionRowComponent,
    TranslatePipe,
  ],
  templateUrl: './mail-search.component.html',
  styleUrl: './mail-search.component.css',
})
export class MailSearchComponent {
  readonly type = input<RecipientKind | ''>('');
  readonly emails = input<readonly string[]>([]);
  readonly mailRecipientType = input<MailRecipientType>(MailRecipientTypeEnum.Contact);
  /** The only recipient: no other can be added until their chip is removed. */
  readonly contact = input<Addressable | null>();
  /** People whose chips show their name in place of the address. */
  readonly known = input<readonly Recipient[]>([]);
  /** Shows the host's addresses instead of the names of known people. */
  readonly isNewContactEmails = input(false);
  /** Shows each recipient's address beside the first name. */
  readonly showAddresses = input(false);
  /** The results of the search. */
  readonly contacts = model<readonly Recipient[]>([]);
  readonly emailInsert = output<RecipientChange>();
  readonly emailRemove = output<RecipientChange>();

  readonly #finder = inject(ContactFinder);
  readonly #typing = new Subject<string>();
  protected readonly box = viewChild<ElementRef<HTMLInputElement>>('box');
  protected readonly typed = TYPED;
  /**
   * The counter is shared by all instances on the page, so several fields get different ids, such
   * as `recipients-0` and `recipients-1`.
   */
  protected readonly listId = `recipients-${nextId++}`;
  protected readonly trouble = signal('');
  /**
   * Returns to the first row with each new set of results. Otherwise the index could point past
   * the end of a shorter list.
   */
  protected readonly activecontactIndex = linkedSignal({ source: this.contacts, computation: () => 0 });

  /**
   * Computed so that the same object is kept while the contact is unchanged: `hasContact` compares
   * by identity and would miss a fresh copy.
   */
  readonly #given = computed(() => {
    const contact = this.contact();
    return contact ? toRecipient(contact) : undefined;
  });
  readonly #host = computed(() => ({
    emails: this.emails(),
    known: this.isNewContactEmails() ? [] : [this.#given() ?? [], this.known()].flat(),
  }));
  protected readonly listRecipients = linkedSignal<{ emails: readonly string[]; known: Recipient[] }, Recipient[]>({
    source: this.#host,
    // The host returns plain addresses. Passing in the previous chips as well keeps the details of
    // people who were picked from the search and aren't among the known ones.
    computation: ({ emails, known }, before) => chipsFor(emails, [...known, ...(before?.value ?? [])]),
  });
  protected readonly hasContact = computed(() => this.listRecipients().some((chip) => chip === this.#given()));

  constructor() {
    // The pause is part of the inner stream, so `switchMap` cancels a waiting or running search as
    // soon as new text arrives. If "an" is followed by "ann" within 200 ms, only "ann" is
    // searched. An empty text skips the pause, which makes `#typing.next('')` the way to close the
    // list and drop late results.
    const find = (text: string): Observable<Recipient[]> =>
      text.length < SHORTEST ? of([]) : timer(PAUSE).pipe(switchMap(() => this.#find(text)));
    this.#typing.pipe(switchMap(find), takeUntilDestroyed()).subscribe((found) => this.contacts.set(found));
  }

  setFocus(): void {
    this.box()?.nativeElement.focus();
  }

  /** Turns the typed addresses into chips. Returns false, and shows an error, if one is invalid. */
  takeTyped(): boolean {
    // An empty field counts as valid. Text from which no address can be read stays in the field,
    // for the user to correct.
    const text = this.box()?.nativeElement.value.trim() ?? '';
    const addresses = readAddresses(text);
    // A search result with the same address is preferred, so that the chip carries the contact and
    // not just the typed text.
    for (const address of addresses)
      this.addContact(this.contacts().find(({ email }) => email === address) ?? typedRecipient(address));
    this.trouble.set(text && !addresses.length ? 'mail_recipient_invalid' : '');
    return !this.trouble();
  }

  protected search(text: string): void {
    this.trouble.set('');
    this.#typing.next(text.trim());
  }

  protected addContact(recipient: Recipient): void {
    // The field and the results are cleared before the check for duplicates, so a repeated address
    // disappears from the field without adding a second chip or emitting.
    this.box()!.nativeElement.value = '';
    this.search('');
    if (this.listRecipients().some(({ email }) => hasAddress([email], recipient.email))) return;
    this.listRecipients.update((chips) => [...chips, recipient]);
    // Emitted after the update, so `contacts` already includes the new recipient.
    this.emailInsert.emit({ contactLastSelected: recipient, contacts: this.listRecipients() });
  }

  protected removeContact(index: number): void {
    // `at` accepts -1 for the last chip, which Backspace uses. Without chips it returns undefined
    // and nothing is emitted.
    const recipient = this.listRecipients().at(index);
    if (!recipient) return;
    this.listRecipients.update((chips) => chips.filter((chip) => chip !== recipient));
    this.emailRemove.emit({ contactLastSelected: recipient, contacts: this.listRecipients() });
    this.setFocus();
  }

  protected cleanSearch(): void {
    this.takeTyped();
    // Closes the list even if `takeTyped` added nothing. `search('')` would also erase the error
    // that `takeTyped` may just have shown.
    this.#typing.next('');
  }

  /**
   * The order of the branches matters: a highlighted result takes Enter and Tab before the typed
   * text is tried. Keys that no branch handles return early and keep their normal effect, such as
   * Tab leaving the field when there are no results.
   */
  protected inputkeyevent(event: KeyboardEvent): void {
    const { key } = event;
    const text = (event.target as HTMLInputElement).value;
    const found = this.contacts();
    const match = found[this.activecontactIndex()];
    const isWhole = readAddresses(text).length > 0;
    // Ignoring repeats means that holding Backspace to empty the field doesn't go on to delete
    // chips.
    if (key === 'Backspace' && !text && !event.repeat) this.removeContact(-1);
    else if (key === 'Escape' && match) this.#typing.next('');
    else if ((key === 'ArrowDown' || key === 'ArrowUp') && match)
      this.activecontactIndex.update((row) => rowAfterKey(key, row, found.length, () => false)!);
    // A complete address is added as typed, unless the user has moved to another result.
    else if ((key === 'Enter' || key === 'Tab') && match && (!isWhole || this.activecontactIndex()))
      this.addContact(match);
    else if (key === 'Enter' || (isWhole && [',', ';', ' '].includes(key))) this.takeTyped();
    else return;
    // Keeps a handled key from acting twice, for example a comma from being typed into the field
    // that was just emptied.
    event.preventDefault();
  }

  /** A click anywhere in the line focuses the field. */
  protected onPress(event: MouseEvent): void {
    if ((event.target as Element).closest('input, button')) return;
    event.preventDefault();
    this.setFocus();
  }

  protected addressesOf({ name, emails }: Recipient): string {
    // Lists only those of the person's addresses that the host has stored, one per line below the
    // name. An empty name leaves no blank line.
    return [name, ...emails.filter((address) => hasAddress(this.emails(), address))].filter(Boolean).join('\n');
  }

  #find(text: string): Observable<Recipient[]> {
    const kind = this.mailRecipientType();
    const found =
      kind === MailRecipientTypeEnum.User
        ? this.#finder.users(text)
        : this.#finder.find(
            ContactLinkTypeEnum.Contact,
            text,
            kind === MailRecipientTypeEnum.Lead ? 'lead' : undefined,
          );
    // The limit comes last so that unusable rows don't take up places: of 15 rows with two
    // inactive and one without an address, 12 remain. Rows that don't state `active` are kept.
    return found.pipe(
      map((rows) =>
        rows
          .filter(({ active }) => active !== false)
          .map(toRecipient)
          .filter(({ email }) => email)
          .slice(0, MOST),
      ),
      catchError(() => {
        // Caught inside the inner stream, because an error reaching `#typing` would end its
        // subscription and no later text would be searched.
        this.trouble.set('mail_recipient_search_error');
        return of([]);
      }),
    );
  }
}
