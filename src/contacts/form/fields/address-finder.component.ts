import { Component, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type FieldGroups, withFieldValue } from '#core/fields/custom-field';
import { NoticeService } from '#core/notices/notice.service';
import { AddressSearch } from '#core/places/address-search';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';

/** Searches an address by street or postal code, and fills the address fields. */
@Component({
  selector: 'address-finder',
  imports: [InputAutocompleteComponent, TranslatePipe],
  template: `
    <input-autocomplete
      [label]="'find_address' | translate"
      [placeholder]="'find_address_example' | translate"
      [dataSource]="search.suggest"
      [minChars]="3"
      [maxNumList]="5"
      [(value)]="text"
      (valueSelected)="take($event)"
    >
      <i class="icon mdc-text-field__icon" aria-hidden="true">search</i>
    </input-autocomplete>
  `,
  providers: [AddressSearch],
})
export class AddressFinderComponent {
  readonly fields = input.required<FieldTree<FieldGroups>>();
  protected readonly search = inject(AddressSearch);
  readonly #notices = inject(NoticeService);
  protected readonly text = signal<string | null>('');
  #latest = '';

  protected async take({ value: placeId }: AutocompleteOption): Promise<void> {
    this.#latest = placeId;
    try {
      const { zip_code, ...place } = await this.search.find(placeId);
      // The user may have chosen another address during the request.
      if (this.#latest !== placeId) return;
      const values = Object.entries({ ...place, zipcode: zip_code });
      this.fields()().value.update((groups) =>
        values.reduce((changed, [field, value]) => withFieldValue(changed, field, value), groups),
      );
      this.text.set('');
    } catch {
      this.#notices.error('address_not_found');
    }
  }
}
