import { computed, effect, inject, type Signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, map, type Observable, of, tap } from 'rxjs';
import { Dialogs, type DialogText } from '#core/dialogs/dialogs.service';
import { type Destination, destination } from '#core/navigation/destination';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import type { PermissionEntry } from '#core/permissions/permission-store.service';
import { RequestError } from '#core/requests/request-error';
import type { AccessLevel } from '#core/user/user-rules';
import { type Contact, type ContactSummary, fillContact } from '../contact';
import type { ContactKind } from '../contact-enums';
import { ContactsService } from '../contacts.service';
import { ContactChanges } from '../list/contact-changes.service';
import { type ChosenContact, contactKey, toRow } from '../list/contact-key';
import { openContactForm } from '../inputs/contact-editor.service';
import type { DetailsKind } from './details-kinds';
import type { DetailsFailure } from '#widgets/details/details-placeholder.component';
import { openedRecord, type OpenedRecord } from '#widgets/details/opened-record';
import { LeadMigration } from './lead-migration.service';

export interface OpenedBy extends ChosenContact {
  /**
   * The deal or property from which the user opened the contact. It may allow reading a contact that is hidden
   * otherwise.
   */
  dealId: string;
  propertyID: string;
  /** A whole record, such as a revision, which is shown without reading it from the server. */
  given?: Contact | undefined;
}

const FINAL: Partial<Record<number, DetailsFailure>> = {
  403: { text: 'contact_not_permitted', icon: 'lock_outline', final: true },
  404: { text: 'contact_not_found', icon: 'person_off', final: true },
};

/** Old links may open a converted lead as a lead. Its tags show that it is a person now. */
const kindNow = ({ tags }: Contact, asked: ContactKind): ContactKind =>
  asked === 'lead' && tags?.includes('contact') && !tags.includes('lead') ? 'person' : asked;

/** The contact of a details screen, with its actions. Open lists are told of every change. */
export class OpenedContact {
  readonly #contacts = inject(ContactsService);
  readonly #migration = inject(LeadMigration);
  readonly #changes = inject(ContactChanges);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #kind: Signal<DetailsKind>;
  readonly #updated: (contact: Contact) => void;
  readonly #opened: OpenedRecord<Contact>;
  #telling = false;
  /** The key of the contact that the user has given to a colleague. */
  #givenAway = '';

