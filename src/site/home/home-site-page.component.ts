/*
 * Shows the cards for the layout, the pictures and the sections, and passes each edit on through
 * two models, so the host always holds the current draft. Changes to sections run through arrange,
 * which numbers them anew. Adding and deleting are only requested by outputs, and the host carries
 * them out.
 */
import { Component, computed, inject, input, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TranslateUtils } from '#core/language/translate-utils';
import { SortableItemComponent } from '#widgets/ordering/sortable-item.component';
import { SortableListComponent } from '#widgets/ordering/sortable-list.component';
import type { HomeSection, SiteConfiguration, SiteImage } from './site-configuration';
import { FoldingCardComponent } from './cards/folding-card.component';
import { LayoutSelectComponent } from './cards/layout-select.component';
import { type ImageCard, SiteBackgroundOptionsComponent } from './cards/site-background-options.component';
import { SiteButtonStyleOptionsComponent } from './cards/site-button-style-options.component';
import { SiteSketchComponent } from './drawings/site-sketch.component';
import { withSections } from './home-rules';
import { CardSectionComponent } from './sections/card-section.component';
import { sectionTitles } from './sections/section-rules';

/** Edits the look and the sections of the home page. The host saves. */
@Component({
  selector: 'home-site-page',
  imports: [
    CardSectionComponent,
    FoldingCardComponent,
    LayoutSelectComponent,
    SiteBackgroundOptionsComponent,
    SiteButtonStyleOptionsComponent,
    SiteSketchComponent,
    SortableItemComponent,
    SortableListComponent,
    TranslatePipe,
  ],
  templateUrl: './home-site-page.component.html',
  styleUrl: './home-site-page.component.css',
})
export class HomeSitePageComponent {
  readonly siteConfiguration = model.required<SiteConfiguration>();
  readonly layout = model.required<string>();
  /** The number of saves that were stopped by a mistake. */
  readonly attempts = input(0);
  readonly openSiteHomeButtonModal = output<void>();
  readonly addSection = output<void>();
  /** Emits the section's index. */
  readonly deleteSection = output<number>();

  readonly #texts = inject(TranslateUtils);
  protected readonly titleOf = sectionTitles();
  /**
   * The picture named land is not among the types these cards accept.
   */
  protected readonly header = this.#imageCard('header', 'site_header_hint', ['logo', 'logo_inner']);
  protected readonly footer = this.#imageCard('site_footer', 'site_footer_hint', ['logo_footer', 'favicon', 'pin']);

  /**
   * Takes the complete list in its new order. A section left out of it is removed from the page,
   * and the positions are set from 1 again.
   */
  protected arrange(sections: readonly HomeSection[]): void {
    this.siteConfiguration.update((home) => withSections(home, sections));
  }

  protected replace(index: number, section: HomeSection): void {
    // Copies the array with one section exchanged, so the stored array is never changed in place.
    // An index past the end throws a RangeError.
    this.arrange(this.siteConfiguration().sections.with(index, section));
  }

  /**
   * The titles are looked up when a card is first read, not while the fields are set up, and the
   * result is then reused until a signal it read changes. For logo the key is site_image_logo.
   */
  #imageCard(title: string, description: string, images: Exclude<SiteImage, 'land'>[]): () => ImageCard {
    return computed(() => ({
      title,
      description,
      imagesDescription: images.map((type) => ({ type, title: this.#texts.getTranslation(`site_image_${type}`) })),
    }));
  }
}
