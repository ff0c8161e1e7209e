/*
 * Buttons open the picture viewer with a long list, a short one, and one of embedded pages with a
 * broken picture. The `pictures` signal decides whether the viewer exists: a button sets it, and
 * `closed` resets it to undefined. `at` is shared with the viewer in both directions, so `remove`
 * knows which picture is current.
 */
import { Component, inject, signal } from '@angular/core';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { TrustedResourceUrlPipe } from '#core/pipes/trusted-resource-url.pipe';
import type { Picture } from './picture';
import { PictureViewerComponent } from './picture-viewer.component';

const IMAGES = ['marcadagua-foto-preview.jpg', 'navigation-background-full.jpg', 'tour_360.jpg'];

@Component({
  selector: 'viewer-showcase',
  imports: [PictureViewerComponent],
  providers: [TrustedResourceUrlPipe],
  template: `
    @for (set of sets; track set.name) {
      <button type="button" class="button" (click)="at.set(set.first); pictures.set(set.pictures)">
        {{ set.name }}
      </button>
    }
    @if (pictures(); as shown) {
      <picture-viewer [pictures]="shown" [(index)]="at" (closed)="pictures.set(undefined)">
        <button type="button" viewerAction class="icon-button" aria-label="Delete" (click)="remove(shown)">
          <i class="icon" aria-hidden="true">delete</i>
        </button>
      </picture-viewer>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: 8px;
    }
  `,
})
export class ViewerShowcase {
  readonly #dialogs = inject(Dialogs);
  /**
   * The query makes each address different although the files repeat: i = 3 uses the first file
   * again, with `?3`.
   */
  readonly #photos = Array.from({ length: 200 }, (_, i) => ({
    url: `assets/images/${IMAGES[i % IMAGES.length]}?${i}`,
    description: `Photo ${i + 1}`,
  }));
  /**
   * `inject` works in this callback because `map` runs it while the field is being initialized.
   */
  readonly #tours = ['terms', 'privacy'].map((name) => {
    const url = new URL(`legal/${name}.html`, document.baseURI).href;
    return { url, description: `Tour of ${name}`, frame: inject(TrustedResourceUrlPipe).transform(url) };
  });
  /**
   * `first: 1` opens at the second picture, so there is a neighbor to swipe back to.
   */
  protected readonly sets = [
    { name: '200 photos', first: 1, pictures: this.#photos },
    { name: 'Two photos', first: 1, pictures: this.#photos.slice(0, 2) },
    { name: 'Tours and a broken one', first: 0, pictures: [...this.#tours, { url: 'data:image/png,' }] },
  ];
  protected readonly pictures = signal<readonly Picture[] | undefined>(undefined);
  protected readonly at = signal(0);

  protected async remove(pictures: readonly Picture[]): Promise<void> {
    // `toSpliced` returns a new array, so the signal changes and the set behind the button stays
    // complete. Removing the last picture leaves an empty list, which is still truthy in the
    // template; the stage then closes itself and `closed` clears the signal.
    if (await this.#dialogs.confirm({ title: 'delete' })) this.pictures.set(pictures.toSpliced(this.at(), 1));
  }
}
