/*
 * Drafts a contact from a search text, lets the user complete it, saves it on the server and
 * closes the popover with the result. The draft lives in one writable signal that the form, the
 * type chips and the phone and e-mail lists share. The popover returns a contact either after a
 * successful save or when the user takes a known contact that a list field offers. A failed save
 * comes back as a form error instead, so the popover stays open and the input is kept.
 */
import { Component, computed, DestroyRef, inject, input, linkedSignal } from '@angular/core';
import { type FieldTree, form, submit, type ValidationError } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import type { FieldGroups } from '#core/fields/custom-field';
import { ConnectionStatusService } from '#core/environment/connection-status.service';
import { Screen } from '#core/navigation/screen';
import { FormWrites } from '#core/requests/form-writes.service';
import type { PhoneEntry } from '#core/user/user-profile';
import type { ContactKind } from '../../contact-enums';
import { ContactsService } from '../../contacts.service';
import { homeCountry } from '../../inputs/home-country';
import { fromForm } from '../contact-changes';
import { ContactPictures } from '../contact-pictures.service';
import { groupRules, nameRules } from '../contact-rules';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { isRefusal } from '#widgets/forms/save-attempts';
import { type KnownContact, KnownContacts } from '../known-contacts.service';
import { NameFieldsComponent } from '../fields/name-fields.component';
import { quickContact, withNames } from '../quick-contact';
import { ReachFieldComponent } from '../fields/reach-field.component';
import { NewContacts } from '../new-contacts.service';
import { refusedField } from '../refusals';

/** The new contact, as the popover returns it. */
export interface CreatedContact {
  db_id: string;
  /**
   * Equal to `db_id` in both places that build this object.
   */
  db_key: string;
  code: string;
  type: ContactKind;
  name: string;
  /**
   * Left out if the user took a known contact instead of creating one.
   */
  emails?: string[];
  /**
   * The first phone of the list, or null if the list is empty. Left out for a known contact.
   */
  phone?: PhoneEntry | null;
}

/** A short form that creates a contact from within another record's form. */
@Component({
  selector: 'create-contact-popover',
  imports: [NameFieldsComponent, OptionChipsComponent, ReachFieldComponent, TranslatePipe],
  template: `
    <h2>{{ 'quick_create' | translate }}</h2>
    <form novalidate (submit)="save($event)">
      @if (!contactType()) {
        <option-chips
          translated
          [label]="'type' | translate"
          [options]="kinds"
          [value]="record().type"
          (valueChange)="setType($any($event))"
        />
      }
      <name-fields [contact]="form" />
      @for (list of lists(); track list.kind) {
        <reach-field [kind]="list.kind" [field]="list.field" [contact]="form" [usable]="true" (use)="use($event)" />
      }
      @for (error of form().errors(); track error) {
        <p role="alert">{{ error.message ?? '' | translate }}</p>
      }
      <div class="buttons">
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button type="submit" class="button main" [disabled]="form().submitting()">{{ 'create' | translate }}</button>
      </div>
    </form>
  `,
  styles: `
    :host {
      display: block;
      inline-size: min(440px, 100vw - 16px);
      padding: 20px;
    }
    h2 {
      margin: 0 0 16px;
      font-size: 16px;
      line-height: 24px;
    }
    form {
      display: grid;
      gap: 16px;
    }
    p {
      margin: 0;
      color: var(--danger);
    }
    .buttons {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
    }
  `,
  providers: [ContactPictures, KnownContacts],
})
export class CreateContactPopoverComponent {
  /** The search text that found no contact. */
  readonly inputText = input('');
  /** Set if the caller needs a certain kind; otherwise the user chooses. */
  readonly contactType = input<'person' | 'organization' | ''>('');
  readonly #contacts = inject(ContactsService);
  readonly #connection = inject(ConnectionStatusService);
  /**
   * Read once, when the popover is built. It is null without a current user, and the contact is
   * then sent with a null manager.
   */
  readonly #manager = inject(NewContacts).manager();
  readonly #home = homeCountry();
  readonly screen = inject<Screen<CreatedContact>>(Screen);
  protected readonly kinds = ['person', 'organization'];

