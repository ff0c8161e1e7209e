/*
 * Shows two web pages inside the app, the version timeline and the blog, each through a thin
 * component that hands a title and an address to the same frame. The frame adds the language to
 * the address. Its sandbox leaves out the permission for top navigation, so the framed page can't
 * replace the app, while windows that it opens are free of the sandbox.
 */
import { Component, computed, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { TextsService } from '#core/language/texts.service';
import { TrustedResourceUrlPipe } from '#core/pipes/trusted-resource-url.pipe';
import { settings } from '#platform/settings';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { KavoriNews } from '../dashboard-answers';

/** Shows a page of Kavori's own web sites in a frame that can't navigate the app away. */
@Component({
  selector: 'maker-page',
  imports: [PageHeaderComponent, TrustedResourceUrlPipe],
  template: `
    <page-header [title]="heading()" />
    <iframe
      sandbox="allow-scripts allow-same-origin allow-popups allow-popups-to-escape-sandbox"
      [title]="frameTitle()"
      [src]="localized() | trustedResourceUrl"
    ></iframe>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    iframe {
      flex: 1;
      inline-size: 100%;
      border: 0;
    }
  `,
})
class MakerPageComponent {
  readonly heading = input.required<string>();
  readonly frameTitle = input.required<string>();
  readonly address = input.required<string>();

  readonly #language = inject(TextsService).language;
  /** Pages with several languages show the one that the fragment names. */
  protected readonly localized = computed(() => {
    const address = this.address();
    // An address that already has a fragment keeps it. Otherwise the language is added, so with
    // the language 'en' an address ending in `/timeline-dentro-do-app/` gets `#en` at its end, and
    // a change of language gives a new address.
    return address.includes('#') ? address : `${address}#${this.#language()}`;
  });
}

/** What is new in the latest versions. */
@Component({
  selector: 'kavori-updates',
  imports: [MakerPageComponent, TranslatePipe],
  template: `<maker-page frameTitle="Timeline last versions" [heading]="'updates' | translate" [address]="address" />`,
})
export class KavoriUpdatesComponent {
  protected readonly address = `${settings.makerSiteUrl}/timeline-dentro-do-app/`;
}

/** The blog's recent posts. */
@Component({
  selector: 'kavori-news-details',
  imports: [MakerPageComponent],
  template: `<maker-page [frameTitle]="blog.name" [heading]="blog.name" [address]="blog.url" />`,
})
export class KavoriNewsDetailsComponent {
  readonly kavoriNews = input<KavoriNews>();
  /**
   * The name serves as both heading and frame title as it stands, without the translation that
   * 'updates' gets.
   */
  protected readonly blog = settings.newsBlog;
}
