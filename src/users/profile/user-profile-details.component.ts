/*
 * Prepares a user's contact data for the template and handles taps on it. The parent passes in the
 * profile and the networks, so nothing is loaded here, and the site and social accounts are
 * computed again when a new profile arrives. Mail opens in a modal of the app, while the user's
 * site is handed to the device.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { MailRecipientTypeEnum } from '#contacts/contact-enums';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { SocialNetworkLinkPipe } from '#core/pipes/social-network-link.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import type { PhoneEntry, UserProfile } from '#core/user/user-profile';
import { siteAddress } from '#core/utils/site-address';
import { MemberCountComponent } from '#networks/inputs/member-count.component';
import type { Network } from '#networks/network';
import { Device } from '#platform/device/device';
import { DetailsCardComponent } from '#widgets/details/details-card.component';
import { LabelledValueComponent } from '#widgets/details/labelled-value.component';
import { PersonLinkComponent } from '#widgets/details/person-link.component';
import { ValueListComponent } from '#widgets/details/value-list.component';
import { writePhone } from '#core/masks/phone-format';

/** A user's description, contact data and partner networks. */
@Component({
  selector: 'user-profile-details',
  imports: [
    MemberCountComponent,
    DetailsCardComponent,
    LabelledValueComponent,
    PersonLinkComponent,
    SafeHtmlPipe,
    SocialNetworkLinkPipe,
    TranslateKnownPipe,
    TranslatePipe,
    ValueListComponent,
  ],
  templateUrl: './user-profile-details.component.html',
  styles: `
    :host {
      display: grid;
    }
    p {
      margin: 8px 18px 16px 16px;
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    .networks {
      margin-block-start: 12px;
    }
    .social span {
      display: inline-block;
    }
    .social span ::ng-deep a {
      display: grid;
      place-items: center start;
      inline-size: var(--button);
      block-size: var(--button);
    }
    .social span ::ng-deep img {
      inline-size: 28px;
    }
    @media (min-width: 720px) {
      :host {
        gap: 16px;
        max-inline-size: 880px;
        padding: 20px 32px;
      }
      p {
        margin-inline-start: 18px;
      }
      dl {
        grid-template-columns: repeat(2, minmax(0, 1fr));
      }
    }
  `,
})
export class UserProfileDetailsComponent {
  readonly userProfile = input.required<UserProfile>();
  /**
   * Required like the profile, so the parent has to pass an empty list while it is still reading
   * the networks.
   */
  readonly networks = input.required<readonly Network[]>();

  readonly #device = inject(Device);
  protected readonly navigation = inject(Navigation);
  protected readonly calls = inject(PhoneCallService);

  /**
   * A profile without a site passes an empty string to siteAddress, so that function gets a string
   * in either case.
   */
  protected readonly site = computed(() => siteAddress(this.userProfile().site ?? ''));
  /**
   * Drops entries whose account is empty, as there is nothing to link to. A profile without the
   * list gives an empty array, so readers need no check of their own.
   */
  protected readonly accounts = computed(
    () => this.userProfile().social_networks?.filter(({ account }) => account) ?? [],
  );

  /**
   * Takes country code and number from one entry. Note that writePhone expects them the other way
   * round, number first.
   */
  protected numberOf({ country_code, number }: PhoneEntry): string {
    return writePhone(number, country_code);
  }

  /**
   * Opens the mail form with the address filled in and the subject left empty. Nothing waits for
   * the modal, so its result isn't used here.
   */
  protected emailModal(to: string): void {
    const params = { to, subject: '', mailRecipientType: MailRecipientTypeEnum.User };
    void this.navigation.openModal('SendEmailComponent', params, LARGE_FORM);
  }

  /**
   * Stops the link's own navigation before passing the address on, as the page would otherwise
   * follow the link too. The address comes from the computed site, not from the clicked element.
   */
  protected linkOpen(event: Event): void {
    event.preventDefault();
    this.#device.openInSystem(this.site());
  }
}
