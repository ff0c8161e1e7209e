/*
 * Offers one search box that fills several address fields of a contact. Choosing a suggestion
 * requests the full address and writes its parts into the field groups, while a text that wasn't
 * chosen goes into a single field at once. Both ways change the form tree that the parent passes
 * in, then empty the box. During the request clicks are held back, and only the latest choice may
 * write its result.
 */
import { Component, ElementRef, inject, input, signal } from '@angular/core';
import type { FieldTree } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { type FieldGroups, withFieldValue } from '#core/fields/custom-field';
import { NoticeService } from '#core/notices/notice.service';
import { AddressSearch, isPostalCode } from '#core/places/address-search';
import { digitsOf } from '#core/texts/digits';
import { InputAutocompleteComponent } from '#widgets/fields/suggestions/input-autocomplete.component';
import { holdClicks } from '#widgets/fields/suggestions/hold-clicks';
import type { AutocompleteOption } from '#widgets/fields/suggestions/option-finder';

/** Searches an address by street or postal code, and fills the address fields. */
@Component({
  selector: 'address-finder',
  imports: [InputAutocompleteComponent, TranslatePipe],
  template: `
    <input-autocomplete
      takesFirst
      [label]="'find_address' | translate"
      [placeholder]="'find_address_example' | translate"
      [dataSource]="search.suggest"
      [minChars]="3"
      [maxNumList]="5"
      [(value)]="text"
      (valueSelected)="take($event)"
      (customSelected)="keep($event)"
    >
      <i class="icon mdc-text-field__icon" aria-hidden="true">search</i>
    </input-autocomplete>
  `,
  providers: [AddressSearch],
})
export class AddressFinderComponent {
  readonly fields = input.required<FieldTree<FieldGroups>>();
  /**
   * Provided by this component, so each finder has a search instance of its own.
   */
  protected readonly search = inject(AddressSearch);
  readonly #notices = inject(NoticeService);
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly text = signal<string | null>('');
  /**
   * The id of the last chosen place. A slower answer for an earlier choice is recognised by it and
   * dropped.
   */
  #latest = '';

  protected async take({ value: placeId }: AutocompleteOption): Promise<void> {
    this.#latest = placeId;
    // A save must wait for the address.
    const release = holdClicks(this.#host, () => undefined);
    try {
      const { zip_code, ...place } = await this.search.find(placeId);
      // The user may have chosen another address during the request.
      if (this.#latest !== placeId) return;
      // The search calls the postal code `zip_code`, the form field is `zipcode`. The other keys
      // of the place are used as field ids unchanged.
      const values = Object.entries({ ...place, zipcode: zip_code });
      // Passes the groups from one part to the next and stores them once, so the form never shows
      // half an address.
      this.fields()().value.update((groups) =>
        values.reduce((changed, [field, value]) => withFieldValue(changed, field, value), groups),
      );
      this.text.set('');
    } catch {
      // The typed text isn't cleared in this case, so the user can try again.
      this.#notices.error('address_not_found');
    } finally {
      // Also runs after the early return above. Without it the clicks would stay blocked.
      release();
    }
  }

  /** Keeps a typed address that wasn't chosen from the suggestions as the street, or a typed postal code. */
  protected keep(typed: string): void {
    // A postal code is reduced by `digitsOf` before it is stored; any other text becomes the
    // street exactly as typed.
    const [field, value] = isPostalCode(typed) ? ['zipcode', digitsOf(typed)] : ['address', typed];
    this.fields()().value.update((groups) => withFieldValue(groups, field, value));
    this.text.set('');
  }
}
