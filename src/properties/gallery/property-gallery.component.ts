/*
 * Drives the gallery page: it opens the media from the inputs or, when no photos are passed, by
 * the property's code, and switches between viewing, selecting and sorting. `GalleryMedia` holds
 * the current media, a draft covers them during sorting, and a set of keys marks the selection.
 * The lists and the toolbar's mode are derived from these signals. Edits of privacy, texts and
 * deletions go straight to the service, while order and covers collect in the draft until the user
 * leaves sorting.
 */
import { afterNextRender, Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { PlatformService } from '#core/environment/platform.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { isSame } from '#core/offline/changed-parts';
import { foldAccents } from '#core/texts/fold-accents';
import { DetailsPlaceholderComponent } from '#widgets/details/details-placeholder.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { UploadStripComponent } from '#widgets/display/upload-strip.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import type { PopoverMenuItem } from '#widgets/popovers/popover-item';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { failureOf, mayWrite } from '../details/opened-property';
import { PropertyChanges } from '../list/property-changes.service';
import { type CoverPhoto, isValidDbId, type Property, type PropertyMultimedia } from '../property';
import { PropertyGalleryHeader } from '../property-enums';
import { AddChoices } from './adding/add-choices.service';
import { GalleryMedia } from './gallery-media.service';
import {
  byCategory,
  coverOf,
  DEFAULT_CATEGORY,
  type GalleryPhoto,
  inOrder,
  isCover,
  itemsOf,
  keyOf,
  type Media,
  type MediaItem,
  photosOf,
  privacyLabel,
  selectionOf,
  withFiled,
} from './media';
import { PhotoBatch, type PickedPicture } from './adding/photo-batch.service';
import { PhotoSaver } from './adding/photo-saver.service';
import { PropertyGalleryListComponent } from './property-gallery-list.component';
import { PropertyGalleryToolbarComponent } from './property-gallery-toolbar.component';
import { type SlideEditor, SlideShowComponent } from './slide-show.component';

type Action = PopoverMenuItem & { run: () => unknown };

/**
 * Reduces both covers to comparable keys. A missing cover, a cover without `db_id` and one with
 * `db_id` 0 all become an empty string, so they count as equal.
 */
const covers = ({ cover_photo, cover_photo_private }: Media): string[] =>
  [cover_photo, cover_photo_private].map((cover) => String(cover?.db_id || ''));

/** Shows a property's photos, videos and tours, and lets the user add, sort and delete them. */
@Component({
  selector: 'property-gallery',
  imports: [
    DetailsPlaceholderComponent,
    ItemEmptyMessageComponent,
    UploadStripComponent,
    PropertyGalleryListComponent,
    PropertyGalleryToolbarComponent,
    SlideShowComponent,
  ],
  templateUrl: './property-gallery.component.html',
  styleUrl: './property-gallery.component.css',
  providers: [AddChoices, GalleryMedia, PhotoBatch],
})
export class PropertyGalleryComponent implements OnInit {
  /** The property's code. When the page is opened by its address, it is the only parameter besides the database. */
  readonly code = input<string>();
  readonly database = input('');
  readonly photos = input<Property['photos']>();
  readonly multimedias = input<PropertyMultimedia[]>([]);
  readonly propertyId = input<string>();
  readonly propertyDbId = input('');
  readonly propertyCode = input('');
  readonly coverPhoto = input<CoverPhoto | null>(null);
  readonly coverPhotoPrivate = input<CoverPhoto | null>(null);
  readonly networkProperty = input(false);
  readonly readonly = input<boolean | undefined>(false);

  readonly #choices = inject(AddChoices);
  readonly #saver = inject(PhotoSaver);
  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #screen = inject(Screen);
  readonly #texts = inject(TranslateUtils);
  protected readonly onDevice = inject(PlatformService).isInstalledApp;
  protected readonly gallery = inject(GalleryMedia);
  protected readonly batch = inject(PhotoBatch);

  protected readonly isNetwork = computed(() => this.networkProperty() || this.gallery.isNetwork());
  /**
   * A network property can't be changed. Otherwise the `readonly` input decides if photos were
   * passed in, and the access level of the loaded record decides if the page was opened by its
   * code.
   */
  protected readonly canWrite = computed(
    () => !this.isNetwork() && (this.photos() ? !this.readonly() : mayWrite(this.gallery.accessLevel())),
  );
  /** Disables changes during an upload, because a save includes all photos. */
  readonly #canChange = computed(() => this.canWrite() && !this.batch.progress());
  /** The media while the user changes their order or covers. */
  readonly #draft = signal<Media | undefined>(undefined);
  /** The keys of the selected items; undefined when the user isn't selecting. */
  protected readonly selection = signal<ReadonlySet<string> | undefined>(undefined);
  /** New categories. They are stored with their first photo. */
  readonly #created = signal<readonly string[]>([]);
  protected readonly multimediaSelected = signal<MediaItem | undefined>(undefined);

  protected readonly ordering = computed(() => !!this.#draft());
  /**
   * A draft hides the service's media, so updates arriving there don't appear here until the draft
   * is dropped.
   */
  protected readonly shown = computed(() => this.#draft() ?? this.gallery.media());
  protected readonly propertyPhotos = computed(() => byCategory(this.shown().photos));
  /**
   * Categories with photos come first, then the created ones. The set keeps a created category
   * from appearing twice once it has a photo.
   */
  readonly #categories = computed(() => [...new Set([...Object.keys(this.propertyPhotos()), ...this.#created()])]);
  /**
   * Matching by key instead of by object lets a selection survive when a change replaces the items
   * with copies. A key whose item is gone finds nothing.
   */
  readonly #selected = computed(() => this.gallery.items().filter((item) => this.selection()?.has(keyOf(item))));
  protected readonly selectedMultimedia = computed(() => selectionOf(this.#selected()));
  /**
   * A draft takes precedence over a selection, and even an empty selection counts as selecting,
   * because an empty set is truthy.
   */
  protected readonly propertyGalleryHeaderActive = computed(
    () => PropertyGalleryHeader[this.#draft() ? 'menuDragDrop' : this.selection() ? 'menuSelect' : 'menuDefault'],
  );
  protected readonly unread = computed(() => failureOf(this.gallery.failure()));
  protected readonly failedNames = computed(() => this.batch.failed().map(({ name }) => name));
  protected readonly editor = computed((): SlideEditor<MediaItem> | undefined =>
    this.#canChange()
      ? {
          change: (item, change) => this.gallery.change([item], change),
          remove: (item) => this.gallery.removeOne(item),
        }
      : undefined,
  );

  constructor() {
    keepTyped({ isChanged: () => this.#isRearranged() });
    // Inputs aren't set yet in the constructor, so the check waits for the first render. A page
    // opened by its code has no `photos` input and therefore doesn't ask for pictures by itself.
    afterNextRender(() => {
      const isEmpty = !this.propertyPhotos()[DEFAULT_CATEGORY] && !this.multimedias().length;
      if (this.photos() && this.canWrite() && isEmpty) void this.addMultimedia();
    });
    this.#screen.shownAgain.pipe(takeUntilDestroyed()).subscribe(() => {
      if (!this.multimediaSelected()) return;
      this.multimediaSelected.set(undefined);
      void this.gallery.reload();
    });
    // Uploaded photos get new keys from the server.
    inject(PropertyChanges)
      .changes.pipe(takeUntilDestroyed())
      .subscribe(() => this.#followDevice());
  }

  ngOnInit(): void {
    const [photos, code] = [this.photos(), this.propertyCode()];
    if (!photos) return void this.read();
    if (isValidDbId(this.propertyDbId())) this.#screen.setParams({ code });
    this.gallery.open(
      { _id: this.propertyId(), db_id: this.propertyDbId(), code },
      {
        photos: photosOf(photos),
        multimidias: this.multimedias(),
        cover_photo: this.coverPhoto(),
        cover_photo_private: this.coverPhotoPrivate(),
      },
    );
    // Comes after `open`, because the update works on the media opened there.
    this.#followDevice();
  }

  protected async read(): Promise<void> {
    // Relies on `code` being set whenever `photos` isn't.
    await this.gallery.openByCode(this.code()!, this.database());
    this.#followDevice();
  }

  protected async addMultimedia(): Promise<void> {
    await this.upload(await this.#choices.addMultimedia(this.canWrite()));
  }

  protected async upload(pictures: readonly PickedPicture[]): Promise<void> {
    // Passes the signal, not its value, so the batch can read the categories as they are at that
    // moment. A successful upload leads straight into sorting.
    if (await this.batch.uploadPhotos(pictures, this.#categories)) this.#activeDragDropMultimedia();
  }

  protected selectItem(item: MediaItem): void {
    if (!this.selection()) return this.multimediaSelected.set(item);
    // Works on a copy, because the signal notices a change only when it gets another set.
    const keys = new Set(this.selection());
    // `delete` returns false if the key was absent, and then it is added: one call both tests and
    // toggles.
    if (!keys.delete(keyOf(item))) keys.add(keyOf(item));
    // Deselecting the last item ends the selecting mode: from one key, a tap on that item leaves
    // none, and the selection becomes undefined.
    this.selection.set(keys.size ? keys : undefined);
  }

  protected activeMultipleSelectionListing(): void {
    this.selection.update((keys) => keys ?? new Set());
  }

  protected selectAllItens(ticked: boolean): void {
    // Unticking stores an empty set, not undefined, so the user stays in the selecting mode.
    this.selection.set(new Set(ticked ? this.gallery.items().map(keyOf) : []));
  }

  protected reorder(ordered: readonly GalleryPhoto[]): void {
    // Replaces one category's list while the category keeps its place: with a and b in the first
    // and c in the second, the order b, a gives b, a, c. `ordered` must not be empty, since its
    // first photo names the category.
    const photos = Object.values({ ...this.propertyPhotos(), [ordered[0]!.category]: ordered }).flat();
    // Photos missing from the new order, such as those marked as deleted, are added at the end so
    // that the draft doesn't lose them. They are found by object, so `ordered` must hold the same
    // objects; copies would make their originals appear a second time.
    const deleted = this.shown().photos.filter((photo) => !photos.includes(photo));
    this.#draft.set({ ...this.shown(), photos: [...photos, ...deleted] });
  }

  protected updateCoverPhoto(photo: GalleryPhoto): void {
    this.#draft.set({ ...this.shown(), cover_photo: coverOf(photo) });
  }

  protected updateCoverPhotoPrivate(photo: GalleryPhoto): void {
    // Choosing the current private cover again clears it. The `db_id` of 0 matches no photo, as
    // `isCover` rejects falsy keys. The public cover can only be exchanged.
    const again = isCover(photo, this.shown().cover_photo_private?.db_id);
    this.#draft.set({ ...this.shown(), cover_photo_private: again ? { db_id: 0, url: '' } : coverOf(photo) });
  }

  /** Leaves the sorting mode. Saves only if the cover has changed or is missing; otherwise a new order is only shown. */
  protected async inactiveOrUpdateMultimedia(): Promise<void> {
    if (!this.shown().cover_photo?.url || !isSame(covers(this.shown()), covers(this.gallery.media())))
      return this.updatePositionMultimedia();
    // Must run before the draft is cleared, because `shown` falls back to the service's media
    // after that.
    this.gallery.showOrder(this.shown());
    this.#draft.set(undefined);
  }

  protected async updatePositionMultimedia(): Promise<void> {
    // The installed app saves each time; a browser saves only if something was rearranged or the
    // public cover has no address.
    const needsSaving = this.onDevice || this.#isRearranged() || !this.shown().cover_photo?.url;
    // If saving doesn't succeed, the draft stays, so the user remains in sorting and keeps the new
    // order.
    if (needsSaving && !(await this.gallery.arrange(this.shown()))) return;
    this.#draft.set(undefined);
    // Works only after the draft is cleared, since `#followDevice` does nothing while one exists.
    this.#followDevice();
  }

  protected showSubmenu(event: Event): Promise<void> {
    const enabled = this.#canChange();
    return this.#offer(event, [
      { name: 'create_category', icon: 'create_new_folder', enabled, run: () => this.#createNewCategory() },
      { name: 'select', icon: 'check_box', enabled, run: () => this.activeMultipleSelectionListing() },
      { name: 'change_position', icon: 'apps', enabled, run: () => this.#activeDragDropMultimedia() },
    ]);
  }

  protected showSubmenuMultipleSelection(event: Event): Promise<void> {
    // These values are taken when the menu opens, so the entries act on the selection of that
    // moment.
    const [items, selected, writes] = [this.#selected(), this.selectedMultimedia(), this.#canChange()];
    const onlyPhotos = selected.Photos.length === items.length;
    const anyPrivate = items.some((item) => item.private);
    // Ends the selection only if the work reports true. After a cancelled question the items stay
    // selected for another try.
    const ending = (work: () => Promise<boolean>) => async () => (await work()) && this.selection.set(undefined);
    return this.#offer(event, [
      {
        name: 'save_device',
        icon: 'file_download',
        enabled: onlyPhotos,
        run: ending(() => this.#saver.saveImagesInDevice(items)),
      },
      {
        name: 'change_category',
        icon: 'folder',
        enabled: onlyPhotos && writes,
        run: ending(() => this.#moveToCategory(selected.Photos)),
      },
      {
        name: privacyLabel(selected),
        icon: anyPrivate ? 'lock_open' : 'lock',
        enabled: writes && !selected.VirtualTour.length,
        // Not wrapped in `ending`, so the items stay selected. A mixed selection becomes public:
        // one private item among three makes all three public, in line with the label.
        run: () => this.gallery.change(items, { private: !anyPrivate }),
      },
      { name: 'delete', icon: 'delete', enabled: writes, run: ending(() => this.#deleteMultimediaSelected(items)) },
    ]);
  }

  async #offer(event: Event, items: Action[]): Promise<void> {
    // The popover returns the chosen entry, and its `run` is called only then. Without a choice
    // nothing happens.
    await (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event }))?.run();
  }

  #activeDragDropMultimedia(): void {
    this.selection.set(undefined);
    this.multimediaSelected.set(undefined);
    // The draft starts as the service's own object. Handlers replace it with changed copies and
    // never write into it, so the original stays available for comparison.
    this.#draft.set(this.gallery.media());
  }

  #isRearranged(): boolean {
    const arrangement = (media: Media): unknown => [covers(media), itemsOf(media).map(keyOf)];
    // Sorts by the saved positions, so an order that was only shown also counts as rearranged: if
    // a stands before b but their positions are 2 and 1, the stored order is b, a and the two
    // differ.
    const stored = { ...this.gallery.media(), photos: inOrder(this.gallery.media().photos) };
    return !!this.#draft() && !isSame(arrangement(this.shown()), arrangement(stored));
  }

  #followDevice(): void {
    // A call during an upload or while a draft exists is dropped, not postponed, so the update has
    // to be requested again afterwards.
    if (this.onDevice && this.#canChange() && !this.#draft()) void this.gallery.updateGallery();
  }

  async #createNewCategory(): Promise<void> {
    const { askText } = await import('./text-question.component');
    const name = await askText(this.#navigation, { heading: 'create_category', yes: 'create', name: 'title' });
    if (!name) return;
    // Compare the translated names: "Fotos" exists, though it is stored as "photos".
    const wordsOf = (category: string): string => foldAccents(this.#texts.translateKnown(category));
    if (this.#categories().some((category) => wordsOf(category) === foldAccents(name)))
      return this.#notices.error('gallery_category_exists');
    // Touches only this component's list, so a category that gets no photo disappears with the
    // page.
    this.#created.update((names) => [...names, name]);
    this.#notices.show('gallery_category_created', { params: { name }, duration: 5000 });
  }

  async #moveToCategory(photos: readonly GalleryPhoto[]): Promise<boolean> {
    const choices = this.#categories().map((name) => ({ name, value: name }));
    const category = await this.#dialogs.choose({ title: 'move_to_category', yes: 'move' }, choices);
    if (!category) return false;
    // The copies keep their `db_id` and so their keys, by which `withFiled` removes the originals
    // and appends the copies. Moving a out of a, b, c gives b, c, a, even if a already was in the
    // chosen category.
    const moved = photos.map((photo) => ({ ...photo, category }));
    return this.gallery.arrange(withFiled(this.gallery.media(), moved));
  }

  async #deleteMultimediaSelected(items: readonly MediaItem[]): Promise<boolean> {
    const question = { title: 'delete', message: 'are_sure' };
    // Without confirmation `remove` isn't called and the result is false, which keeps the
    // selection.
    return (await this.#dialogs.confirmDeletion(question)) && this.gallery.remove(items, 'error_delete');
  }
}
