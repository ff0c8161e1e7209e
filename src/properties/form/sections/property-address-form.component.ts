/*
 * Edits a property's address by hand, from a picked street suggestion or from a completed
 * Brazilian postal code. The lookups are asynchronous, so before writing they compare the form
 * with what they started from and drop an answer that the user has overtaken. Both ways of filling
 * in the address end by checking whether the neighborhood is registered. Lookups handed to
 * during() are collected in one promise, which settled() gives to whoever has to wait for them.
 */
import {
  Component,
  computed,
  effect,
  ElementRef,
  inject,
  input,
  type OnInit,
  output,
  signal,
  untracked,
} from '@angular/core';
import { FormField } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, firstValueFrom, map, of } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { AddressSearch } from '#core/places/address-search';
import { AddressService } from '#core/places/address.service';
import { withTypedNumber } from '#core/places/typed-number';
import { digitsOf } from '#core/texts/digits';
import { NeighborhoodService } from '#settings/neighborhood.service';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import type { AutocompleteOption, OptionSearch } from '#widgets/fields/suggestions/option-finder';
import { RegionSuggestions } from '#widgets/fields/suggestions/region-suggestions.service';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { followUnit } from '../../address-line';
import { PropertiesService } from '../../properties.service';
import type { Property } from '../../property';
import { change, type PropertyForm } from '../property-form-rules';
import { countryRules, isRegistered } from './address-rules';
import { PropertyPositionComponent } from './property-position.component';

/**
 * The value is the text shown in the field, so the id needed to read the address travels
 * separately.
 */
type Street = AutocompleteOption & { placeId: string };

/**
 * Shared by all instances, so that each gets its own element id: searchGoogle1, then
 * searchGoogle2.
 */
let nextId = 1;

