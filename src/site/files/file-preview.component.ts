/*
 * Picks an element by the kind of the file: a video element for videos and an image for everything
 * else. Images show their own URL, while PDFs and other files show a fixed sign. If an image can't
 * be loaded, a substitute takes its place until the input changes.
 */
import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import { NO_PICTURE } from '#core/files/picture-size';
import { SafeUrlPipe } from '#core/pipes/safe-url.pipe';
import { kindOf } from './file-rules';

/**
 * Only for the kinds without a picture of their own. The keys must match those of `FileKind`,
 * because `picture` looks them up by kind.
 */
const SIGNS = { pdf: './assets/images/pdf.svg', other: './assets/images/file.svg' };

/** Shows a file's content. Fills its host's box. */
@Component({
  selector: 'file-preview',
  imports: [SafeUrlPipe],
  template: `
    @if (kind() === 'video') {
      <!-- A video element reads its source only once, so create a new one for another URL. -->
      @for (address of [url()]; track address) {
        <video preload="metadata" playsinline loop [muted]="true" [autoplay]="plays()">
          <source [src]="address" [type]="type()" />
        </video>
      }
      @if (!plays()) {
        <i class="icon" aria-hidden="true">play_arrow</i>
      }
    } @else {
      <img
        alt=""
        loading="lazy"
        decoding="async"
        draggable="false"
        [class.sign]="kind() !== 'image'"
        [src]="picture() | safeUrl"
        (error)="errorImage()"
      />
    }
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      overflow: hidden;
      /* Logos are often white or dark on a transparent background. */
      background: color-mix(in srgb, var(--brand-third) 80%, var(--card));
    }
    :host(:has(.sign, video)) {
      background: var(--field);
    }
    img,
    video,
    .icon {
      position: absolute;
      inset: 0;
      margin: auto;
    }
    img,
    video {
      inline-size: 100%;
      block-size: 100%;
      object-fit: var(--fit, contain);
    }
    .sign {
      block-size: 50%;
    }
    .icon {
      box-sizing: content-box;
      block-size: 1em;
      padding: 6px;
      border-radius: 50%;
      background: var(--menu);
      color: var(--on-menu);
    }
  `,
})
export class FilePreviewComponent {
  readonly url = input.required<string>();
  readonly type = input.required<string>();
  /** Plays a video automatically, without sound. */
  readonly plays = input(false, { transform: booleanAttribute });

  protected readonly kind = computed(() => kindOf(this.type()));
  /**
   * Linked rather than computed, because `errorImage` must be able to overwrite it. Another URL
   * for an image computes it anew, so the substitute for one broken image doesn't stick to the
   * next.
   */
  protected readonly picture = linkedSignal(() => {
    const kind = this.kind();
    return kind === 'pdf' || kind === 'other' ? SIGNS[kind] : this.url();
  });

  protected errorImage(): void {
    // If the substitute fails too, the same value is set again. A signal ignores that, so no
    // endless loop of errors arises.
    this.picture.set(NO_PICTURE);
  }
}
