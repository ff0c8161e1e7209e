/*
 * Shows the site's pages in a long list that loads them in parts, and closes its screen with the
 * page that the user opens. The caller receives the whole page, not just its id, so it can show
 * the title without another request. Unpublished pages are listed too, marked as drafts.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { Screen } from '#core/navigation/screen';
import { MarkComponent } from '#widgets/display/mark.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { SiteContent } from '../../contents/site-content';
import { SiteSettingsService } from '../../site-settings.service';

/** Closes with the chosen page of the site. */
@Component({
  selector: 'site-page-picker',
  imports: [
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LongListComponent,
    MarkComponent,
    PageHeaderComponent,
    TranslatePipe,
  ],
  template: `
    <page-header [title]="'site_link_choose_page' | translate" />
    <long-list
      failedText="site_contents_get_error"
      [label]="'site_link_choose_page' | translate"
      [rows]="pages"
      (opened)="screen.close($event)"
    >
      <ng-container *listRow="let page of pages">
        <list-text [main]="page.title" [more]="'/' + page.url" />
        @if (!page.publish) {
          <entry-mark>{{ 'draft' | translate }}</entry-mark>
        }
      </ng-container>
      <item-empty-message whenEmpty icon="article" message="site_link_no_pages" />
    </long-list>
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      block-size: 520px;
    }
  `,
})
export class SitePagePickerComponent {
  /**
   * The type parameter ties the result of `close` to a page, which is what the link editor awaits
   * from `openModal`.
   */
  readonly screen = inject<Screen<SiteContent>>(Screen);

  readonly #service = inject(SiteSettingsService);
  protected readonly pages = pagedList<SiteContent>({
    // Each part is requested from the position given in `from`. The answer is reshaped into rows,
    // and its cursor is passed along, since it tells where the next part starts.
    load: (from) => this.#service.getContents(from).pipe(map(({ contents, cursor }) => ({ rows: contents, cursor }))),
  });
}
