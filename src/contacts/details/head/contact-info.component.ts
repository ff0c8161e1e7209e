/*
 * Supplies the head of the details with the number to call and the chat profile, and runs its
 * call, message and e-mail actions. Each of these actions waits for ContactReach and gives the
 * result to #tell, which informs the parent only if something was kept. Opening the chat profile
 * just hands an address to the device and reports nothing.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PhoneEntry } from '#core/user/user-profile';
import { Device } from '#platform/device/device';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { Contact } from '../../contact';
import { type MailRecipientType, MailRecipientTypeEnum } from '../../contact-enums';
import { ContactReach } from '../contact-reach.service';
import { chatProfileAddress } from '../outside-pages';

/** The head of a contact's details: picture, name, and buttons to call or write. */
@Component({
  selector: 'contact-info',
  imports: [ProfileImageComponent, TranslatePipe],
  templateUrl: './contact-info.component.html',
  styleUrl: './contact-info.component.css',
})
export class ContactInfoComponent {
  readonly contact = input.required<Contact>();
  readonly contactID = input('');
  readonly contactType = input('');
  readonly name = input('');
  readonly email = input<readonly string[] | null>();
  readonly phone = input<PhoneEntry | null>();
  readonly cellphone = input<PhoneEntry | null>();
  readonly private = input(false);
  readonly inactive = input(false);
  /** Whether the birthday is known. */
  readonly birthday = input(false);
  readonly profileImageUrl = input<string | null>('');
  /** Set for a revision from the history, which offers no calls or messages. */
  readonly readonly = input(false);
  readonly mailRecipientType = input<MailRecipientType>(MailRecipientTypeEnum.Contact);
  /** The agency's key at the support chat. */
  readonly websiteID = input('');
  /** Emits after a call or message was saved as an activity. */
  readonly updatedTimeline = output<unknown>();

  readonly #reach = inject(ContactReach);
  readonly #device = inject(Device);

  /**
   * Takes the first entry that has a number, with the phone before the cellphone. A phone with an
   * empty number is passed over for the cellphone, and if neither has one the result is undefined.
   */
  protected readonly toCall = computed(() => [this.phone(), this.cellphone()].find((phone) => phone?.number));
  protected readonly chatProfile = computed(() => chatProfileAddress(this.websiteID(), this.contact()));

  protected async callContact(phone: PhoneEntry): Promise<void> {
    // The inputs are read before the wait, so the call stays tied to this contact even if another
    // one is shown in the meantime.
    const reached = { contactId: this.contactID(), contactType: this.contactType(), name: this.name() };
    this.#tell(await this.#reach.call(phone, reached));
  }

  protected async whatsappShare(phone: PhoneEntry): Promise<void> {
    this.#tell(await this.#reach.whatsapp(phone, this.contact()));
  }

  protected async sendEmail(): Promise<void> {
    // Unlike the e-mail action in the details card, this takes the recipient type from an input
    // and doesn't derive it from the contact type.
    const reached = {
      contactId: this.contactID(),
      contactType: this.contactType(),
      mailRecipientType: this.mailRecipientType(),
    };
    // Null or undefined addresses become an empty list, so the service is called in that case too.
    this.#tell(await this.#reach.email(this.email() ?? [], reached));
  }

  protected goToProfile(address: string): void {
    this.#device.openInSystem(address);
  }

  /**
   * A falsy result means that there is no new activity, so the parent gets no event. If the action
   * fails, the error is thrown before this is reached.
   */
  #tell(kept: unknown): void {
    if (kept) this.updatedTimeline.emit(kept);
  }
}
