import {
  afterNextRender,
  booleanAttribute,
  Component,
  computed,
  inject,
  Injector,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type BankAccountEntry, type Contact, type ContactLink, contactName, newBankAccount } from '../contact';
import { type ContactLinkType, ContactLinkTypeEnum } from '../contact-enums';
import { ContactCreation } from './contact-creation.service';
import { ContactEditor } from './contact-editor.service';
import type { FoundContact } from './found-contact.component';
import { CREATES, LinkSearchComponent } from './link-search.component';

type ChosenLink = ContactLink & { image_url?: string | null; bank_data?: Contact['bank_data'] };

/**
 * Links a record to a contact or a user. The chosen contact replaces the search box; with `multiple` both are shown.
 * The parent component gets every choice and may pass back a changed link.
 */
@Component({
  selector: 'links',
  imports: [LinkSearchComponent, ProfileImageComponent, TranslatePipe],
  templateUrl: './links.component.html',
  styleUrl: './links.component.css',
  host: { '[class.has-contacts]': 'getContactLinks().length > 0', '[class.has-label]': '!!label()' },
})
export class LinksComponent {
  readonly contactLink = input<ChosenLink | null>();
  readonly contactLinks = input<readonly ChosenLink[]>([]);
  /** A fixed list to choose from, instead of a search. */
  readonly contactList = input<readonly FoundContact[]>();
  readonly multiple = input(false, { transform: booleanAttribute });
  readonly searchType = input<ContactLinkType>(ContactLinkTypeEnum.Contact);
  readonly contactType = input<string>();
  /** `label` and `placeholder` are translated texts. */
  readonly label = input('');
  readonly placeholder = input('');
  /**
   * The translation key of an extra entry above the results, for contacts that aren't found. The keys in `CREATES` open
   * the form of a new contact.
   */
  readonly notFoundOptionCaption = input('');
  readonly removeLink = input(true, { transform: booleanAttribute });
  readonly required = input(true, { transform: booleanAttribute });
  /** See `TextFieldBase`. */
  readonly requiredText = input<string>();
  /** The parent component takes the text of `blur`, so that nobody need be chosen. */
  readonly keepsText = input(false, { transform: booleanAttribute });
  /** Whether a click on a chosen contact opens its form, for example to complete bank accounts. */
  readonly editContact = input(false, { transform: booleanAttribute });

  readonly linkSelected = output<FoundContact>();
  readonly linkRemoved = output<ContactLink>();
  readonly linksChanged = output<readonly ChosenLink[]>();
  /** Emits the search box, the anchor of a popover. */
  readonly notFoundOptionSelected = output<Element>();
  readonly inputText = output<string>();
  readonly contactsFound = output<readonly FoundContact[]>();
  readonly blurred = output<string>({ alias: 'blur' });

  readonly #editor = inject(ContactEditor);
  readonly #creation = inject(ContactCreation);
  readonly #injector = inject(Injector);
  protected readonly search = viewChild(LinkSearchComponent);
  readonly #links = linkedSignal((): readonly ChosenLink[] => {
    const link = this.contactLink();
    return link && contactName(link) ? [link] : this.contactLinks();
  });
  protected readonly getContactLinks = computed(() => this.#links().filter((link) => contactName(link)));
  protected readonly canRemove = computed(() => this.removeLink() || this.searchType() === ContactLinkTypeEnum.Manager);
  /** The entries of `contactList` that aren't chosen yet. */
  protected readonly free = computed(() => {
    const chosen = new Set(this.getContactLinks().map((link) => link.db_id ?? link.id));
    return this.contactList()?.filter((contact) => !chosen.has(contact.db_id));
  });
  /** With a `contactList`, the search box is hidden until the user adds another contact. */
  protected readonly adding = signal(false);
  protected readonly showsSearch = computed(
    () => !this.getContactLinks().length || this.adding() || (this.multiple() && !this.contactList()),
  );
  protected readonly showsAdd = computed(() => this.multiple() && !this.showsSearch() && !!this.free()?.length);
  protected readonly contactLinkName = contactName;
  readonly #creates = computed(() => CREATES.includes(this.notFoundOptionCaption()));
  protected readonly caption = computed(() =>
    this.#creates() && !this.#creation.allowed() ? '' : this.notFoundOptionCaption(),
  );

  protected async leaveUnfound(element: Element): Promise<void> {
    this.notFoundOptionSelected.emit(element);
    if (!this.#creates()) return;
    const created = await this.#creation.createContactLink(element, this.search()?.value() ?? '', this.contactType());
    if (created) this.onAddContact(created);
  }

  protected onAddContact(contact: FoundContact): void {
    const link: ChosenLink = { ...contact, type: contact.type as ContactLink['type'] };
    this.#links.update((links) => (this.multiple() ? [...links, link] : [link]));
    this.adding.set(false);
    this.linkSelected.emit(contact);
  }

  protected onClickAdd(): void {
    this.adding.set(true);
    afterNextRender(() => this.search()?.focus(), { injector: this.#injector });
  }

  protected leave(text: string): void {
    this.adding.set(false);
    this.blurred.emit(text);
  }

  protected removeLinkSelected(link: ChosenLink): void {
    this.#links.update((links) => links.filter((other) => other !== link));
    this.linkRemoved.emit(link);
  }

  /** Opens the contact's form, at the bank accounts if there is none yet. */
  protected async openContact(link: ChosenLink): Promise<void> {
    if (!this.editContact() || !link.type) return;
    const contact = await this.#editor.read(link.code ?? '', link.db_id ?? link.id ?? '', link.type, link.database);
    if (!contact) return;
    const needsAccount = !contact.bank_data?.length;
    const edited = await this.#editor.edit(
      needsAccount ? { ...contact, bank_data: [newBankAccount()] } : contact,
      needsAccount ? 'banks-container' : '',
    );
    if (!edited || edited === 'close') return;
    const known = Object.entries(edited).filter(([field]) => field in link);
    const changed: ChosenLink = {
      ...link,
      ...Object.fromEntries(known),
      bank_data: edited.bank_data.filter(isComplete),
    };
    this.#links.update((links) => links.map((other) => (other === link ? changed : other)));
    this.linksChanged.emit(this.#links());
  }
}

function isComplete({ bank_name, agency, account, action }: BankAccountEntry): boolean {
  return !!bank_name && !!agency && !!account && action !== 'DELETE';
}
