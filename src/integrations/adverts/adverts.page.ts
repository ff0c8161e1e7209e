/*
 * Switches between two tabs, the agency's own site and its portals. The selected tab and the
 * portal to open both derive from `open`, which a parent may set and which otherwise starts with
 * what the browser history holds for it. The portals tab sits in a deferred block, so its code is
 * loaded when first needed, with a note until then and a message if loading fails.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { BrowserHistory } from '#core/navigation/browser-history';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { type Tab, TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { HighlightsSiteComponent } from './highlights/highlights-site.component';
import { PortalsNetworkComponent } from './portals/portals-network.component';

/**
 * Each value serves both as the tab's identity and as its name in the tab bar, so changing one
 * changes both.
 */
const AdvertsSegment = { HighlightSite: 'advert_site_highlights', PortalsNetwork: 'advert_portals_and_networks' };

/** Shows where the agency's properties are published: on its own site, on portals and in partner networks. */
@Component({
  selector: 'adverts-page',
  imports: [
    HighlightsSiteComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    PortalsNetworkComponent,
    ReadingNoteComponent,
    SupportHelperComponent,
    TabBarComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'adverts' | translate"><support-helper pageType="adverts" /></page-header>
    <tab-bar [tabs]="tabs" [(selected)]="segmentState" />
    <div id="site-content" class="content" role="tabpanel">
      @if (segmentState() === segments.HighlightSite) {
        <highlights-site />
      } @else {
        @defer (on immediate) {
          <portals-network [(mediaSourceName)]="toOpen" />
        } @placeholder {
          <reading-note />
        } @error {
          <item-empty-message icon="cloud_off" message="page_load_error" />
        }
      }
    </div>
  `,
  styleUrl: '../tabbed-page.css',
  styles: `
    .content:has(.cdk-drop-list-dragging) {
      overflow: hidden;
    }
  `,
})
export class AdvertsPage {
  /** The name of a portal, whose advert opens once. */
  readonly open = input(inject(BrowserHistory).takeFromSearch('open'));

  protected readonly segments = AdvertsSegment;
  protected readonly tabs = Object.values(AdvertsSegment).map((name): Tab => ({ value: name, name }));
  /**
   * A writable copy of `open`: the portals component can write to it through its two-way binding
   * without touching the input. A new value of `open` overwrites it.
   */
  protected readonly toOpen = linkedSignal(this.open);
  /**
   * The user's choice of tab holds until `open` changes, which computes the tab anew.
   */
  protected readonly segmentState = linkedSignal(() =>
    this.open() ? AdvertsSegment.PortalsNetwork : AdvertsSegment.HighlightSite,
  );
}
