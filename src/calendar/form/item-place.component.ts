/*
 * Lets the user search for an address and stores the chosen one in the draft's `location`. Whether
 * `location.address` is filled decides what is shown: the saved place with a remove button, or the
 * search field. A chosen suggestion carries only an id and a text, so its coordinates are fetched
 * before the draft changes. Text that matches no suggestion sets `unfound`, which gives the field
 * an error until the user types again.
 */
import { Component, computed, inject, model, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NoticeService } from '#core/notices/notice.service';
import { AddressSearch } from '#core/places/address-search';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';
import { catchUp } from '#widgets/forms/catch-up';
import { IconRowComponent } from '../icon-row.component';
import type { Draft } from './item-draft';
import { RemoveButtonComponent } from './remove-button.component';

/** The item's place. Only a search result can be saved, so a form with other text in the field isn't saved. */
@Component({
  selector: 'item-place',
  imports: [InputAutocompleteComponent, IconRowComponent, RemoveButtonComponent, TranslatePipe],
  template: `
    @let location = item().location;
    @if (location.address) {
      <icon-row icon="place">
        {{ location.name }}
        <small>{{ location.address }}</small>
        <remove-button end [name]="'location' | translate" (removed)="deleteLocation()" />
      </icon-row>
    } @else {
      <input-autocomplete
        takesFirst
        [label]="'location' | translate"
        [dataSource]="search.suggest"
        [minChars]="3"
        [maxNumList]="5"
        [errors]="errors()"
        value=""
        (valueChange)="unfound.set(false)"
        (valueSelected)="take($event)"
        (customSelected)="unfound.set(true)"
      >
        <i class="icon mdc-text-field__icon" aria-hidden="true">place</i>
      </input-autocomplete>
    }
  `,
  providers: [AddressSearch],
})
export class ItemPlaceComponent {
  readonly item = model.required<Draft>();
  protected readonly search = inject(AddressSearch);
  protected readonly unfound = signal(false);
  protected readonly errors = computed(() =>
    this.unfound() ? [{ kind: 'unfound', message: 'calendar_place_unfound' }] : [],
  );
  readonly #notices = inject(NoticeService);
  readonly #catchUp = catchUp();
  /**
   * The id of the suggestion chosen last, which tells a late answer from the current one.
   */
  #latest = '';

  protected async take({ value: placeId, display_value: address }: AutocompleteOption): Promise<void> {
    this.#latest = placeId;
    const place = await this.search.find(placeId).catch(() => undefined);
    // Answers can arrive out of order. If the user picks A and then B, a late answer for A finds B
    // here and is dropped, even if it failed, so it neither overwrites B nor shows an error for a
    // choice that no longer counts.
    if (this.#latest !== placeId) return;
    // The draft stays unchanged after a failed lookup, so an address is never stored without its
    // coordinates.
    if (!place) return this.#notices.error('calendar_place_error');
    const [name, coordinates] = [place.address, { lat: place.latitude, lon: place.longitude }];
    this.#catchUp();
    this.item.update((item) => ({ ...item, location: { address, name, coordinates, action: 'POST' } }));
  }

  protected deleteLocation(): void {
    // An empty object has no `address`, which brings the search field back.
    this.item.update((item) => ({ ...item, location: {} }));
  }
}
