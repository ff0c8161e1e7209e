/*
 * Chooses the photos at the top of a property and opens the gallery when they may lead there. From
 * the record it derives the cover, an even number of photos beside it and the icons for videos and
 * tours. While only a list's row is known, empty places stand in the photos' stead. The gallery
 * opens as a page or a modal, depending on the screen around it, and its closing is passed on as
 * an event.
 */
import { LowerCasePipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { hasRoom } from '#widgets/details/has-room';
import type { Property } from '../property';
import { LARGE } from './property-actions.service';

const NOT_FOUND = 'assets/images/image-not-found.png';

/** The public photos that stand beside the cover: four, two or none, so that they always fill their place. */
export function besideCover({ photos, cover_photo }: Pick<Property, 'photos' | 'cover_photo'>): string[] {
  // Leaves out private photos, those marked for deletion and the cover itself, which is recognised
  // by its address.
  const others = Object.values(photos)
    .flat()
    .filter((photo) => !photo.private && photo.action !== 'DELETE' && photo.url !== cover_photo?.url);
  // Rounds down to an even number and stops at four: one photo gives none, three give two, five
  // give four, and seven give four as well.
  return others.slice(0, Math.min(4, others.length - (others.length % 2))).map(({ url }) => url);
}

/** The photos at the top of a property, and the way into its gallery. */
@Component({
  selector: 'property-header',
  imports: [LowerCasePipe, PluralizePipe, TranslatePipe],
  templateUrl: './property-header.component.html',
  styleUrl: './property-header.component.css',
  host: { '[class.bare]': '!!property() && !cover()' },
})
export class PropertyHeaderComponent {
  readonly property = input<Property>();
  /** The whole record is there; a row of a list knows no more than its cover. */
  readonly ready = input(true);
  readonly networkProperty = input(false);
  readonly readonly = input(false);
  readonly galleryClosed = output();

  readonly #life = inject(DestroyRef);
  readonly #navigation = inject(Navigation);
  readonly #screen = inject(Screen);
  readonly #wide = hasRoom(700);

  /**
   * Is empty without a cover photo. Once there is a property, that gives the host its `bare`
   * class.
   */
  protected readonly cover = computed(() => prepareSafeUrl(this.property()?.cover_photo?.url ?? ''));
  protected readonly photosCount = computed(() => this.property()?.photos_count ?? 0);
  /** Their places are kept from the start, so that the cover doesn't jump when they come. */
  protected readonly others = computed(() => {
    const property = this.property();
    if (!property || !this.#wide()) return [];
    if (this.ready()) return besideCover(property).map(prepareSafeUrl);
    // The count includes the cover, so five photos leave four beside it, three or four leave two,
    // and fewer leave none. Private photos can't be told apart yet, so the final number may be
    // smaller.
    return Array<string>(this.photosCount() > 4 ? 4 : this.photosCount() > 2 ? 2 : 0).fill('');
  });
  /**
   * Without a property the condition is `undefined`, so no icon is offered.
   */
  protected readonly media = computed(() =>
    [
      { category: 'videos', icon: 'play_circle', name: 'property_has_video' },
      { category: 'virtual_tour', icon: '360', name: 'property_has_tour' },
    ].filter(({ category }) => this.property()?.multimidias.some((item) => item.category === category)),
  );
  protected readonly mayAdd = computed(() => !this.networkProperty() && !this.readonly());
  /**
   * An empty gallery is worth opening only for those who may add to it.
   */
  protected readonly opens = computed(
    () =>
      this.ready() &&
      (this.mayAdd() || this.photosCount() > 0 || this.media().length > 0) &&
      this.#navigation.has('PropertyGalleryComponent'),
  );

  protected showNotFound(picture: HTMLImageElement): void {
    // `src` reads back as a full address, hence the comparison of its end. Without this check, a
    // fallback image that fails to load would be set again and again.
    if (!picture.src.endsWith(NOT_FOUND)) picture.src = NOT_FOUND;
  }

  protected async showGalery(): Promise<void> {
    const property = this.property()!;
    const params = {
      photos: property.photos,
      multimedias: property.multimidias,
      propertyId: property._id,
      propertyDbId: property.db_id,
      propertyCode: property.code,
      coverPhoto: property.cover_photo,
      coverPhotoPrivate: property.cover_photo_private,
      photosCount: property.photos_count,
      networkProperty: this.networkProperty(),
      readonly: this.readonly(),
    };
    // A page would open below the modal.
    if (this.#screen.kind === 'page') await this.#navigation.push('PropertyGalleryComponent', params);
    else await this.#navigation.openModal('PropertyGalleryComponent', params, { style: LARGE });
    // The header may be gone after the wait, and emitting from a destroyed component throws.
    if (!this.#life.destroyed) this.galleryClosed.emit();
  }
}
