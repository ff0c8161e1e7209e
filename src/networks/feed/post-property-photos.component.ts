/*
 * Draws the photos as a grid inside one button: the first across the full width, the others in a
 * row below. Columns and aspect ratios come from CSS, so the layout doesn't wait for the images. A
 * click hands the photos to the feed's slide show, where there is one.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { PropertyPhoto } from '#properties/property';
import { OpenedFeed } from './opened-feed.service';

/** The first photo of a posted property, with up to three more below it. Their space is reserved before they load. */
@Component({
  selector: 'post-property-photos',
  imports: [TranslatePipe],
  template: `
    @let more = length() > 4 ? '+' + (length() - 4) : '';
    <button type="button" [attr.aria-label]="('post_show_photos' | translate) + ' ' + more" (click)="showPhotos()">
      @for (photo of photos().slice(0, 4); track $index) {
        <span>
          <img [src]="photo.url" alt="" loading="lazy" decoding="async" />
          @if ($index === 3 && more) {
            <b>{{ more }}</b>
          }
        </span>
      }
    </button>
  `,
  styles: `
    :host {
      display: block;
    }
    button {
      display: grid;
      grid-template-columns: repeat(var(--miniatures), 1fr);
      gap: 2px;
      inline-size: 100%;
      outline-offset: -2px;
    }
    span {
      position: relative;
      aspect-ratio: calc(4.8 / var(--miniatures));
      background: var(--chip);
    }
    span:first-child {
      grid-column: 1 / -1;
      aspect-ratio: 2;
    }
    span:nth-child(2):last-child {
      aspect-ratio: 3;
    }
    img,
    b {
      position: absolute;
      inset: 0;
      inline-size: 100%;
      block-size: 100%;
      object-fit: cover;
    }
    b {
      display: grid;
      place-items: center;
      background: color-mix(in srgb, var(--menu) 62%, transparent);
      color: var(--on-menu);
      font-weight: 650;
      font-size: 24px;
    }
  `,
  host: { '[style.--miniatures]': 'length() > 3 ? 3 : length() - 1 || 1' },
})
export class PostPropertyPhotosComponent {
  readonly photos = input.required<readonly PropertyPhoto[]>();
  /**
   * The number of columns and the label on the fourth photo follow from this number, not from the
   * photos array. 7 gives three columns and "+3", 3 gives two columns and no label. 1 would give
   * zero columns, so it falls back to one.
   */
  readonly length = input.required<number>();

  readonly #feed = inject(OpenedFeed);

  protected showPhotos(): void {
    // Setting the photos opens the slide show. On other screens nothing happens here, and the
    // click bubbles on to the surrounding elements.
    if (this.#feed.hasSlideShow) this.#feed.photosSlideShow.set(this.photos());
  }
}
