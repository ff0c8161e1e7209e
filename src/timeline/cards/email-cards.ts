/*
 * Draws an e-mail in a timeline through one template shared by two components, which differ in
 * where they read their facts. The abstract base fetches the full e-mail by its key and passes the
 * parts to the details dialog. The subclasses supply the signals it leaves open: whether the mail
 * was sent, how its delivery went, and whether the dialog is read-only. The delivery state is
 * computed from `sent`, so a change to that test changes both.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, Directive, inject, input, type Signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { MailService } from '#mail/mail.service';
import type { EntryDetails } from '../entry-details';
import { LARGE } from '#core/navigation/modal-sizes';
import { DatedCard } from './card-base';
import { type DeliveryState, emailDelivery, wasSent } from './delivery';
import { DeliveryMarkComponent } from './delivery-mark.component';
import { EntryCardComponent } from './entry-card.component';

const IMPORTS = [DeliveryMarkComponent, EntryCardComponent, LowerCasePipe, SafeHtmlPipe, TranslatePipe] as const;

@Directive()
abstract class EmailCard extends DatedCard {
  /** The name of the sender or recipient. Without it, the card shows the address. */
  readonly linkName = input<string>();
  readonly eventDetails = input<EntryDetails>({});

  readonly #mail = inject(MailService);
  protected abstract readonly sent: Signal<boolean>;
  protected abstract readonly delivery: Signal<DeliveryState | undefined>;
  protected abstract readonly readOnly: Signal<boolean>;
  /** The part of the card that opens the e-mail. */
  protected readonly area: 'head' | 'whole' = 'whole';
  /**
   * False without a `user_mail_key`, otherwise the area itself, such as 'head' in a user's log.
   * `showEmailDetails` asserts the key with `!`, so it must not be called while this is false.
   */
  protected readonly opens = computed(() => !!this.eventDetails().user_mail_key && this.area);

  protected showEmailDetails(): Promise<void> {
    return this.open(this.#mail.getEmail(this.eventDetails().user_mail_key!), 'error_get_email', async (details) => {
      const params = {
        emailData: details.email,
        emailHistory: details.email_history,
        emailContact: details.contact,
        emailDeliveredContacts: details.delivered_contacts,
        emailCcContacts: details.cc_contacts,
        emailBccContacts: details.bcc_contacts,
        readOnly: this.readOnly(),
      };
      await this.navigation.openModal('EmailDetailsComponent', params, LARGE);
      // Comes after the awaited dialog, so the change is not reported while `openModal` is still
      // pending.
      this.changed();
    });
  }
}

@Component({
  selector: 'timeline-item-email',
  imports: [IMPORTS],
  templateUrl: './email-card.html',
  styleUrls: ['./card.css', './email-card.css'],
})
export class TimelineItemEmailComponent extends EmailCard {
  protected readonly sent = computed(() => wasSent(this.eventDetails()));
  protected readonly delivery = computed(() => emailDelivery(this.eventDetails(), this.sent()));
  /**
   * Lower-casing makes 'AUTOMATIC_EMAIL' count too; a missing status gives false.
   */
  protected readonly readOnly = computed(() => this.eventDetails().email_status?.toLowerCase() === 'automatic_email');

  protected counterpart(): string {
    const { email_address_to, email_address_from } = this.eventDetails();
    // An empty link name falls through to the first recipient of a sent mail or the first sender
    // of a received one, and an empty list gives an empty text.
    return this.linkName() || ((this.sent() ? email_address_to : email_address_from)?.[0] ?? '');
  }
}

/** An e-mail in a user's log. */
@Component({
  selector: 'timeline-item-user-email',
  imports: [IMPORTS],
  templateUrl: './email-card.html',
  styleUrls: ['./card.css', './email-card.css'],
})
export class TimelineItemUserEmailComponent extends EmailCard {
  readonly #texts = inject(TranslateUtils);
  /**
   * The pattern must match a whole label in any case: 'SENT' counts, 'sent items' does not.
   */
  protected readonly sent = computed(() => !!this.eventDetails().label?.some((label) => /^sent$/i.test(label)));
  /**
   * The spread makes a copy, so a recorded error is kept from `emailDelivery` without changing the
   * input.
   */
  protected readonly delivery = computed(() => emailDelivery({ ...this.eventDetails(), email_error: '' }, this.sent()));
  protected readonly readOnly = computed(() => false);
  protected override readonly area = 'head';

  protected counterpart(): string {
    const { delivered_to } = this.eventDetails();
    // Without `delivered_to`, the quoted notice wins even over a link name; an empty list still
    // lets the link name show.
    return delivered_to
      ? this.linkName() || (delivered_to[0] ?? '')
      : `"${this.#texts.getTranslation('mail_not_found')}"`;
  }
}
