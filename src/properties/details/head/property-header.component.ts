import { LowerCasePipe } from '@angular/common';
import { Component, computed, DestroyRef, inject, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { pictureAt, showAnother, TILE } from '#core/files/picture-size';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { PluralizePipe } from '#core/pipes/pluralize.pipe';
import { prepareSafeUrl } from '#core/utils/app-utils';
import { hasRoom } from '#widgets/details/has-room';
import type { CoverPhoto, Property, PropertyMultimedia } from '../../property';

/** The public photos beside the cover: four, two or none, so that they leave no gap. */
export function besideCover(photos: Property['photos'], cover: CoverPhoto | null): string[] {
  const others = Object.values(photos)
    .flat()
    .filter((photo) => !photo.private && photo.action !== 'DELETE' && photo.url !== cover?.url);
  return others.slice(0, Math.min(4, others.length - (others.length % 2))).map(({ url }) => url);
}

/** The photos at the top of a property, which open its gallery. */
@Component({
  selector: 'property-header',
  imports: [LowerCasePipe, PluralizePipe, TranslatePipe],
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
  readonly #wide = hasRoom(700);

  protected readonly showAnother = showAnother;
  /** The address of the small picture, which the browser has from the list. */
  protected readonly knownOf = (url: string): string | null => {
    const small = pictureAt(url, TILE);
    return small === url ? null : `url(${JSON.stringify(small)})`;
  };
  protected readonly cover = computed(() => prepareSafeUrl(this.coverPhoto()?.url ?? ''));
  /** Reserves their places before the record is read, so that the cover keeps its size. */
  protected readonly others = computed(() => {
    if (!this.#wide()) return [];
    if (this.ready())
      return besideCover(this.photos(), this.coverPhoto()).map((url) => pictureAt(prepareSafeUrl(url), TILE));
    return Array<string>(this.photosCount() > 4 ? 4 : this.photosCount() > 2 ? 2 : 0).fill('');
  });
  protected readonly media = computed(() =>
    [
      { category: 'videos', icon: 'play_circle', name: 'property_has_video' },
      { category: 'virtual_tour', icon: '360', name: 'property_has_tour' },
    ].filter(({ category }) => this.multimidias().some((item) => item.category === category)),
  );
  protected readonly mayAdd = computed(() => !this.networkProperty() && !this.readonly());
  protected readonly opens = computed(
    () => this.ready() && (this.mayAdd() || this.photosCount() > 0 || this.media().length > 0),
  );

  protected async showGalery(): Promise<void> {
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
    if (!this.#life.destroyed) this.galleryClosed.emit();
  }
}
