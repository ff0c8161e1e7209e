/*
 * Puts a viewer over the whole screen for a list of slides and adds a menu of actions for the
 * slide in view. The slides are turned into the viewer's pictures, links with a frame to embed,
 * and the viewer writes its position back into the index, from which the current slide follows.
 * The menu keeps the slide and editor it was opened with, so an action still applies to that slide
 * if the list changes meanwhile. Edits go to the editor alone: what is shown changes when the host
 * passes a new list.
 */
import { Component, computed, inject, input, linkedSignal, output, untracked } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Navigation } from '#core/navigation/navigation.service';
import { TrustedResourceUrlPipe } from '#core/pipes/trusted-resource-url.pipe';
import { VideoUrlPipe } from '#core/pipes/video-url.pipe';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { Picture } from '#widgets/viewer/picture';
import { PictureViewerComponent } from '#widgets/viewer/picture-viewer.component';
import { isLink } from './media';
import { shortVideoLink } from './links/media-links';
import { PhotoSaver } from './adding/photo-saver.service';

export interface Slide {
  url: string;
  db_id?: string | number;
  /** "videos" and "virtual_tour" are embedded pages. All others are photos. */
  category?: string;
  description?: string | null;
  private?: boolean;
}

/** Saves changes of a slide. The host passes its new list afterwards. */
export interface SlideEditor<T> {
  /**
   * The change holds a single field, so an editor must merge it into the item and not replace the
   * item with it.
   */
  change(item: T, change: { private: boolean } | { description: string }): unknown;
  remove(item: T): unknown;
}

/** Shows photos, videos and tours on the whole screen while it is in a template. */
@Component({
  selector: 'slide-show',
  imports: [PictureViewerComponent, TranslatePipe],
  template: `
    <picture-viewer [pictures]="pictures()" [(index)]="multimediaIndex" (closed)="close.emit()">
      <button
        viewerAction
        type="button"
        class="icon-button"
        aria-haspopup="menu"
        [attr.aria-label]="'actions' | translate"
        (click)="showSubmenu($event)"
      >
        <i class="icon" aria-hidden="true">more_vert</i>
      </button>
      @if (current()?.private) {
        <span class="private"><i class="icon" aria-hidden="true">lock</i>{{ 'media_private' | translate }}</span>
      }
    </picture-viewer>
  `,
  styles: `
    .private {
      display: inline-flex;
      align-items: center;
      gap: 4px;
      font-size: 13px;
    }
    .private .icon {
      font-size: 16px;
    }
  `,
  providers: [TrustedResourceUrlPipe, VideoUrlPipe],
})
export class SlideShowComponent<T extends Slide> {
  readonly multimedias = input.required<readonly T[]>();
  /** The first slide to show. */
  readonly multimediaSelected = input<T>();
  /** Without an editor the user can only download photos. */
  readonly editor = input<SlideEditor<T>>();
  readonly close = output();

  readonly #dialogs = inject(Dialogs);
  readonly #navigation = inject(Navigation);
  readonly #saver = inject(PhotoSaver);
  readonly #video = inject(VideoUrlPipe);
  readonly #trusted = inject(TrustedResourceUrlPipe);
  /** Reuses the frames' addresses: setting a new one would restart the video. */
  readonly #frames = new Map<string, Picture['frame']>();

  /**
   * Starts at the selected slide, or at 0 if there is none or the list lacks it, since `indexOf`
   * then gives -1. The list is read untracked, so that a new list after an edit leaves the user
   * where they are; another selected slide sets the index anew. The search is by identity: the
   * selected slide must be an object from the list itself.
   */
  protected readonly multimediaIndex = linkedSignal(() =>
    Math.max(0, untracked(this.multimedias).indexOf(this.multimediaSelected()!)),
  );
  /**
   * When the last slide is deleted, the index points past the end until the viewer moves. With
   * index 2 and a list that shrank from three slides to two, `[2]` is undefined and `at(-1)` gives
   * the new last slide. An empty list gives undefined.
   */
  protected readonly current = computed(() => this.multimedias()[this.multimediaIndex()] ?? this.multimedias().at(-1));
  protected readonly pictures = computed(() =>
    this.multimedias().map((item: Slide): Picture => ({
      url: item.url,
      description: item.description,
      ...(isLink(item) && { frame: this.#frame(item.url) }),
    })),
  );

  protected async showSubmenu(event: Event): Promise<void> {
    const [item, editor] = [this.current(), this.editor()];
    if (!item) return;
    const isPhoto = !isLink(item);
    const save = (): unknown => this.#saver.saveImagesInDevice([item]);
    // Without an editor the last three entries are undefined, and for a link the privacy entry is
    // false; the filter removes them. A video with an editor thus gets three entries: a disabled
    // download, the description and the deletion.
    const items = [
      { name: 'save_to_device', icon: 'file_download', enabled: isPhoto, run: save },
      editor && { name: 'change_description', icon: 'edit', enabled: true, run: () => this.#describe(item, editor) },
      editor &&
        isPhoto && {
          name: item.private ? 'photo_make_public' : 'photo_make_private',
          icon: item.private ? 'lock_open' : 'lock',
          enabled: true,
          // A slide without the field counts as public, so its first change sends true.
          run: () => editor.change(item, { private: !item.private }),
        },
      editor && { name: 'delete', icon: 'delete', enabled: true, run: () => this.#deleteMultimedia(item, editor) },
    ].filter((entry) => !!entry);
    const style = 'popover-default popover-slideshow';
    // The popover gives back the chosen entry, which runs only now. Without a choice there is
    // nothing to run.
    await (await this.#navigation.openPopover(PopoverMenuComponent, { items }, { event, style }))?.run();
  }

  /**
   * Loads the dialog's code only when it is needed. Canceling gives undefined, and the editor is
   * then not called.
   */
  async #describe(item: T, editor: SlideEditor<T>): Promise<void> {
    const { askText } = await import('./text-question.component');
    const description = await askText(this.#navigation, {
      heading: 'photo_description',
      yes: 'OK',
      name: 'description',
      text: item.description ?? '',
    });
    if (description) editor.change(item, { description });
  }

  async #deleteMultimedia(item: T, editor: SlideEditor<T>): Promise<void> {
    // A link's category is part of the key, so one in "videos" asks with `delete_videos_title`.
    // All photos share `delete_photo_title`, whatever their category.
    const title = `delete_${isLink(item) ? item.category : 'photo'}_title`;
    if (await this.#dialogs.confirmDeletion({ title, message: 'are_sure', style: 'alert-delete-multimedia' }))
      editor.remove(item);
  }

  /**
   * Tries the url as a video first. If that gives nothing, the page itself is embedded, with its
   * address made absolute against the current page; `URL.parse` gives null for an unreadable
   * address, where the constructor would throw. Asking with `has` means that an empty result is
   * remembered too.
   */
  #frame(url: string): Picture['frame'] {
    if (!this.#frames.has(url))
      this.#frames.set(
        url,
        this.#video.transform(shortVideoLink(url), 'embed') ??
          this.#trusted.transform(URL.parse(url, location.href)?.href ?? null),
      );
    return this.#frames.get(url);
  }
}
