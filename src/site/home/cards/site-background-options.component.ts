/*
 * Draws one folding card for a group of pictures, described by the parent through `content`. The
 * pictures themselves are read from the site's configuration by their type, which is also the name
 * of the field that holds the address. Picking a file or a header style puts a changed copy of the
 * configuration into the model, which passes it to the parent.
 */
import { Component, inject, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { SiteConfiguration, SiteImage } from '../site-configuration';
import { type DrawnOption, DrawnSelectComponent } from '../drawings/drawn-select.component';
import { SitePictureComponent } from '../drawings/site-picture.component';
import { FoldingCardComponent } from './folding-card.component';
import { SiteMedia } from './site-media.service';

/**
 * Describes one card. Its first picture is also shown while the card is collapsed. Without
 * pictures, the logo is shown there and the body has no rows.
 */
export interface ImageCard {
  /** Translation keys. The card "header" also has the style of the header. */
  title: string;
  description: string;
  /** The titles are already translated. */
  imagesDescription: readonly { title: string; type: SiteImage }[];
}

type HeaderStyle = SiteConfiguration['header_background'];

/** A card with several of the site's pictures. */
@Component({
  selector: 'site-background-options',
  imports: [DrawnSelectComponent, FoldingCardComponent, SitePictureComponent, TranslatePipe],
  template: `
    @let home = siteConfiguration();
    @let card = content();
    <folding-card [heading]="card.title" [description]="card.description">
      <site-picture face [address]="home[card.imagesDescription[0]?.type ?? 'logo']" />
      @if (card.title === 'header') {
        <drawn-select
          label="header_style"
          [options]="styles"
          [value]="home.header_background"
          [text]="home.header_background | translate"
          (chosen)="updateSelect($event)"
        />
      }
      <hr />
      @for (image of card.imagesDescription; track image.type) {
        <div class="thing" role="group" [attr.aria-label]="image.title">
          <span>{{ image.title }}</span>
          <site-picture alt="logo" [address]="home[image.type]" />
          <button type="button" class="button" (click)="openMediaModal(image.type)">
            {{ 'change_image' | translate }}
          </button>
        </div>
      }
    </folding-card>
  `,
  styleUrl: './cards.css',
})
export class SiteBackgroundOptionsComponent {
  /**
   * Replaced and never changed in place, because a signal notices only a new object.
   */
  readonly siteConfiguration = model.required<SiteConfiguration>();
  readonly content = input.required<ImageCard>();

  readonly #media = inject(SiteMedia);
  /**
   * Offered only on the card titled 'header', so changing that title also hides this choice.
   */
  protected readonly styles: DrawnOption<HeaderStyle>[] = [
    { value: 'transparent', name: 'without_background' },
    { value: 'white', name: 'white' },
  ];

  protected updateSelect(header_background: HeaderStyle): void {
    this.siteConfiguration.update((home) => ({ ...home, header_background }));
  }

  protected async openMediaModal(field: SiteImage): Promise<void> {
    // Without a chosen file the result is undefined, and the picture stays as it is.
    const file = await this.#media.manage(true);
    // The update starts from the configuration at this moment, not from before the wait, so
    // changes made meanwhile are kept. For the type 'logo', only `logo` gets the new address.
    if (file) this.siteConfiguration.update((home) => ({ ...home, [field]: file.url }));
  }
}
