import { booleanAttribute, Component, input, linkedSignal } from '@angular/core';

/**
 * Shows a file of the site. The URL doesn't tell its type, so a file that fails to load as a picture is tried as a
 * video.
 */
@Component({
  selector: 'site-picture',
  template: `
    @if (address() && tried() === 'picture') {
      <img [src]="address()" [alt]="alt()" (error)="tried.set(featured() ? 'video' : 'all')" />
    } @else if (address() && tried() === 'video') {
      <video autoplay loop playsinline [muted]="true">
        <source type="video/mp4" [src]="address()" (error)="tried.set('all')" />
      </video>
    } @else {
      <i class="icon" aria-hidden="true">{{ address() ? 'broken_image' : 'image' }}</i>
    }
  `,
  styles: `
    :host {
      position: relative;
      display: grid;
      place-items: center;
      overflow: hidden;
      color: var(--ink-quiet);
    }
    img,
    video {
      position: absolute;
      inset: 10%;
      inline-size: 80%;
      block-size: 80%;
      object-fit: contain;
    }
    :host(.featured) :is(img, video) {
      inset: 0;
      inline-size: 100%;
      block-size: 100%;
      object-fit: cover;
    }
  `,
  host: { '[class.featured]': 'featured()' },
})
export class SitePictureComponent {
  readonly address = input.required<string>();
  readonly alt = input('');
  /** Fills the box, and may be a video. */
  readonly featured = input(false, { transform: booleanAttribute });
  protected readonly tried = linkedSignal({
    source: this.address,
    computation: (): 'picture' | 'video' | 'all' => 'picture',
  });
}
