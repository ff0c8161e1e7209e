/*
 * Shows a property's cover photo and opens the gallery from it. Most inputs are merely handed on:
 * showGalery collects them as parameters for the gallery, which opens as a page or as a modal
 * depending on the screen. Afterwards galleryClosed tells the parent, provided that the header
 * still exists. The computed cover and opens decide how the header looks and whether it can be
 * used.
 */
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { showAnother, tileOf } from '#core/files/picture-size';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { prepareSafeUrl } from '#core/utils/app-utils';
import type { CoverPhoto, Property, PropertyMultimedia } from '../../property';

/** The cover photo at the top of a property, which opens its gallery. */
@Component({
  selector: 'property-header',
  imports: [PluralizePipe, TranslatePipe],
  templateUrl: './property-header.component.html',
  styleUrl: './property-header.component.css',
  host: { '[class.bare]': '!cover()' },
})
export class PropertyHeaderComponent {
  readonly coverPhoto = input<CoverPhoto | null>(null);
  /** Passed on to the gallery. */
  readonly coverPhotoPrivate = input<CoverPhoto | null>(null);
  readonly photos = input<Property['photos']>({});
  readonly photosCount = input(0);
  readonly multimidias = input<PropertyMultimedia[]>([]);
  readonly propertyId = input<string>();
  readonly propertyDbId = input.required<string>();
  readonly propertyCode = input.required<string>();
  readonly database = input('');
  /** Whether the whole record has been read. A list's row only has the cover. */
  readonly ready = input(true);
  readonly networkProperty = input(false);
  readonly readonly = input(false);
  readonly galleryClosed = output();

  readonly #life = inject(DestroyRef);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);

  protected readonly showAnother = showAnother;
  /** The address of the small picture, which the browser has from the list. */
  protected readonly knownOf = (url: string): string | null => {
    // If tileOf has no other address for the picture there is nothing smaller to show, hence null.
    // JSON.stringify adds the quotes and escapes those within the address, which would otherwise
    // end the CSS url() early.
    const small = tileOf(url);
    return small === url ? null : `url(${JSON.stringify(small)})`;
  };
  /**
   * Without an address the host gets the class "bare".
   */
  protected readonly cover = computed(() => prepareSafeUrl(this.coverPhoto()?.url ?? ''));
  /**
   * A partner's property needs at least one photo, whereas an own one opens its gallery even with
   * none. Neither opens before the record is complete, as the photos would be missing from the
   * parameters.
   */
  protected readonly opens = computed(() => this.ready() && (!this.networkProperty() || this.photosCount() > 0));

  protected async showGalery(): Promise<void> {
    // The values are read once, at the click; later changes of the inputs don't reach an open
    // gallery through this object.
    const params = {
      photos: this.photos(),
      multimedias: this.multimidias(),
      propertyId: this.propertyId(),
      propertyDbId: this.propertyDbId(),
      propertyCode: this.propertyCode(),
      database: this.database(),
      coverPhoto: this.coverPhoto(),
      coverPhotoPrivate: this.coverPhotoPrivate(),
      networkProperty: this.networkProperty(),
      readonly: this.readonly(),
    };
    // From a modal, a page would open underneath.
    if (this.#screen.kind === 'page') await this.#navigation.push('PropertyGalleryComponent', params);
    else await this.#navigation.openModal('PropertyGalleryComponent', params, LARGE);
    // The header may be destroyed during the wait, for example when the user leaves the property,
    // and emitting from a destroyed output throws an error.
    if (!this.#life.destroyed) this.galleryClosed.emit();
  }
}
