/*
 * Lists the ways to reach an agency or a network as buttons, and the social networks as links.
 * Phones, addresses and accounts without content are skipped. Calls, messages and sites are handed
 * to the services for them, while the chat is only announced to the parent, which knows whom to
 * connect.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { RealEstate } from '#core/agency/real-estate';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import { SocialNetworkLinkPipe } from '#core/pipes/social-network-link.pipe';
import { Device } from '#platform/device/device';
import type { Network } from '../network';
import { siteLink } from './agency-lines';

/**
 * The type of one entry in a network's list of phones.
 */
type Phone = Network['phone'][number];
/**
 * Has just the fields used here, with an optional list of phones, so that both agencies and
 * networks can be given as the owner.
 */
type Reachable = Pick<RealEstate, 'email' | 'site' | 'social_networks'> & { phone?: Phone[] };

/** The contact data of an agency or a network. Tapping an entry calls, writes or opens it. */
@Component({
  selector: 'contact-entries',
  imports: [SafeHtmlPipe, SocialNetworkLinkPipe, TranslatePipe],
  template: `
    @if (withChat()) {
      <button type="button" class="entry" (click)="chat.emit()">
        <i class="icon" aria-hidden="true">forum</i>{{ 'chat_with_administrator' | translate }}
      </button>
    }
    @for (phone of owner().phone; track $index) {
      @if (phone.number) {
        <button type="button" class="entry" (click)="callTo(phone)">
          <i class="icon" aria-hidden="true">phone</i>{{ phone.country_code }} {{ phone.number }}
        </button>
      }
    }
    @for (address of owner().email; track $index) {
      @if (address) {
        <button type="button" class="entry" (click)="sendEmail(address)">
          <i class="icon" aria-hidden="true">mail</i>{{ address }}
        </button>
      }
    }
    @if (owner().site; as site) {
      <button type="button" class="entry" [disabled]="!siteLink(site)" (click)="openNetworkSite(site)">
        <i class="icon" aria-hidden="true">launch</i>{{ site }}
      </button>
    }
    @if (accounts().length) {
      <div class="social">
        @for (account of accounts(); track $index) {
          <span [innerHTML]="account | socialNetworkLink | safeHtml"></span>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      column-gap: 16px;
      margin-inline: -8px;
    }
    .entry {
      display: flex;
      align-items: center;
      gap: 12px;
      min-block-size: max(40px, var(--button));
      padding: 4px 8px;
      border-radius: var(--corner);
      overflow-wrap: anywhere;
      text-align: start;
    }
    .entry:enabled:hover {
      background: var(--field);
    }
    .icon {
      color: var(--brand-second);
    }
    .social {
      display: flex;
      flex-wrap: wrap;
      grid-column: var(--social-column, 1 / -1);
    }
    .social ::ng-deep a {
      display: flex;
      padding: 8px;
    }
    .social ::ng-deep img {
      inline-size: 28px;
      block-size: 28px;
    }
  `,
})
export class ContactEntriesComponent {
  readonly owner = input.required<Reachable>();
  /** Adds an entry to chat with the administrator. */
  readonly withChat = input(false, { transform: booleanAttribute });
  /**
   * Carries no value. The parent has to open the chat itself.
   */
  readonly chat = output();

  readonly #navigation = inject(Navigation);
  readonly #calls = inject(PhoneCallService);
  readonly #device = inject(Device);
  /**
   * A template reaches only members of its class, so the imported function is made one. The site's
   * button uses it to disable itself when there is no valid address.
   */
  protected readonly siteLink = siteLink;
  /**
   * Leaves out entries with an empty account. A missing list becomes an empty one, and then the
   * whole block of social networks isn't rendered.
   */
  protected readonly accounts = computed(() => this.owner().social_networks?.filter(({ account }) => account) ?? []);

  /**
   * Passes the number first and the country code second, the reverse of the order in which the
   * button shows them.
   */
  protected callTo({ number, country_code }: Phone): void {
    void this.#calls.callTo(number, country_code);
  }

  /**
   * Opens the form for a message inside the application, with the recipient filled in and the
   * subject left empty.
   */
  protected sendEmail(to: string): void {
    void this.#navigation.openModal('SendEmailComponent', { to, subject: '' }, LARGE_FORM);
  }

  protected openNetworkSite(site: string): void {
    this.#device.openInSystem(siteLink(site));
  }
}
