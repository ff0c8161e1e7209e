/*
 * Shows a contact with its picture and name, and offers ways to open, mail, call or message it.
 * The record may come in several shapes, so name and phones are first brought into one form by
 * computed signals, and both the template and the actions read those. The actions hand over to
 * navigation or the call service and don't wait for an outcome to display.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { PhoneCallService } from '#core/calls/phone-call.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import type { PhoneEntry } from '#core/user/user-profile';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';

type Phone = Pick<PhoneEntry, 'country_code' | 'number'>;

/** A contact in a lease or contract, such as a tenant or owner. */
export interface ShownParty {
  db_id?: string;
  type?: string;
  /**
   * Without a code the contact can't be opened: the row's button is disabled and a "not found"
   * text replaces the name.
   */
  code?: string;
  name?: string;
  fullname?: string;
  email?: string;
  emails?: readonly string[];
  profile_image_url?: string | null;
  phones?: readonly Phone[];
  /**
   * Read only when `phones` is null or undefined. May be a single phone or a list.
   */
  phone?: Phone | readonly Phone[] | null;
  payer?: boolean;
}

/**
 * Uses `||` so that an empty `fullname` also falls back to `name`. A missing party gives an empty
 * text, not undefined.
 */
export const partyName = (party: ShownParty | undefined): string => party?.fullname || party?.name || '';

/** A contact with buttons to call or write. `<small>` elements go below the name, other content above the buttons. */
@Component({
  selector: 'party-row',
  imports: [ProfileImageComponent, TranslatePipe],
  template: `
    <button type="button" class="who" [class.whole]="whole()" [disabled]="!party().code" (click)="openContact()">
      <profile-image
        aria-hidden="true"
        [class.has-onlend]="hasOnlend()"
        [profileImageUrl]="party().profile_image_url"
        [letterProfileImage]="name()"
      />
      <span>
        <span class="name">
          <b [title]="name()">{{ party().code ? name() : ('contact_not_found' | translate) }}</b>
          @if (party().payer) {
            <mark>{{ 'payer' | translate }}</mark>
          }
        </span>
        <ng-content select="small"
          ><small [title]="party().email ?? ''">{{ party().email }}</small></ng-content
        >
      </span>
    </button>
    <ng-content />
    <div class="ways">
      @if (party().email && !plain()) {
        <button type="button" class="icon-button" [attr.aria-label]="'email' | translate" (click)="sendEmail()">
          <i class="icon" aria-hidden="true">email</i>
        </button>
      }
      @if (!plain() && phones()[0]; as phone) {
        <button type="button" class="icon-button" [attr.aria-label]="'call' | translate" (click)="callContact(phone)">
          <i class="icon" aria-hidden="true">local_phone</i>
        </button>
        <button type="button" class="icon-button" (click)="whatsappShare()">
          <img src="assets/images/whatsapp.svg" alt="WhatsApp" width="20" height="20" />
        </button>
      }
    </div>
  `,
  styleUrl: './cards.css',
  styles: `
    :host {
      --size: 36px;
      padding: 10px 16px 4px;
      border-block-start: 1px solid var(--line);
    }
    .who {
      display: flex;
      gap: 12px;
      max-inline-size: 100%;
      min-block-size: var(--button);
      text-align: start;
      overflow-wrap: anywhere;
    }
    .whole {
      inline-size: 100%;
    }
    .who > span {
      min-inline-size: 0;
    }
    .name {
      display: flex;
      align-items: center;
    }
    b,
    small {
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    .who:enabled:hover b {
      text-decoration: underline;
    }
    mark {
      margin-inline-start: 6px;
      padding: 1px 8px;
      border-radius: 10px;
      background: var(--chip);
      color: var(--brand);
      font-size: 12px;
      white-space: nowrap;
    }
    .has-onlend {
      outline: 2px solid var(--good);
      outline-offset: 1px;
    }
    .ways {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      min-block-size: 6px;
      padding-inline-start: 40px;
    }
  `,
})
export class PartyRowComponent {
  readonly party = input.required<ShownParty>();
  /** Without the buttons to call and write. */
  readonly plain = input(false, { transform: booleanAttribute });
  /** The space beside a short name opens the contact, too. */
  readonly whole = input(false, { transform: booleanAttribute });
  /** Marks the picture of a contact to whom rent is passed on. */
  readonly hasOnlend = input(false);

  readonly #navigation = inject(Navigation);
  readonly #calls = inject(PhoneCallService);
  protected readonly name = computed(() => partyName(this.party()));
  /**
   * Always a list: one phone `p` becomes `[p]`, a list `[p, q]` stays flat, and null becomes `[]`.
   * An empty `phones` list still wins over `phone`, and then the call and message buttons are
   * absent.
   */
  protected readonly phones = computed(() => [this.party().phones ?? this.party().phone ?? []].flat());
  /**
   * The contact as handed to the dialogs, with `db_id` always a string and the phones as a list,
   * whichever field they came from.
   */
  readonly #contact = computed(() => ({ ...this.party(), db_id: this.party().db_id ?? '', phones: this.phones() }));

  /**
   * Room has to be made first; if that is refused, the user stays where they are. The target is
   * built from type and code, so type `owner` with code `12` gives `owner-12`.
   */
  protected async openContact(): Promise<void> {
    const { type, code } = this.party();
    if (await this.#navigation.makeRoom()) await this.#navigation.push('contacts-page', { show: `${type}-${code}` });
  }

  protected sendEmail(): void {
    // `email` must come before `emails`, whose default uses it: a party with a single address gets
    // a list of one. `db_id` is read from the party itself, so `contactId` can be undefined while
    // the contact carries an empty text.
    const { db_id, type = '', email = '', emails = [email] } = this.party();
    const contact = { ...this.#contact(), type, emails };
    void this.#navigation.openModal('SendEmailComponent', { contact, contactId: db_id, contactType: type }, LARGE);
  }

  /**
   * The template passes the first phone only; further numbers are not offered here.
   */
  protected callContact({ number, country_code }: Phone): void {
    void this.#calls.callTo(number, country_code);
  }

  /**
   * Unlike a call, this passes the whole contact with all its phones to the dialog.
   */
  protected whatsappShare(): void {
    const contact = this.#contact();
    void this.#navigation.openModal('WhatsAppSendComponent', { contact }, { style: 'whatsapp-sharing-size' });
  }
}
