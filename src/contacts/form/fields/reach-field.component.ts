/*
 * Connects the inputs for phones and e-mail addresses to one form field, and lists the known
 * contacts that share an entry. Edits go back into the form as a whole list, from which the values
 * for the inputs and the lookup are derived again. Leaving an input starts the check for existing
 * contacts, and for an address also the search for a picture. Both services are injected, so their
 * results arrive through them and not through this component's own state.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import type { PhoneEntry } from '#core/user/user-profile';
import { EmailInputComponent } from '../../inputs/email-input.component';
import { PhoneFormComponent } from '../../inputs/phone-form.component';
import { ContactPictures } from '../contact-pictures.service';
import type { ContactForm } from '../contact-rules';
import { KnownContactsComponent } from '../known-contacts.component';
import { type KnownContact, KnownContacts } from '../known-contacts.service';

/**
 * The phones or e-mail addresses of the contact. Shows other contacts with the same ones, and finds pictures by e-mail
 * address.
 */
@Component({
  selector: 'reach-field',
  imports: [EmailInputComponent, KnownContactsComponent, PhoneFormComponent],
  template: `
    @if (kind() === 'phones') {
      <phone-form
        displayTitle
        [displayTypes]="!usable()"
        [phones]="phones()"
        [required]="field()().required()"
        (phonesChange)="change($event)"
        (onBlur)="known.checkIfContactExist('phone_number', $event.number, contact().db_id().value())"
      />
      <known-contacts
        field="phone_number"
        [contacts]="known.among('phone_number', numbers())"
        [usable]="usable()"
        (use)="use.emit($event)"
      />
    } @else {
      <email-input
        displayTitle
        [emails]="emails()"
        [required]="field()().required()"
        [showLoading]="pictures.showLoading()"
        [showProfilePictureButton]="!contact().profile_image_url().value()"
        [buttonTooltipMessage]="pictures.buttonTooltipMessage()"
        (emailsChange)="change($event)"
        (blur)="leaveEmail($event)"
        (onSearch)="pictures.getProfilePicture(emails()[$event] ?? '', contact())"
      />
      <known-contacts
        field="email"
        [contacts]="known.among('email', emails())"
        [usable]="usable()"
        (use)="use.emit($event)"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      gap: 8px;
    }
    known-contacts:empty {
      display: none;
    }
  `,
})
export class ReachFieldComponent {
  /**
   * Must match the value in the field, because the casts below trust it: 'phones' needs a list of
   * phone entries, 'emails' a list of strings.
   */
  readonly kind = input.required<'phones' | 'emails'>();
  readonly field = input.required<FieldTree<unknown>>();
  readonly contact = input.required<ContactForm>();
  /**
   * Passed on to the list of known contacts, whose choice is emitted by use. It also turns off the
   * display of phone types.
   */
  readonly usable = input(false);
  readonly use = output<KnownContact>();
  protected readonly known = inject(KnownContacts);
  protected readonly pictures = inject(ContactPictures);

  /**
   * A field without a value gives an empty list, so the inputs never receive null.
   */
  protected readonly phones = computed(() => (this.field()().value() as readonly PhoneEntry[] | null) ?? []);
  protected readonly numbers = computed(() => this.phones().map((phone) => phone.number));
  protected readonly emails = computed(() => (this.field()().value() as readonly string[] | null) ?? []);

  /**
   * Both inputs report here, which is why the type is open. The value replaces the list in the
   * form and isn't merged with it.
   */
  protected change(entries: unknown): void {
    this.field()().value.set(entries);
  }

  /**
   * Takes the address from the form by its row. A row that is no longer there counts as an empty
   * string. Neither call waits for the other, so a slow picture search doesn't hold up the check
   * for known contacts.
   */
  protected leaveEmail(index: number): void {
    const email = (this.emails()[index] ?? '').trim();
    void this.pictures.getPhotoProfile(email, this.contact());
    void this.known.checkIfContactExist('email', email, this.contact().db_id().value());
  }
}