  /**
   * Derived from the inputs but writable, because the form stores its edits here. A change of
   * `inputText` or `contactType` builds a new draft and drops those edits. Without a required kind
   * the draft starts as a person.
   */
  protected readonly record = linkedSignal(() =>
    quickContact(this.inputText(), this.contactType() || 'person', this.#home),
  );
  protected readonly form = form(this.record, (contact) => {
    nameRules(contact);
    groupRules(contact);
  });
  /**
   * Finds the lists by position: `quickContact` puts the phones in the first row of the group and
   * the e-mails in the second, with one field in each row. Both rows must exist, or reading
   * `.value` fails. `#create` relies on the same order.
   */
  protected readonly lists = computed(() => {
    const [[phones] = [], [emails] = []] = [...(this.form.fields as FieldTree<FieldGroups>)['group_contact']!].map(
      (row) => [...row],
    );
    return [
      { kind: 'phones', field: phones!.value as FieldTree<unknown> },
      { kind: 'emails', field: emails!.value as FieldTree<unknown> },
    ] as const;
  });

  constructor() {
    // Functions rather than values, so that each call reads the form's current state.
    const state = { isChanged: () => this.form().dirty(), isSaving: () => this.form().submitting() };
    inject(FormWrites).follow(state, inject(DestroyRef));
  }

  /**
   * Carries the typed name over to the other kind. "Zuleica" and "e Filhos" become the
   * organization name "Zuleica e Filhos"; switching back splits it at the first space again. The
   * new type has to be in the record before `withNames` runs, because that function chooses the
   * name fields by type. Phones and e-mails stay as they are.
   */
  protected setType(type: 'person' | 'organization'): void {
    this.record.update((record) =>
      withNames({ ...record, type }, record.name || `${record.firstname} ${record.lastname}`.trim()),
    );
  }

  /**
   * Returns an existing contact without saving anything; the draft is dropped.
   */
  protected use({ db_id, code = '', type, name = '' }: KnownContact): void {
    this.screen.close({ db_id, db_key: db_id, code, type, name } satisfies CreatedContact);
  }

  /**
   * Stops the browser's own submission, which would load a page, and sends the form through
   * `submit`. An empty error summary also passes `every`, so a form without errors is sent; one
   * error of another sort is enough to hold it back.
   */
  protected save(event: Event): void {
    event.preventDefault();
    // A refusal must not keep the form from being sent again.
    const ignoreValidators = this.form().errorSummary().every(isRefusal) ? 'all' : 'pending';
    // `submitting()` is true while the action runs, which disables the submit button. Errors that
    // the action resolves with are attached to the field they name, or else to the whole form.
    void submit(this.form, { ignoreValidators, action: () => this.#create() });
  }

  /**
   * Resolves with undefined once the popover is closed with the new contact, or with an error for
   * `submit` to show. The type is split off because the service takes it as a separate argument.
   */
  async #create(): Promise<ValidationError.WithOptionalFieldTree | undefined> {
    const { type, ...contact } = fromForm(this.record(), this.record());
    try {
      // Save on the server even in the installed app: the caller links the contact by the server's key.
      const { db_id, code } = await firstValueFrom(
        this.#contacts.insertContactWS({ ...contact, manager: this.#manager }, type),
      );
      // Persons have an empty `name`, so theirs is joined from its parts. Trimming removes the
      // space that is left if one part is empty.
      const name = contact.name || `${contact.firstname} ${contact.lastname}`.trim();
      const [phones, emails] = this.lists().map(({ field }) => field().value());
      const [phone = null] = phones as PhoneEntry[];
      this.screen.close({ db_id, db_key: db_id, code, type, name, emails: emails as string[], phone });
      return undefined;
    } catch (key) {
      // The device can't create it: the caller needs the server's key.
      const message = this.#connection.online() ? String(key) : 'without_connection_message';
      // A key containing "_lastname_" marks the last name, for example. If no field matches, as
      // with the connection message, the error carries no `fieldTree` and appears above the
      // buttons.
      const fieldTree = refusedField(this.form, message);
      return { kind: 'refused', message, ...(fieldTree && { fieldTree }) };
    }
  }
}
