/*
 * Loads the newest contacts and the newest properties as two independent sources and joins them
 * into one state for the card frame. The rules of the dashboard decide whether a list is requested
 * at all. A failure of one list raises its own notice and leaves the other usable. The two
 * show-all methods store a filter choice and then open the full page.
 */
import { Component, computed, effect, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, of } from 'rxjs';
import { ContactsService } from '#contacts/contacts.service';
import { contactsKind } from '#contacts/list/contacts-kind';
import { hasProperties } from '#core/agency/has-properties';
import { writeChoice } from '#core/choices/local-choices';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { RelativeTimePipe } from '#core/pipes/relative-time.pipe';
import { ValueFormatPipe } from '#core/pipes/value-format.pipe';
import { PropertiesService } from '#properties/properties.service';
import { propertySmartFilter } from '#properties/property-choices';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type CardData, cardData, newDay } from '../card-data';
import { Dashboard } from '../dashboard';
import { mayRead } from '../dashboard-items';
import { HomeCardComponent } from '../home-card.component';
import { CardEmptyComponent } from './parts/card-empty.component';
import { CardTargets } from './parts/card-targets.service';

/**
 * Used both as the limit of the requests and to cut the replies, so a longer reply still leaves at
 * most three rows.
 */
const NEWEST = 3;

/** The newest properties and contacts. Each list is read, and can fail, separately. */
@Component({
  selector: 'news-card',
  imports: [
    CardEmptyComponent,
    HomeCardComponent,
    ProfileImageComponent,
    RelativeTimePipe,
    TranslatePipe,
    ValueFormatPipe,
  ],
  templateUrl: './news-card.component.html',
  styleUrl: './cards.css',
  styles: `
    h4 button {
      display: flex;
      align-items: center;
      justify-content: space-between;
      flex: 1;
      block-size: 32px;
      padding-inline: 16px;
      outline-offset: -2px;
    }
    h4 button:hover {
      color: var(--link);
    }
    .homes {
      display: grid;
      grid-template-columns: repeat(3, minmax(0, 1fr));
      gap: 8px;
      padding: 0 16px 6px;
    }
    .homes button {
      inline-size: 100%;
      text-align: start;
    }
    .homes profile-image {
      display: block;
      inline-size: 100%;
      block-size: 84px;
      margin-block-end: 4px;
    }
    .homes b {
      font-size: 12.5px;
    }
    .homes button:hover b {
      color: var(--link);
    }
    /* Small phones have room for prices in millions. */
    @container card (width < 340px) {
      .homes b {
        font-size: 11.5px;
      }
    }
    .entry {
      --entry: 50px;
    }
    .people li + li {
      box-shadow: 0 -1px var(--line);
    }
    p {
      padding: 12px 16px;
      color: var(--ink-second);
      font-size: 13px;
    }
  `,
})
export class NewsCardComponent {
  readonly accountType = input('');

  readonly #contacts = inject(ContactsService);
  readonly #properties = inject(PropertiesService);
  readonly #navigation = inject(Navigation);
  readonly #rules = inject(Dashboard).rules;
  protected readonly targets = inject(CardTargets);
  protected readonly hasProperties = hasProperties;

  /**
   * Without the right to read contacts, an empty list is delivered at once and no request is sent,
   * so a missing right does not appear as a failure. The right is a computed signal that follows
   * the rules.
   */
  protected readonly contacts = cardData(
    (wanted) =>
      wanted
        ? this.#contacts
            .getContacts('recently_created', null, { limit: String(NEWEST), clear_notifications: 'false' })
            .pipe(map(({ contacts }) => contacts.slice(0, NEWEST)))
        : of([]),
    computed(() => mayRead(this.#rules(), 'contact')),
    newDay(),
  );
  /**
   * Here a missing right gives null instead of an empty list, so readers must allow for it, as
   * both does. The database is kept beside the rows because CardTargets.openPropertyDetail takes
   * it as a separate argument.
   */
  protected readonly properties = cardData(
    (wanted) =>
      wanted
        ? this.#properties
            .getProperties({ limit: NEWEST, order: 'created_at', clear_notifications: 'false' })
            .pipe(map(({ properties, database }) => ({ rows: properties.slice(0, NEWEST), database })))
        : of(null),
    computed(() => mayRead(this.#rules(), 'property')),
    newDay(),
  );
  /**
   * Has the shape of a CardData but holds no state: each member reads the two sources when called,
   * so signals read through it are still tracked.
   */
  protected readonly both: CardData = {
    // True as soon as one list has a row, otherwise undefined. No contacts and two properties give
    // true; two empty lists count as no value.
    value: () => (this.contacts.value()?.length || this.properties.value()?.rows.length ? true : undefined),
    loading: () => this.contacts.loading() || this.properties.loading(),
    // Both must fail before the card as a whole does. A list the user may not read does not fail,
    // so in that case a failure of the other one shows only as a notice.
    failed: () => this.contacts.failed() && this.properties.failed(),
    reload: () => [this.contacts.reload(), this.properties.reload()],
  };

  constructor() {
    // Fetched here because inject needs an injection context, which the effect callbacks no longer
    // have when they run.
    const notices = inject(NoticeService);
    // One effect for each list, so a change in one does not repeat the notice of the other.
    effect(() => {
      if (this.contacts.failed()) notices.error('get_contacts_error');
    });
    effect(() => {
      if (this.properties.failed()) notices.error('properties_created_error_get');
    });
  }

  /**
   * The choice is written before the navigation, so it is already stored when the contacts page
   * opens.
   */
  protected showAllNewContacts(): void {
    writeChoice(contactsKind.smartList, 'new_contacts');
    void this.#navigation.push('contacts-page');
  }

  /**
   * Keeps the same order as for contacts: first store the filter, then open the page.
   */
  protected showAllNewProperties(): void {
    writeChoice(propertySmartFilter, 'new_properties');
    void this.#navigation.push('properties-page');
  }
}
