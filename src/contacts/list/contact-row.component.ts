/*
 * Draws one contact and derives all its texts from the `contact` input through computed signals,
 * so a replaced row object updates them. `ContactActions` supplies what a swipe offers: the call
 * at the start, the email at the end. A checked row trades its picture for a check mark and drops
 * the tooltip. The mark for inactive contacts needs `active` to be exactly false; a row without
 * that field shows none.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dates } from '#core/dates/dates.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { UserSettingsService } from '#core/language/user-settings.service';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type ContactSummary, contactName } from '../contact';
import { ContactActions } from './contact-actions.service';
import { SwipeRowComponent } from '#widgets/lists/rows/swipe-row.component';

/** A contact in a list: picture, name and tags. */
@Component({
  selector: 'contact-row',
  imports: [ListTextComponent, ProfileImageComponent, SwipeRowComponent, TranslatePipe],
  template: `
    <swipe-row [start]="call()" [end]="email()" [title]="checked() ? '' : (hint() | translate)">
      @if (checked()) {
        <i class="icon done" aria-hidden="true">done</i>
      } @else {
        <profile-image
          classCss="image-contact"
          aria-hidden="true"
          [profileImageUrl]="contact().profile_image_url"
          [letterProfileImage]="name()"
        />
      }
      <list-text [main]="name()" [more]="more()">
        @if (contact().birthday) {
          <img src="assets/icon/cake_24px.svg" width="16" height="16" [alt]="'birthday' | translate" />
        }
        @if (created(); as time) {
          <small>{{ time }}</small>
        }
      </list-text>
      @if (contact().isRefused) {
        <span class="mark refused">{{ 'contact_not_accepted' | translate }}</span>
      }
      @if (contact().active === false) {
        <span class="mark">{{ 'inactive' | translate }}</span>
      }
    </swipe-row>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      min-inline-size: 0;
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
    }
    img {
      margin-inline-start: 6px;
      vertical-align: -2px;
    }
    small {
      display: block;
      color: var(--ink-second);
      font-size: 12px;
      font-weight: 400;
      line-height: 16px;
    }
    .mark {
      padding: 2px 8px;
      border-radius: 10px;
      background: var(--chip);
      color: var(--ink-second);
      font-size: 12px;
      line-height: 16px;
    }
    .refused {
      background: var(--danger-ground);
      color: var(--danger);
    }
  `,
})
export class ContactRowComponent {
  /**
   * Replace the object to show a change. Editing a field in place doesn't notify the signal, and
   * the derived texts would stay old.
   */
  readonly contact = input.required<ContactSummary>();
  /** Whether the contact is selected for bulk actions. */
  readonly checked = input(false);
  /**
   * `ContactListComponent` passes false for favorites, so those show no time even in a list that
   * shows it for others.
   */
  readonly showCreatedAt = input(false);

  readonly #dates = inject(Dates);
  readonly #texts = inject(TranslateUtils);
  readonly #settings = inject(UserSettingsService);
  readonly #actions = inject(ContactActions);

  /**
   * Undefined without a phone number, which leaves the start of the row without an action. The
   * email action is there for every contact.
   */
  protected readonly call = computed(() => this.#actions.call(this.contact()));
  protected readonly email = computed(() => this.#actions.email(this.contact()));
  /**
   * Serves as the main text and also as the source of the letter for the picture.
   */
  protected readonly name = computed(() => contactName(this.contact()));
  /**
   * Only the first tag counts: "lead" in second place still gives the tooltip for contacts.
   */
  protected readonly hint = computed(() =>
    this.contact().tags?.[0] === 'lead' ? 'multiple_leads_tooltip' : 'multiple_contacts_tooltip',
  );
  /**
   * For a contact of type user, the translated type comes before the tags. With two tags that
   * makes three parts, joined by dots; without tags it is the type alone, and for other types
   * without tags the text is empty.
   */
  protected readonly more = computed(() => {
    const { type, tags = [] } = this.contact();
    const user = type === 'user' ? [this.#texts.getTranslation(type)] : [];
    return [...user, ...tags.map((tag) => this.#texts.translateKnown(tag))].join(' · ');
  });
  /**
   * An empty string makes the template leave the line out, so a missing date and a list without
   * times need no case of their own there.
   */
  protected readonly created = computed(() => {
    const { created_at } = this.contact();
    if (!created_at || !this.showCreatedAt()) return '';
    // Brazilian Portuguese writes the hour with an "h" right behind it: a time formatted as 14:30
    // ends up as 14:30h, before the closing bracket. Other languages get no suffix.
    const hour = this.#settings.getLocal() === 'pt-BR' ? 'h' : '';
    return `(${this.#dates.format(created_at)} ${this.#texts.getTranslation('at')} ${this.#dates.format(created_at, 'shortTime')}${hour})`;
  });
}
