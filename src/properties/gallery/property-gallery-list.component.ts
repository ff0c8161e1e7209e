/*
 * Renders the gallery's tiles in growing portions and turns taps and long presses into outputs.
 * The class changes no media itself: the header input decides whether it is selecting or ordering,
 * and the parent answers the outputs with new inputs. Taps and long presses end in the same
 * private method, which picks the output by the kind of item. Items marked as deleted are filtered
 * out here, so the inputs may still contain them.
 */
import { CdkScrollable } from '@angular/cdk/scrolling';
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, effect, ElementRef, inject, input, linkedSignal, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { NO_PICTURE, showAnother, tileOf } from '#core/files/picture-size';
import { SafeUrlPipe } from '#core/pipes/safe-url.pipe';
import { TranslateKnownPipe } from '#core/pipes/translate-known.pipe';
import { LongPress } from '#widgets/lists/rows/long-press';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import type { CoverPhoto, PropertyMultimedia } from '../property';
import { PropertyGalleryHeader } from '../property-enums';
import { growInParts } from './in-parts';
import { scrollFromOutside } from './scroll-from-outside';
import { type GalleryPhoto, isCover, isLink, isShown, keyOf, type MediaItem, type SelectedMultimedia } from './media';
import { videoPicture } from './links/media-links';

const TOUR = 'assets/images/tour_360.jpg';
/** How many tiles are rendered at a time: more than fit on a screen. */
const AT_ONCE = 32;

/** The gallery's tiles: photos by category, then videos, then tours. */
@Component({
  selector: 'property-gallery-list',
  imports: [
    NgTemplateOutlet,
    SafeUrlPipe,
    SortableItemComponent,
    SortableListComponent,
    TranslateKnownPipe,
    TranslatePipe,
  ],
  hostDirectives: [CdkScrollable],
  templateUrl: './property-gallery-list.component.html',
  styleUrl: './property-gallery-list.component.css',
  host: { '[class.selecting]': 'selecting()' },
})
export class PropertyGalleryListComponent {
  readonly propertyPhotos = input.required<Record<string, GalleryPhoto[]>>();
  readonly propertyMultimedias = input.required<readonly PropertyMultimedia[]>();
  readonly selectedMultimedia = input.required<SelectedMultimedia>();
  readonly propertyGalleryHeaderActive = input.required<PropertyGalleryHeader>();
  readonly dbIdCoverPhoto = input<CoverPhoto['db_id']>();
  readonly dbIdCoverPhotoPrivate = input<CoverPhoto['db_id']>();
  readonly onSelectPhoto = output<GalleryPhoto>();
  readonly onSelectMultimedia = output<PropertyMultimedia>();
  /** Emits when the user starts a selection, just before the first selected item. */
  readonly onActiveMultipleSelectionListing = output();
  readonly onUpdateCoverPhoto = output<GalleryPhoto>();
  readonly onUpdateCoverPhotoPrivate = output<GalleryPhoto>();
  /** Emits the photos of one category in their new order. */
  readonly onReorder = output<GalleryPhoto[]>();

  readonly #press = new LongPress();
  protected readonly keyOf = keyOf;
  protected readonly tileOf = tileOf;
  protected readonly showAnother = showAnother;
  protected readonly isCover = isCover;
  protected readonly selecting = computed(
    () => this.propertyGalleryHeaderActive() === PropertyGalleryHeader.menuSelect,
  );
  protected readonly ordering = computed(
    () => this.propertyGalleryHeaderActive() === PropertyGalleryHeader.menuDragDrop,
  );
  /**
   * Holds the item objects themselves, so a lookup needs the very same object; a copy with equal
   * fields counts as unselected.
   */
  protected readonly selected = computed(() => new Set<MediaItem>(Object.values(this.selectedMultimedia()).flat()));
  /**
   * Starts again at 32 whenever ordering begins or ends, because that flag is its source. In
   * between, the value can be raised through the signal handed to `growInParts`.
   */
  readonly #made = linkedSignal({ source: this.ordering, computation: () => AT_ONCE });
  protected readonly categories = computed(() => {
    // One allowance is shared by all categories in turn. With 32 and two categories of 20 and 30
    // shown photos, the first gets 20 tiles and the second 12; a third with photos is left out
    // until the allowance grows.
    let room = this.#made();
    return Object.entries(this.propertyPhotos()).flatMap(([name, all]) => {
      const photos = all.filter(isShown);
      const made = photos.slice(0, room);
      room -= made.length;
      // A category whose photos are all being deleted keeps its title.
      return made.length || !photos.length ? [{ name, photos, made }] : [];
    });
  });
  /**
   * Unlike photo categories, a kind of link without shown items loses its title too.
   */
  protected readonly links = computed(() =>
    [
      { category: 'videos', title: 'multimidias', name: 'video' },
      { category: 'virtual_tour', title: 'virtual_tour', name: 'virtual_tour' },
    ]
      .map((kind) => ({
        ...kind,
        items: this.propertyMultimedias().filter((item) => item.category === kind.category && isShown(item)),
      }))
      .filter(({ items }) => items.length),
  );

  constructor() {
    const list = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    // The function returned by `scrollFromOutside` becomes the effect's cleanup, so it runs when
    // ordering ends or the component is destroyed.
    effect((onCleanup) => this.ordering() && onCleanup(scrollFromOutside(list)));
    growInParts(this.#made, AT_ONCE, () => Object.values(this.propertyPhotos()).flat().length);
  }

  protected pictureOf({ category, url }: PropertyMultimedia): string {
    return category === 'virtual_tour' ? TOUR : videoPicture(url) || NO_PICTURE;
  }

  protected press(event: PointerEvent, item: MediaItem): void {
    // While selecting, no callback is passed, because a plain tap already reports the item.
    this.#press.begin(event, this.selecting() ? undefined : () => this.select(item));
  }

  /** Keeps the phone's picture menu from opening after a long press. */
  protected contextMenu(event: Event): void {
    if ((event as PointerEvent).pointerType === 'touch') event.preventDefault();
  }

  protected tap(item: MediaItem): void {
    // The click that ends a long press is dropped. Otherwise the item would be reported twice, and
    // the second report would deselect it again.
    if (!this.#press.endsWithClick()) this.#tell(item);
  }

  protected select(item: MediaItem): void {
    // The selection must exist before the item is told: without one, the parent opens the item
    // instead of selecting it.
    this.onActiveMultipleSelectionListing.emit();
    this.#tell(item);
  }

  #tell(item: MediaItem): void {
    if (isLink(item)) this.onSelectMultimedia.emit(item);
    else this.onSelectPhoto.emit(item);
  }
}
