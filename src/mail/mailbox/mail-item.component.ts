/*
 * Renders one e-mail as a list row with picture or check mark, people, time, subject and preview.
 * Everything shown derives from the `mail` input through computed signals, so replacing the e-mail
 * in the list updates the row. Whether the e-mail was sent decides whose names appear and whether
 * a delivery failure or the number of views is shown.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type Email, isSent, labelsOf, type MailLabel, REJECTED } from '../email';
import { folderOf } from './mail-folders';

/** A row of the list. Sent e-mails also show their delivery status. */
@Component({
  selector: 'mail-item',
  imports: [LocalizedDatePipe, ProfileImageComponent, TranslatePipe],
  template: `
    @let email = mail();
    @if (selected()) {
      <i class="icon done" aria-hidden="true">done</i>
    } @else {
      <profile-image [profileImageUrl]="email.contact?.profile_image_url" [letterProfileImage]="name()" />
    }
    <div class="lines">
      <p>
        <span class="words who">{{ who() }}</span>
        @if (email.attachment.length) {
          <i class="icon" role="img" [attr.aria-label]="'mail_has_files' | translate">attachment</i>
        }
        <time>
          @switch (age()) {
            @case ('today') {
              {{ email.received_at | localizedDate: 'H:mm' }}
            }
            @case ('year') {
              {{ email.received_at | localizedDate: 'd' }} {{ 'of' | translate }}
              {{ email.received_at | localizedDate: 'MMM' }}
            }
            @default {
              {{ email.received_at | localizedDate: 'dd/MM/yyyy' }}
            }
          }
        </time>
      </p>
      <p>
        <span class="words subject">{{ email.subject || ('no_subject' | translate) }}</span>
        @if (showBadge()) {
          <small [class]="label()">{{ 'mail_' + label() | translate }}</small>
        }
        @if (!email.read) {
          <span class="dot" role="img" [attr.aria-label]="'unread' | translate"></span>
        }
      </p>
      @if (sentView() && failure(); as reason) {
        <p class="failed">
          <i class="icon" aria-hidden="true">close</i
          ><span class="words"
            >{{ 'email_not_delivered' | translate }}.
            <span [class.link]="reason === 'resend'">{{ reason | translate }}</span></span
          >
        </p>
      } @else {
        <p class="quiet">
          <span class="words">{{ email.preview }}</span>
          @if (sentView()) {
            <span class="seen" [class.yes]="email.email_seen" [title]="'mail_times_seen' | translate"
              ><i class="icon" aria-hidden="true">visibility</i>{{ email.email_seen }}</span
            >
          }
        </p>
      }
    </div>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 12px;
      flex: 1;
      min-inline-size: 0;
    }
    .lines {
      flex: 1;
      min-inline-size: 0;
    }
    p,
    .seen {
      display: flex;
      align-items: center;
      gap: 4px;
      margin: 0;
    }
    .words {
      flex: 1;
      overflow: hidden;
      text-overflow: ellipsis;
      white-space: nowrap;
    }
    :host(.unread) :is(.who, .subject) {
      font-weight: 700;
    }
    .icon {
      font-size: 16px;
    }
    .done {
      display: grid;
      flex: none;
      place-items: center;
      inline-size: 40px;
      block-size: 40px;
      border-radius: 50%;
      background: var(--brand);
      color: var(--on-brand);
      font-size: 24px;
    }
    time,
    .quiet {
      color: var(--ink-second);
      font-size: 13px;
    }
    .dot {
      inline-size: 8px;
      block-size: 8px;
      border-radius: 50%;
      background: var(--link);
    }
    .failed {
      color: var(--danger);
      font-size: 13px;
    }
    .link {
      color: var(--link);
    }
    .yes {
      color: var(--good);
    }
    small {
      padding: 0 8px;
      border-radius: var(--corner);
      background: var(--field);
      font-size: 12px;
    }
    .inbox {
      background: var(--good-ground);
      color: var(--good);
    }
    .sent {
      color: var(--link);
    }
    .archived {
      background: var(--brand);
      color: var(--on-brand);
    }
    .deleted {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
  host: { '[class.unread]': '!mail().read' },
})
export class MailItemComponent {
  readonly mail = input.required<Email>();
  /** Whether the e-mail is checked for an action. */
  readonly selected = input(false);
  /**
   * Useful where rows come from different folders, since the badge names the folder of the e-mail.
   */
  readonly showBadge = input(false);

  readonly #dates = inject(Dates);
  /**
   * Lower case because the value is both a CSS class of the badge and the end of a translation
   * key: `INBOX` becomes the class `inbox` and the key `mail_inbox`.
   */
  protected readonly label = computed((): Lowercase<MailLabel> | (string & {}) => folderOf(this.mail()).toLowerCase());
  /** Read from the e-mail and not from the folder, because a search finds e-mails of all folders. */
  protected readonly sentView = computed(() => isSent(this.mail()));
  /**
   * A sent e-mail lists all its recipients. A received one shows the sender's first name entry,
   * then the address, then nothing. `||` rather than `??` lets an empty name fall through to the
   * address.
   */
  protected readonly who = computed(() => {
    const { delivered_to, received_from_name, received_from } = this.mail();
    return this.sentView() ? delivered_to.join(', ') : received_from_name[0] || received_from[0] || '';
  });
  /**
   * The text for the letter picture. A sent e-mail prefers the name of its first recipient, and an
   * empty or absent name falls back to the addresses in `who`. For received e-mails the left side
   * is false, so `who` applies directly.
   */
  protected readonly name = computed(() => (this.sentView() && this.mail().delivered_name[0]) || this.who());
  /**
   * Chooses the format of the time by calendar day and year, not by elapsed time. If today is
   * 2025-01-02, an e-mail of that day shows its hour, and one of 2025-01-01 shows day and month.
   * One of 2024-12-31 is `older` and shows the full date, although it is only two days old.
   */
  protected readonly age = computed(() => {
    // Both sides have to be `yyyy-MM-dd` text: they are compared as strings, and the first four
    // characters are taken as the year.
    const [day, today] = [this.#dates.format(this.mail().received_at, 'yyyy-MM-dd'), this.#dates.today()];
    if (day === today) return 'today';
    return day.slice(0, 4) === today.slice(0, 4) ? 'year' : 'older';
  });
  protected readonly failure = computed(() => {
    // A failed status takes precedence over a rejection, so such an e-mail shows `email_invalid`
    // and not the `resend` text, the only one styled as a link.
    if (this.mail().email_status.startsWith('failed')) return 'email_invalid';
    // The first label is the folder, so the rejection is looked for in the second place only.
    return labelsOf(this.mail())[1] === REJECTED ? 'resend' : '';
  });
}
