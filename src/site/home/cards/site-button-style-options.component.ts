/*
 * Edits three parts of the configuration on one card: the featured picture, the search style and
 * the agency's own button. The first two are changed here, by putting a new configuration into the
 * model. The button is only described, and the parent is asked to open its editor. The three
 * banner sections and the link to their properties appear only while the search style is 'banner'.
 */
import { Component, inject, model, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { SiteConfiguration } from '../site-configuration';
import { type DrawnOption, DrawnSelectComponent } from '../drawings/drawn-select.component';
import { SitePictureComponent } from '../drawings/site-picture.component';
import { withSearchType } from '../home-rules';
import { FoldingCardComponent } from './folding-card.component';
import { HighlightsLinkComponent } from './highlights-link.component';
import { SiteMedia } from './site-media.service';

type SearchType = SiteConfiguration['search_type'];

/** The first thing that visitors see: the featured picture or video, and the buttons on it. */
@Component({
  selector: 'site-button-style-options',
  imports: [DrawnSelectComponent, FoldingCardComponent, HighlightsLinkComponent, SitePictureComponent, TranslatePipe],
  template: `
    @let home = siteConfiguration();
    <folding-card heading="featured_image" description="background_image">
      <site-picture face featured [address]="home.land" />
      <div class="thing" role="group" [attr.aria-label]="'featured_image' | translate">
        <span>{{ 'site_featured_hint' | translate }}</span>
        <site-picture featured [address]="home.land" />
        <button type="button" class="button" (click)="openMediaModal()">{{ 'change_image' | translate }}</button>
      </div>
      <drawn-select
        label="site_search_style"
        [options]="styles"
        [value]="home.search_type"
        [text]="home.search_type | translate"
        (chosen)="updateSelect($event)"
      />
      @if (home.search_type === 'banner') {
        <ol>
          @for (part of bannerSections; track part) {
            <li>
              {{ part | translate }}
              <small>{{ 'site_banner_' + part | translate: home.banner }}</small>
            </li>
          }
        </ol>
        <highlights-link />
      }
      <hr />
      <div class="thing">
        <span>
          {{ 'site_home_button' | translate }}
          <small>{{ home.home_button?.label ?? ('site_home_button_hint' | translate) }}</small>
        </span>
        <button type="button" class="button" (click)="openSiteHomeButtonModal.emit()">
          {{ (home.home_button ? 'site_home_button_edit' : 'site_home_button_add') | translate }}
        </button>
      </div>
    </folding-card>
  `,
  styleUrl: './cards.css',
})
export class SiteButtonStyleOptionsComponent {
  /**
   * Two-way: the parent gets each new configuration, and the template redraws from the same value.
   */
  readonly siteConfiguration = model.required<SiteConfiguration>();
  /**
   * Carries no data, since the parent already has the configuration with the button. The same
   * event serves adding and editing.
   */
  readonly openSiteHomeButtonModal = output<void>();

  readonly #media = inject(SiteMedia);
  /**
   * The values are those stored in `search_type`. The template compares with 'banner' to show the
   * sections, so that value must match there.
   */
  protected readonly styles: DrawnOption<SearchType>[] = [
    { value: 'ungrouped_buttons', name: 'ungrouped_buttons' },
    { value: 'grouped_buttons', name: 'grouped_buttons' },
    { value: 'banner', name: 'Banner' },
  ];
  /**
   * Each entry is a translation key and also the end of another: 'first_section' leads to
   * 'site_banner_first_section'. That second text gets `home.banner` for its placeholders.
   */
  protected readonly bannerSections = ['first_section', 'second_section', 'third_section'] as const;

  protected updateSelect(value: SearchType): void {
    // The whole configuration goes through withSearchType instead of setting the field here, so
    // what belongs to a change of style stays in the home rules.
    this.siteConfiguration.update((home) => withSearchType(home, value));
  }

  protected async openMediaModal(): Promise<void> {
    // Asks for a single file, and waits until the file manager is closed.
    const file = await this.#media.manage(true);
    // Only `land` is replaced. Both the collapsed card and the row in the body show it, so they
    // change together.
    if (file) this.siteConfiguration.update((home) => ({ ...home, land: file.url }));
  }
}
