/*
 * Shows a grid of photos with a category field under each one, and hands the edited list to the
 * screen when the frame is saved. Edits go into a local copy, so the opener's list stays as it was
 * until then. The pictures are in the page from the start, while the fields are added a few at a
 * time and each is rendered once it comes into view.
 */
import { Component, inject, input, linkedSignal, signal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { showAnother, tileOf } from '#core/files/picture-size';
import { Screen } from '#core/navigation/screen';
import { SafeUrlPipe } from '#core/pipes/safe-url.pipe';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import { growInParts } from '../in-parts';
import type { GalleryPhoto } from '../media';

/** How many fields are rendered at a time. */
const AT_ONCE = 4;

/** Asks for the category of each new photo, and closes with the photos. */
@Component({
  selector: 'photo-category-form',
  imports: [FormFrameComponent, SafeUrlPipe, SelectFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="'photo_categories' | translate" (save)="screen.close(photos())">
      <ul>
        @for (photo of photos(); track photo.url) {
          <li class="card">
            <img
              #picture
              loading="lazy"
              decoding="async"
              [alt]="photo.image_name"
              [src]="tileOf(photo.url) | safeUrl: true"
              (error)="showAnother(picture)"
            />
            @if ($index < made()) {
              @defer (on viewport) {
                <select-field
                  [label]="'category' | translate"
                  [items]="categoryList()"
                  [value]="photo.category"
                  (chosen)="file($index, $event.name)"
                />
              } @placeholder {
                <div class="place"></div>
              }
            } @else {
              <div class="place"></div>
            }
          </li>
        }
      </ul>
    </form-frame>
  `,
  styles: `
    ul {
      display: grid;
      grid-template-columns: repeat(auto-fill, minmax(min(200px, 42vw), 1fr));
      gap: 12px;
      margin: 0;
      padding: 0;
    }
    li {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      overflow: hidden;
    }
    img {
      inline-size: 100%;
      aspect-ratio: 4 / 3;
      background: var(--chip);
      object-fit: cover;
    }
    select-field,
    .place {
      min-block-size: var(--field-height);
      margin: 8px;
    }
  `,
})
export class PhotoCategoryFormComponent {
  readonly propertyPhotos = input.required<readonly GalleryPhoto[]>();
  readonly categoryList = input.required<readonly string[]>();
  readonly screen = inject<Screen<readonly GalleryPhoto[]>>(Screen);

  /**
   * Starts as the very array of the input. Another input array replaces it, and edits made so far
   * are dropped.
   */
  protected readonly photos = linkedSignal(this.propertyPhotos);
  /**
   * A card whose index is below this number gets its field; the others show a placeholder of the
   * same minimum height.
   */
  protected readonly made = signal(AT_ONCE);
  protected readonly tileOf = tileOf;
  protected readonly showAnother = showAnother;

  constructor() {
    // With 10 photos the count goes 4, 8, 12 and then stops, because 12 is not below 10.
    growInParts(this.made, AT_ONCE, () => this.photos().length);
    // Photos that haven't been uploaded would be lost with the form.
    keepTyped({
      // Comparing the arrays by identity works because `file` stores a new one at each choice,
      // even when the category stays the same.
      isChanged: () => this.photos() !== this.propertyPhotos() || this.photos().some((photo) => photo.property_id),
    });
  }

  protected file(index: number, category: string): void {
    // Copies both the array and the photo, so the input's objects are never written to. The url
    // stays, so `track` keeps the card.
    this.photos.update((photos) => photos.with(index, { ...photos[index]!, category }));
  }
}