/** The property's address and its position on the map. */
@Component({
  selector: 'property-address-form',
  imports: [
    FormField,
    FormSectionComponent,
    InputAutocompleteComponent,
    InputFieldComponent,
    PropertyPositionComponent,
    TranslatePipe,
  ],
  templateUrl: './property-address-form.component.html',
  styleUrl: './sections.css',
  providers: [AddressSearch, RegionSuggestions],
  host: { '(focusout)': 'onLeave($event)' },
})
export class PropertyAddressFormComponent implements OnInit {
  readonly property = input.required<PropertyForm>();
  /** Emits when the user goes on to another section. */
  readonly checkDuplicateProperty = output();

  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #search = inject(AddressSearch);
  readonly #addresses = inject(AddressService);
  readonly #neighborhoods = inject(NeighborhoodService);
  readonly #properties = inject(PropertiesService);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  protected readonly regions = inject(RegionSuggestions);
  protected readonly record = computed(() => this.property()().value());
  protected readonly country = computed(() => countryRules(this.record().country));
  /** The neighborhood and city that the agency hasn't registered. */
  readonly #unknown = signal('');
  /**
   * Compares texts such as "Centro, Santos", so the mark disappears by itself once the
   * neighborhood or city changes. An empty record gives ", ", which differs from the initial empty
   * string and so isn't marked as new.
   */
  protected readonly isNewNeighborhood = computed(() => this.#unknown() === districtOf(this.record()));
  protected readonly uniqueSearchGoogleId = `searchGoogle${nextId++}`;
  /** The record when the user entered the field for the block or the unit. */
  protected entered!: Property;
  /**
   * A computed of its own lets the effect below run only when the type changes, not on every edit
   * of the record.
   */
  readonly #type = computed(() => this.record().property_type);
  /**
   * The digits of the postal code that was loaded or last handled. The same code isn't looked up
   * twice.
   */
  #zipcode = '';
  /** The building's own name, which the check for duplicates skips. */
  #ownName = '';
  #lookups: Promise<unknown> = Promise.resolve();

  /** The options of the address search. The field shows the option's text until its address has been read. */
  protected readonly loadSearchBoxGoogle: OptionSearch<Street> = async (text) =>
    (await this.#search.suggest(text).catch(() => [])).map(({ value, display_value }) => ({
      placeId: value,
      value: display_value,
      display_value,
    }));

  protected readonly neighborhoodSuggestions: OptionSearch<AutocompleteOption> = (text) =>
    this.#neighborhoods.getNeighborhoodsFromSearch(text, this.record().city).pipe(
      map(({ neighborhoods }) => neighborhoods.map(({ name }) => ({ value: name, display_value: name }))),
      catchError(() => of([])),
    );

  constructor() {
    let before: string | undefined;
    // Users choose the type after the unit, or import it from the building.
    effect(() => {
      const property_type = this.#type();
      // The first run only remembers the type, because nothing has changed yet.
      if (before !== undefined) {
        // The current record with the former type, so that the type is the only difference the
        // complement has to follow.
        const known = { ...untracked(this.record), property_type: before };
        // Without untracked the effect would depend on the whole record, which this call both
        // reads and may change.
        untracked(() => this.updateAddressComplement(known));
      }
      before = property_type;
    });
  }

  ngOnInit(): void {
    // The stored code counts as handled, so leaving it unchanged doesn't overwrite the stored
    // address. This needs the input, which isn't available in the constructor.
    this.#zipcode = digitsOf(this.record().zipcode);
    this.entered = this.record();
    this.#ownName = this.record().building ? this.record().building_name : '';
    if (this.record().status === 'pending') this.checkIsNewNeighborhood();
  }

  /** Resolves when all lookups that may change the address are done. The save waits for it. */
  settled(): Promise<unknown> {
    // Covers the lookups known at the time of the call; one added later is not part of the
    // returned promise.
    return this.#lookups;
  }

  protected during(lookup: Promise<void>): void {
    // The former promise is included, so a new lookup never displaces one that is still running. A
    // rejection would carry over to the combined promise, so a lookup should handle its own
    // failures.
    this.#lookups = Promise.all([this.#lookups, lookup]);
  }

  protected async takeStreet({ placeId, value }: Street): Promise<void> {
    const place = await this.#search.find(placeId).catch(() => undefined);
    // The user has typed on since.
    if (this.record().address !== value) return;
    if (!place) return this.#notices.error('address_not_found');
    const { address, neighborhood, city, state, country, zip_code: zipcode, latitude, longitude } = place;
    // Set before the form changes, so that the code that came with the place doesn't start a
    // postal code lookup of its own.
    this.#zipcode = digitsOf(zipcode);
    change(this.property(), { address, neighborhood, city, state, country, zipcode, latitude, longitude });
    this.checkIsNewNeighborhood();
  }

  protected takeState(city: AutocompleteOption): void {
    const state = this.regions.stateOf(city);
    // Without a known state for the city, the present state stays.
    if (state) change(this.property(), { state });
  }

  /** Fills in the address when a Brazilian postal code is complete. */
  protected async alertCheckCompletedAddress(): Promise<void> {
    const { zipcode, address } = this.record();
    const digits = digitsOf(zipcode);
    // Counts digits only, so "01310-100" and "01310100" are both complete with eight and equal to
    // each other.
    if (!this.country().inBrazil || digits.length !== 8 || digits === this.#zipcode) return;
    // Remembered before the question, so the same code doesn't ask again while the dialog is open
    // or after the user has declined.
    this.#zipcode = digits;
    const question = { title: 'update_address', message: 'address_already_filled', style: 'property-data-clone-alert' };
    // An empty address is filled in without asking, as nothing would be lost.
    if (!address || (await this.#dialogs.confirm(question))) await this.#fillByCep(digits);
  }

  async #fillByCep(digits: string): Promise<void> {
    const { address: typed, city } = this.record();
    try {
      const { logradouro, bairro, localidade, uf } = await firstValueFrom(this.#addresses.getAddressByZipcode(digits));
      // Another code or an edited address during the request makes this answer outdated.
      if (digits !== this.#zipcode || typed !== this.record().address) return;
      const address = withTypedNumber(logradouro, typed);
      // Reset the position if it belongs to another street. The save looks up the new one.
      const moves = address !== typed || localidade !== city;
      const place = { address, neighborhood: bairro, city: localidade, state: uf };
      change(this.property(), { ...place, ...(moves && { latitude: 0, longitude: 0 }) });
      this.checkIsNewNeighborhood();
    } catch (error) {
      // Look it up again when the user types the last digit again.
      if (digits === this.#zipcode) this.#zipcode = '';
      this.#notices.error((error as Error).message);
    }
  }

  protected checkIsNewNeighborhood(): void {
    // Kept for the answer, so that the mark names the district that was asked about even if the
    // form has moved on. A failed request leaves the mark as it was.
    const record = this.record();
    if (!record.neighborhood || !record.city) return;
    this.#neighborhoods.getNeighborhoodsFromSearch(record.neighborhood, record.city).subscribe({
      next: ({ neighborhoods }) => isRegistered(neighborhoods, record) || this.#unknown.set(districtOf(record)),
      error: () => undefined,
    });
  }

  /**
   * By default compares with the record from when the field was entered; the effect on the type
   * passes its own earlier state instead.
   */
  protected updateAddressComplement(before = this.entered): void {
    const address_complement = followUnit(this.record(), before);
    if (address_complement !== this.record().address_complement) change(this.property(), { address_complement });
  }

  protected async checkBuildingExists(): Promise<void> {
    const { building_name: name, db_id } = this.record();
    if (!name.trim() || name === this.#ownName) return;
    // A failed search counts as no match, so it neither blocks nor clears the name.
    const found = await firstValueFrom(this.#properties.getBuildingsFromSearch(name)).catch(() => []);
    // Case and outer spaces don't matter, and the id comparison keeps the record from being its
    // own twin.
    const twin = found.find(
      (one) => one.name.toLowerCase() === name.trim().toLowerCase() && String(one.db_id) !== db_id,
    );
    // During the search the user may have changed the name or closed the form, and then neither
    // the change nor the question fits any more.
    if (!twin || this.record().building_name !== name || !this.#host.isConnected) return;
    // Happens before the question, so the name is cleared whatever the user answers.
    change(this.property(), { building_name: '' });
    if (await this.#dialogs.confirm({ title: 'building_exists', message: 'building_exists_view', params: twin }))
      void this.#navigation.openModal(
        'property/edit',
        { form_type: 'edit', dbId: twin.db_id, code: twin.code },
        LARGE_FORM,
      );
  }

  /** Checks for duplicates only when the user leaves the section: before, a unit's complement may still be missing. */
  protected onLeave({ relatedTarget: next }: FocusEvent): void {
    // The next element is null when focus leaves the page, which doesn't count as going on to
    // another section. It must also lie in the same form, so focus moving into a dialog outside
    // the form doesn't count either.
    if (next instanceof Node && !this.#host.contains(next) && this.#host.closest('form')?.contains(next))
      this.checkDuplicateProperty.emit();
  }
}

/**
 * Used both to set the mark and to compare with it, so the two texts must come from this one
 * function.
 */
const districtOf = ({ neighborhood, city }: { neighborhood: string; city: string }): string =>
  `${neighborhood}, ${city}`;
