/*
 * Draws a small page from the draft that comes in through its inputs: a top with header and search
 * box, a title and a sketch per active section, and the footer logo. It changes nothing itself;
 * its computed values follow the inputs. The page's button appears in one of two places: a
 * property_filter button sits among the search tabs, any other in the header.
 */
import { Component, computed, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { layoutList, type SiteConfiguration } from '../site-configuration';
import { drawingOf, sectionTitles } from '../sections/section-rules';
import { SitePictureComponent } from './site-picture.component';
import { SiteSketchComponent } from './site-sketch.component';

/**
 * A small outline of the edited home page. It is hidden from screen readers, because the cards have the same content.
 */
@Component({
  selector: 'home-outline',
  imports: [SitePictureComponent, SiteSketchComponent, TranslatePipe],
  template: `
    @let home = siteConfiguration();
    @let button = home.home_button;
    <div class="top" [attr.data-layout]="layoutPlace()">
      <site-picture featured [address]="home.search_type === 'banner' ? '' : home.land" />
      <header [class]="home.header_background">
        <site-picture [address]="home.logo" />
        @if (button && button.button_type !== 'property_filter') {
          <b>{{ button.label }}</b>
        }
        <i class="icon">menu</i>
      </header>
      <div class="search" [class]="home.search_type">
        <div>
          <b>Comprar</b><span>Alugar</span>
          @if (button?.button_type === 'property_filter') {
            <span>{{ button?.label }}</span>
          }
        </div>
        <i class="icon">search</i>
      </div>
    </div>
    @for (section of shown(); track section.db_id) {
      <section [class.tinted]="section.background">
        <p>{{ titleOf(section) }}</p>
        <site-sketch [of]="drawingOf(section)" />
      </section>
    } @empty {
      <p>{{ 'site_no_active_sections' | translate }}</p>
    }
    <footer><site-picture [address]="home.logo_footer" /></footer>
  `,
  styleUrl: './home-outline.component.css',
  host: { class: 'card', 'aria-hidden': 'true' },
})
export class HomeOutlineComponent {
  readonly siteConfiguration = input.required<SiteConfiguration>();
  readonly layout = input.required<string>();

  /**
   * The layout's place in the list, counted from 1, for the data-layout attribute. The fourth name
   * gives 4. An unknown name gives 0, because findIndex returns -1.
   */
  protected readonly layoutPlace = computed(() => layoutList.findIndex(({ name }) => name === this.layout()) + 1);
  /**
   * Follows the order of the array, not the position field. With no active section the template
   * shows a message instead.
   */
  protected readonly shown = computed(() => this.siteConfiguration().sections.filter(({ active }) => active));
  protected readonly titleOf = sectionTitles();
  /**
   * A template can only reach members of its class, so the imported function is held in a field.
   */
  protected readonly drawingOf = drawingOf;
}
