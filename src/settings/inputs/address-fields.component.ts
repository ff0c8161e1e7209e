/*
 * Edits a postal address part by part and fills in the rest from a place search or a Brazilian
 * postal code. Typing goes through `change`, which starts a lookup when the postal code differs; a
 * chosen suggestion goes through `takePlace`. Both lookups take a number from `#turn` and remember
 * the address as it was, then drop their answer if a newer lookup has begun. `#fill` merges an
 * answer into the current address, so typing can go on during the wait. The coordinates are
 * emitted after the fields are filled.
 */
import { Component, inject, input, model, output, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { AddressSearch, isPostalCode } from '#core/places/address-search';
import { AddressService } from '#core/places/address.service';
import { withTypedNumber } from '#core/places/typed-number';
import { digitsOf } from '#core/texts/digits';
import type { UserAddress } from '#core/user/user-profile';
import { editedOver } from '#core/utils/edited-over';
import type { Position } from '#platform/maps/maps';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { type FieldValue, InputFieldComponent } from '#widgets/fields/input-field.component';
import { catchUp } from '#widgets/forms/catch-up';

export type Address = Required<UserAddress>;

/**
 * Copies just these seven parts, so extra members such as the coordinates of a found place are
 * left behind. The defaults replace undefined but not null.
 */
export function fillAddress(given: UserAddress = {}): Address {
  const { zip_code = '', address = '', address_complement = '', neighborhood = '' } = given;
  const { city = '', state = '', country = '' } = given;
  return { zip_code, address, address_complement, neighborhood, city, state, country };
}

/**
 * Shared by all instances, so that several address forms on one page get different ids for their
 * search inputs.
 */
let nextId = 0;

/** A postal address. It can be typed, searched for or, in Brazil, filled in from its postal code. */
@Component({
  selector: 'address-fields',
  imports: [InputAutocompleteComponent, InputFieldComponent, TranslatePipe],
  template: `
    @for (pair of pairs; track $index) {
      <div class="pair">
        @for (part of pair; track part) {
          <input-field
            [label]="(part === 'address_complement' ? 'complement' : part) | translate"
            [mask]="part === 'zip_code' && inBrazil() ? 'postalCode' : ''"
            [disabled]="readOnly() || (cityLocked() && (part === 'city' || part === 'state'))"
            [value]="address()[part]"
            (valueChange)="change(part, $event)"
          />
        }
        @if ($first && !readOnly()) {
          <input-autocomplete
            takesFirst
            [id]="searchId()"
            [label]="'address' | translate"
            [placeholder]="'property_address_placeholder' | translate"
            [dataSource]="search.suggest"
            [minChars]="minChars()"
            [maxNumList]="5"
            [(value)]="searched"
            (valueSelected)="takePlace($event.value)"
            (customSelected)="keep($event)"
          >
            <i class="icon mdc-text-field__icon" aria-hidden="true">search</i>
          </input-autocomplete>
        }
      </div>
    }
  `,
  styleUrl: './field-grid.css',
  styles: ':host { display: grid; gap: 12px }',
  providers: [AddressSearch],
})
export class AddressFieldsComponent {
  /**
   * Replaced by a new object on every change, never altered in place, so a lookup can keep an
   * older address for comparison.
   */
  readonly address = model.required<Address>();
  /** The name of the agency's country. */
  readonly country = input.required<string>();
  readonly searchId = input(`address-search-${nextId++}`);
  /** How many characters are typed before the search begins. */
  readonly minChars = input(1);
  /** City and state can only be changed by the postal code or the search. */
  readonly cityLocked = input(false);
  readonly readOnly = input(false);
  /** Emits the coordinates of an address that was found. */
  readonly placed = output<Position>();

  readonly #addresses = inject(AddressService);
  readonly #notices = inject(NoticeService);
  protected readonly search = inject(AddressSearch);
  protected readonly searched = signal<string | null>('');
  /**
   * The rows of the form. The template puts the search into the first one, next to the postal
   * code.
   */
  protected readonly pairs: readonly (keyof Address)[][] = [
    ['zip_code'],
    ['address'],
    ['address_complement', 'neighborhood'],
    ['city', 'state'],
    ['country'],
  ];
  readonly #catchUp = catchUp();
  /** Only the latest search fills in the fields. */
  #turn = 0;

  /**
   * Accepts "Brasil" and "Brazil" in upper or lower case, also within a longer name.
   */
  protected inBrazil(): boolean {
    return /bra[sz]il/i.test(this.country());
  }

  protected change(part: keyof Address, value: FieldValue): void {
    const text = String(value ?? '');
    // A field that reports its present value must not start another lookup of the same postal
    // code.
    if (text === this.address()[part]) return;
    this.address.update((address) => ({ ...address, [part]: text }));
    // Not awaited, so the fields stay usable during the lookup. The new code is already in the
    // address by now and is part of what the lookup remembers.
    if (part === 'zip_code') void this.#fillAddressByZipcode(text);
  }

  protected async takePlace(placeId: string): Promise<void> {
    // Both are taken before the first wait: the number to notice a newer lookup, the address to
    // tell later what the user changed meanwhile.
    const [turn, asked] = [++this.#turn, this.address()];
    const place = await this.search.find(placeId).catch(() => this.#notices.error('address_not_found'));
    if (!place || turn !== this.#turn) return;
    // The complement, such as a flat number, stays as typed. Without this, `fillAddress` would
    // supply an empty one and erase it.
    const { address_complement: _, ...found } = fillAddress(place);
    this.#fill(asked, found);
    this.searched.set('');
    this.placed.emit({ latitude: place.latitude, longitude: place.longitude });
  }

  /** Keeps a typed address that wasn't chosen from the suggestions as the street, or a typed postal code. */
  protected keep(typed: string): void {
    // "01424-001" becomes the postal code "01424001" and starts its lookup through `change`. Other
    // text becomes the street and leaves the postal code as it is.
    const part = isPostalCode(typed) ? 'zip_code' : 'address';
    this.change(part, part === 'zip_code' ? digitsOf(typed) : typed);
    this.searched.set('');
  }

  async #fillAddressByZipcode(postalCode: string): Promise<void> {
    // Counted before the country is checked, so a new postal code also cancels a running place
    // search outside Brazil.
    const [turn, asked] = [++this.#turn, this.address()];
    if (!this.inBrazil()) return;
    // A failed lookup is ignored without a notice, because the address can still be typed by hand.
    const found = await firstValueFrom(this.#addresses.getAddressByZipcode(postalCode)).catch(() => undefined);
    if (!found || turn !== this.#turn) return;
    const { logradouro, bairro: neighborhood, localidade: city, uf: state } = found;
    const address = withTypedNumber(logradouro, asked.address);
    // The answer names no country, so the agency's own is used.
    this.#fill(asked, { address, neighborhood, city, state, country: this.country() });
    // Asks for the merged address, including what was typed during the lookup. The turn is
    // compared again because this is a second wait.
    const position = await firstValueFrom(this.#addresses.getGeolocation(this.address()));
    if (position && turn === this.#turn) this.placed.emit(position);
  }

  /** Keep what the user has typed during the search, often the street with its number. */
  #fill(asked: Address, found: Partial<Address>): void {
    this.#catchUp();
    // A part that still equals `asked` takes the found value; a part edited since then stays. If
    // the street was "Rua A" at the start and is "Rua B, 7" now, "Rua B, 7" remains.
    this.address.update((now) => editedOver(now, asked, found));
  }
}
