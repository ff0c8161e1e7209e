/*
 * Lists the contacts whose birthday is today and prepares a WhatsApp message for them. A reply
 * brings the contacts together with an access level; the level goes into the permission store, and
 * only the contacts become the card's value. The permission decides whether the foot offers the
 * switch between the user's own contacts and all of them. That switch changes showAll, the
 * question with which cardData reads.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, tap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { partsOf } from '#core/dates/day';
import { AgencyTexts } from '#core/language/agency-texts.service';
import { Navigation } from '#core/navigation/navigation.service';
import { ApplyPermissionDirective } from '#core/permissions/apply-permission.directive';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import type { BirthdayContact } from '../../dashboard-answers';
import { DashboardService } from '../../dashboard.service';
import { cardData } from '../card-data';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CardTargets } from './parts/card-targets.service';
import { readerOf, ShowAllCard } from './parts/show-all-card';
import { ShowAllToggleComponent } from './parts/show-all-toggle.component';

/** The contacts with a birthday on a day, with a button to congratulate them. */
@Component({
  selector: 'birthdays-card',
  imports: [
    ApplyPermissionDirective,
    CardEmptyComponent,
    HomeCardComponent,
    ProfileImageComponent,
    ShowAllToggleComponent,
    TranslatePipe,
  ],
  template: `
    @let birthdayContacts = data.value();
    <home-card name="birthdays" [data]="data" [heading]="'birthdays_of_the_day' | translate">
      @if (birthdayContacts?.length) {
        <ul>
          @for (contact of birthdayContacts; track contact.db_id) {
            <li>
              <button type="button" class="entry" (click)="targets.openContactDetail(contact)">
                <profile-image [profileImageUrl]="contact.profile_image_url" [letterProfileImage]="contact.name" />
                <span class="words">
                  <b>{{ contact.name }}</b>
                  <small>{{ 'turns_age' | translate: { age: ageOf(contact) } }}</small>
                </span>
              </button>
              <button
                type="button"
                class="button"
                [attr.aria-label]="('congratulate' | translate) + ': ' + contact.name"
                (click)="whatsappShare(contact)"
              >
                <img src="assets/images/whatsapp.svg" alt="" />
                <span class="verb">{{ 'congratulate' | translate }}</span>
              </button>
            </li>
          }
        </ul>
      } @else {
        <card-empty icon="cake" message="no_birthdays_today" hint="birthdays_empty" />
      }
      @if (birthdayContacts) {
        <div foot>
          <show-all
            *applyPermission="seesOthers"
            title="all_contacts"
            [showAll]="showAll()"
            (setToggle)="toggleShowAll()"
          />
        </div>
      }
    </home-card>
  `,
  styleUrl: './cards.css',
  styles: `
    li {
      display: flex;
      align-items: center;
    }
    .button {
      flex: none;
      margin-inline: 4px 16px;
      padding-inline: 10px;
      font-size: 13px;
    }
    img {
      inline-size: 20px;
      max-inline-size: none;
    }
    @container card (width < 400px) {
      .verb {
        display: none;
      }
    }
  `,
})
export class BirthdaysCardComponent extends ShowAllCard {
  readonly #service = inject(DashboardService);
  readonly #dates = inject(Dates);
  readonly #permissions = inject(PermissionStoreService);
  readonly #navigation = inject(Navigation);
  readonly #texts = inject(AgencyTexts);
  protected readonly targets = inject(CardTargets);
  /**
   * Has to use the same name under which the read below defines the level. The template asks for
   * it only once there are contacts or an empty list, and by then the level has been stored.
   */
  protected readonly seesOthers = readerOf('birthdays');

  /**
   * today() is called inside the read, so a reload after midnight asks for the new day. The tap
   * must come before the map, which drops the access level; a reply without a level is stored as
   * null.
   */
  protected readonly data = cardData(
    (all) =>
      this.#service.getBirthdays(this.#dates.today(), all).pipe(
        tap(({ accessLevel }) => this.#permissions.define({ at: 'birthdays', access_level: accessLevel ?? null })),
        map(({ body }) => body),
      ),
    this.showAll,
  );

  /**
   * The difference of the years is enough, without comparing month and day, because the listed
   * contacts have their birthday on the day that was asked for. Someone born in 1990 turns 34 in
   * 2024.
   */
  protected ageOf({ birthday }: BirthdayContact): number {
    return partsOf(this.#dates.today()).year - partsOf(birthday).year;
  }

  protected async whatsappShare(contact: BirthdayContact): Promise<void> {
    // The message is sent to a contact, so its text comes from AgencyTexts and not from the
    // translate pipe that the card's own labels use. The modal only opens once the translator is
    // there.
    const text = await this.#texts.translator();
    // Greets with the part of the name before the first space: "Ana Maria" becomes "Ana", and a
    // name without a space is used whole.
    const defaultMessage = text('birthday_message', { name: contact.name.split(' ')[0] });
    // The message is passed on as a default for the modal, and nothing is sent from here. The
    // modal's result isn't needed, so the method doesn't wait for it to close.
    void this.#navigation.openModal(
      'WhatsAppSendComponent',
      { contact, defaultMessage },
      { style: 'whatsapp-sharing-size' },
    );
  }
}
