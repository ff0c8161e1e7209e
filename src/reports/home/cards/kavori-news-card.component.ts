/*
 * Draws one piece of news as a single large button. With a banner image the picture fills the
 * card; without one, an icon, the title and the description take its place. The banner colour is
 * bound in both cases. A click passes the same news object on to a details dialog, so nothing is
 * loaded here.
 */
import { Component, inject, input } from '@angular/core';
import { MEDIUM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { SafeHtmlPipe } from '#core/pipes/safe-html.pipe';
import type { KavoriNews } from '../../dashboard-answers';

/** Shows product news from Kavori. */
@Component({
  selector: 'kavori-news-card',
  imports: [SafeHtmlPipe],
  template: `
    @let news = kavoriNews();
    <button
      type="button"
      class="card"
      [class.picture]="news.banner_image_url"
      [style.background-color]="news.banner_color"
      (click)="openKavoriNews()"
    >
      @if (news.banner_image_url) {
        <img [src]="news.banner_image_url" [title]="news.banner_title || ''" [alt]="news.banner_title || ''" />
      } @else {
        <i class="icon" aria-hidden="true">info</i>
        <b>{{ news.title }}</b>
        <span [innerHTML]="news.description | safeHtml"></span>
      }
    </button>
  `,
  styles: `
    button {
      display: grid;
      align-content: center;
      gap: 6px;
      inline-size: 100%;
      block-size: 100%;
      padding: 16px 24px;
      overflow: hidden;
      border: 0;
      text-align: start;
    }
    .picture {
      display: block;
      padding: 0;
    }
    img {
      inline-size: 100%;
      block-size: 100%;
      object-fit: contain;
    }
    .icon {
      font-size: 28px;
    }
    b {
      font-size: 18px;
      font-weight: 650;
      line-height: 24px;
    }
  `,
})
export class KavoriNewsCardComponent {
  /**
   * Being required, this input has no value until the parent binds it, and reading it earlier
   * throws. Keep reads in the template or in handlers, not in field initialisers.
   */
  readonly kavoriNews = input.required<KavoriNews>();
  readonly #navigation = inject(Navigation);

  protected openKavoriNews(): void {
    void this.#navigation.openModal('KavoriNewsDetailsComponent', { kavoriNews: this.kavoriNews() }, MEDIUM);
  }
}
