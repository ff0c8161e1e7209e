/*
 * Lists the templates as cards and turns the picked one into a new pop-up. A click dates the
 * template and opens the form with a function that stores the result, and this screen then closes
 * with the reply of the service. While there are no rows, the page shows a note that can start the
 * reading again, or a message once the list has ended empty.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable, tap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { SitePopup } from './site-popup';
import { SitePopupService } from './site-popup.service';
import { openPopupForm } from './popup-form';
import { datedTemplate } from './popup-period';
import { PopupPreviewComponent } from './popup-preview.component';

/** The templates for pop-ups. Closes with the new pop-up. */
@Component({
  selector: 'site-popup-templates',
  imports: [ItemEmptyMessageComponent, PageHeaderComponent, PopupPreviewComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    <page-header [title]="'site_popup_templates' | translate" />
    <div class="content">
      @for (template of sitePopupsTemplates.rows(); track template.db_key) {
        <button type="button" class="card" (click)="openSitePopupModal(template)">
          <popup-preview [content]="template.content" />
          <span>{{ template.title }}</span>
        </button>
      } @empty {
        @if (sitePopupsTemplates.ended()) {
          <item-empty-message icon="web_asset" message="not_found" />
        } @else {
          <reading-note
            [failure]="sitePopupsTemplates.failed() ? 'site_popup_templates_error' : ''"
            (again)="sitePopupsTemplates.restart()"
          />
        }
      }
    </div>
  `,
  styleUrl: '../section-page.css',
  styles: `
    .card:hover {
      border-color: var(--brand);
    }
    span {
      display: block;
      padding: 12px 16px;
      font-weight: 550;
      text-align: start;
    }
  `,
})
export class SitePopupTemplatesComponent {
  readonly screen = inject<Screen<SitePopup>>(Screen);

  readonly #service = inject(SitePopupService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dates = inject(Dates);
  /**
   * The templates arrive in one reply, which becomes a single page. The tap adds a notice but lets
   * the error pass on, so the list still sees the failure and the page can offer another try.
   */
  protected readonly sitePopupsTemplates = pagedList<SitePopup>({
    load: () =>
      this.#service.getSitePopupTemplates().pipe(
        tap({ error: () => this.#notices.error('site_popup_templates_error') }),
        map((rows) => ({ rows })),
      ),
    key: ({ db_key }) => db_key,
  });

  protected async openSitePopupModal(template: SitePopup): Promise<void> {
    // Filled by `store` when the service replies. The screen closes with this record rather than
    // with the value the form resolves with.
    let created: SitePopup | undefined;
    const store = (popup: SitePopup): Observable<unknown> =>
      this.#service.createSitePopup(popup).pipe(tap((reply) => (created = reply)));
    // A dated copy, so the template in the list keeps its own dates and can be picked again.
    const sitePopup = datedTemplate(template, new Date(), this.#dates.style().timeZone);
    // Without a result from the form, this screen stays open for another choice.
    if (await openPopupForm(this.#navigation, { sitePopup, isNew: true, store })) this.screen.close(created);
  }
}
