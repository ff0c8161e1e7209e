/*
 * Lists the properties presented to the contact and lets the user add, open or remove entries.
 * Changes go through OpenedDeal.save, and the component keeps no list of its own. Pictures take a
 * second path: an effect looks for entries without one, #getPhoto requests them, and the photos
 * signal hands them to the template, which prefers the picture stored in the entry.
 */
import { Component, effect, inject, Injector, input, signal, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { PropertyPicker } from '#properties/inputs/property-picker.service';
import type { Property } from '#properties/property';
import { PropertySearchType } from '#properties/property-enums';
import { ViewMoreComponent } from '#widgets/display/view-more.component';
import { ProfileImageComponent } from '#widgets/profile-image/profile-image.component';
import { type Deal, markedToGo, type PresentedProperty } from '../../deal';
import { OpenedDeal } from '../opened-deal.service';
import { DealPanelRowComponent } from './deal-panel-row.component';
import { DealPanelComponent } from './deal-panel.component';

/** The key includes the date, because a property can be presented several times. */
const keyOf = ({ property_id, date }: PresentedProperty): string => `${property_id} ${date}`;

/**
 * Builds a new entry from a picked property. A missing address becomes an empty text, so the row
 * falls back to the property's code as its name.
 */
function presented(property: Property, date: string): PresentedProperty {
  // The spread adds photo only if the cover has a URL. Otherwise the key is left out rather than
  // set to an empty text, so the effect below counts the entry as lacking and requests the
  // picture.
  return {
    action: 'POST',
    date,
    property_id: property.db_id,
    property_code: property.code,
    property_address: property.address ?? '',
    property_situation: property.property_situation ?? '',
    seen: true,
    source: 'in person',
    ...(property.cover_photo?.url && { photo: property.cover_photo.url }),
  };
}

/** The properties that were presented to the deal's contact. */
@Component({
  selector: 'deal-property-presented',
  imports: [
    DealPanelComponent,
    DealPanelRowComponent,
    LocalizedDatePipe,
    ProfileImageComponent,
    TranslateKnownPipe,
    TranslatePipe,
    ViewMoreComponent,
  ],
  template: `
    <deal-panel
      [heading]="'properties_presented' | translate"
      [count]="deal().properties_presented.length"
      [canAdd]="opened.canWrite()"
      (add)="addProperty()"
    >
      <view-more #more [items]="deal().properties_presented">
        @for (entry of more.shown(); track keyOf(entry)) {
          <deal-panel-row
            [name]="entry.property_address || entry.property_code"
            [canRemove]="opened.canWrite()"
            (opened)="openPropertyDetails(entry)"
            (removed)="removeProperty(entry)"
          >
            <profile-image
              [isProperty]="true"
              [profileImageUrl]="entry.photo || photos()[entry.property_id]"
              [showIconMoney]="entry.property_situation === 'with_deed'"
            />
            @if (entry.address_complement) {
              {{ entry.address_complement }} ·
            }
            {{ entry.source | translateKnown }}
            @if (entry.date) {
              {{ 'on' | translate }} {{ entry.date | localizedDate: 'dd/MM/yyyy' }}
              @if (entry.source === 'Site') {
                {{ 'at' | translate }} {{ entry.date | localizedDate: 'shortTime' }}
              }
            }
          </deal-panel-row>
        }
      </view-more>
    </deal-panel>
  `,
})
export class DealPropertyPresentedComponent {
  readonly deal = input.required<Deal>();

  protected readonly opened = inject(OpenedDeal);
  readonly #injector = inject(Injector);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #picker = inject(PropertyPicker);

  protected readonly keyOf = keyOf;
  /** Pictures that are missing in the deal, by property. Each is requested once. */
  protected readonly photos = signal<Record<string, string>>({});

  constructor() {
    effect(() => {
      // An empty text means that the property has no picture.
      const lacking = this.deal().properties_presented.filter(({ photo }) => typeof photo !== 'string');
      // #getPhoto reads and writes photos. Without untracked, the effect would depend on that
      // signal and run again for each picture that arrives.
      untracked(() => lacking.forEach(({ property_id }) => void this.#getPhoto(property_id)));
    });
  }

  protected async addProperty(): Promise<void> {
    const propertySearchType = PropertySearchType.OnlyProperty;
    const picked = await this.#picker.pickMany({ showFilter: true, showIconMoney: true, propertySearchType });
    // One time for the whole pick: three properties picked together get the same date, and their
    // keys differ by property_id.
    const now = new Date().toISOString();
    const entries = picked.map((property) => presented(property, now));
    // Nothing is saved if nothing was picked. The new entries are appended to the list that save
    // passes in, not to one read before the picker opened.
    if (entries.length)
      await this.opened.save((deal) => ({ properties_presented: [...deal.properties_presented, ...entries] }));
  }

  protected removeProperty(entry: PresentedProperty): void {
    // Compared by key, so if property 12 was presented on two dates, only the entry with this date
    // matches.
    void this.opened.save((deal) => ({
      properties_presented: markedToGo(deal.properties_presented, (one) => keyOf(one) === keyOf(entry)),
    }));
  }

  protected openPropertyDetails({ property_id, property_code }: PresentedProperty): void {
    void this.#navigation.push('properties-page', { propertyDbId: property_id, code: property_code });
  }

  async #getPhoto(id: string | number): Promise<void> {
    // Covers finished, running and failed requests alike, since an entry is set before the request
    // starts.
    if (id in this.photos()) return;
    // Copies the newest record, so requests that run side by side don't lose each other's
    // pictures.
    const keep = (photo: string): void => this.photos.update((photos) => ({ ...photos, [id]: photo }));
    // Claims the id before the first await. If property 12 lacks its picture in two entries, the
    // second call finds the id and returns.
    keep('');
    try {
      // Load this service on demand: few deals need it, and it includes the device's store.
      const { PropertiesService } = await import('#properties/properties.service');
      // Fetched through the injector, because the class arrives with the dynamic import and isn't
      // there yet when the fields are set.
      keep(await firstValueFrom(this.#injector.get(PropertiesService).getPropertyImageUrl(id)));
    } catch {
      // The empty text stays after a failure, so later runs of the effect don't ask for this
      // picture again.
      this.#notices.error('photo_property_error');
    }
  }
}