  readonly record: Signal<Contact | undefined>;
  readonly whole: Signal<boolean>;
  readonly accessLevel = computed((): PermissionEntry | undefined => {
    const level = this.#opened.accessLevel();
    return level === undefined ? undefined : { at: this.#kind().area, access_level: level as AccessLevel };
  });
  readonly #isGone = computed(() => RequestError.from(this.#opened.failure()).status === 404);
  readonly failure = computed((): DetailsFailure | undefined => {
    const error = this.#opened.failure();
    if (!error) return undefined;
    const status = error instanceof RequestError ? error.status : 0;
    return FINAL[status] ?? { text: this.#kind().failed, icon: 'cloud_off', final: false };
  });

  constructor(kind: Signal<DetailsKind>, choice: Signal<OpenedBy>, updated: (contact: Contact) => void) {
    this.#kind = kind;
    this.#updated = updated;
    this.#opened = openedRecord({
      choice,
      known: ({ row, type }) => row && fillContact({ ...(row as Partial<Contact>), type }),
      read: ({ given, _id, code, db_id, type, propertyID, dealId }) => {
        if (given) return of({ record: fillContact({ ...given, type }) });
        return this.#contacts.getContact(_id, code, db_id, type, '', propertyID, dealId).pipe(
          map(({ contact, access_level }) => ({
            record: fillContact({ ...contact, type: kindNow(contact, type) }),
            accessLevel: access_level,
          })),
          tap({ error: (error: unknown) => this.#tellUnread(error, this.record() ?? choice()) }),
        );
      },
    });
    this.record = this.#opened.record;
    this.whole = this.#opened.whole;
    // The contact may be changed in a list, or on a page above this one.
    const isShown = (key: string): boolean =>
      [choice(), this.record()].some((contact) => contact && contactKey(contact) === key);
    this.#changes.changes
      .pipe(
        filter(({ key }) => !this.#telling && !this.#isGone() && isShown(key)),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.readAgain());
    // Remove a contact that another user has deleted from open lists.
    effect(() => {
      if (this.#isGone()) untracked(() => this.#announce(() => this.#changes.deleted(this.record() ?? choice())));
    });
  }

  readAgain(): void {
    this.#opened.readAgain();
  }

  /** Sends only the changed fields, to keep what other users have changed. */
  async change(changes: Partial<Contact>): Promise<void> {
    const { type } = this.#kind();
    const record = this.#current();
    const sent = { ...this.#contacts.getOnlyPersonRequiredFields(record), ...changes };
    await this.#tellFailure(async () =>
      this.#tell(await this.#opened.change(changes, () => this.#contacts.updateContact(sent, type))),
    );
  }

  async edit(): Promise<void> {
    const { type } = this.#kind();
    const before = this.#current();
    const saved = await openContactForm(this.#navigation, { ...before, type });
    if (!saved || saved === 'close') return;
    const contact = fillContact({ ...saved, type });
    this.#opened.replace(contact);
    this.#tell(contact);
    // A new manager may change the user's access level.
    if (contact.manager?.id === before.manager?.id) return;
    this.#givenAway = contactKey(contact);
    this.readAgain();
  }

  /** Forgets the edits that the server has refused. */
  async discardRefused(): Promise<void> {
    const { refused: _, ...kept } = this.#current();
    await this.#tellFailure(async () => {
      await firstValueFrom(this.#contacts.discardRefused(kept));
      this.#opened.replace(kept);
      this.#tell(kept);
    });
  }

  async delete(): Promise<void> {
    const { title, type, list, deleted } = this.#kind();
    const contact = this.#current();
    if (!(await this.#confirm({ title, yes: 'delete', danger: true }))) return;
    await this.#leave(this.#contacts.deleteContact(contact, type), contact, list, deleted);
  }

  async migrateToPerson(): Promise<void> {
    const lead = this.#current();
    if (!(await this.#confirm({ title: 'lead_migrate', yes: 'lead_migrate' }))) return;
    await this.#leave(
      this.#migration.migrate(lead),
      lead,
      destination('contacts-page', { show: `person-${lead.code}` }),
    );
  }

  /** Closes a contact that the user has given away and may not see any more. Tells of other failures. */
  #tellUnread(error: unknown, contact: ContactSummary): void {
    if (RequestError.from(error).status !== 403 || contactKey(contact) !== this.#givenAway)
      return this.#notices.error(this.#kind().failed);
    this.#announce(() => this.#changes.deleted(contact));
    this.#changes.deletedInList.next([contact]);
  }

  #current(): Contact {
    return untracked(this.record)!;
  }

  #confirm(text: DialogText): Promise<boolean> {
    return this.#dialogs.confirm({
      message: 'are_sure',
      no: 'cancel',
      ...text,
    });
  }

  /** Removes the contact from its list after the work, and opens the given screen. */
  async #leave(
    work: Observable<unknown>,
    contact: Contact,
    { name, params }: Destination,
    notice?: string,
  ): Promise<void> {
    await this.#tellFailure(async () => {
      await this.#dialogs.during(firstValueFrom(work, { defaultValue: undefined }));
      this.#announce(() => this.#changes.deleted(contact));
      if (notice) this.#notices.show(notice);
      await this.#navigation.setRoot(name, params);
    });
  }

  #tell(contact: Contact): void {
    this.#announce(() => this.#changes.saved(toRow(contact)));
    this.#updated(contact);
  }

  /** Tells lists of a change without reading the contact again here. */
  #announce(news: () => void): void {
    this.#telling = true;
    news();
    this.#telling = false;
  }

  async #tellFailure(work: () => Promise<void>): Promise<void> {
    try {
      await work();
    } catch (key) {
      this.#notices.error(typeof key === 'string' ? key : 'contact_update_error');
    }
  }
}
