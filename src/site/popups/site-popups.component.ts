/*
 * Shows the pop-ups as cards and handles what the user does with them. The paged list loads rows
 * from the service, and each becomes a card with a note on how it stands to its period. Creating,
 * editing, switching and deleting all go through one CatalogueActions object, which holds a
 * callback that restarts the list. Edits and deactivations share a path that reads the stored
 * pop-ups again and merges before writing, while activation is a request of its own by key.
 */
import { Component, computed, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map, type Observable, switchMap, tap } from 'rxjs';
import { Dates } from '#core/dates/dates.service';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { Merging } from '#core/notices/merging.service';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { MarkComponent } from '#widgets/display/mark.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import type { SitePopup } from './site-popup';
import { SitePopupService } from './site-popup.service';
import { mayBuild } from '../site-rights';
import { openPopupForm } from './popup-form';
import { outsidePeriod } from './popup-period';
import { PopupPreviewComponent } from './popup-preview.component';

/**
 * Keeps the note beside its pop-up, so that #mayReplace judges both pop-ups by the notes computed
 * for the list.
 */
interface Card {
  popup: SitePopup;
  /** See `outsidePeriod`. */
  outside: string;
}

/** The pop-ups of the agency's site. Within its period, the site shows the active one. */
@Component({
  selector: 'site-popups',
  imports: [
    AddButtonComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    MarkComponent,
    PageHeaderComponent,
    PopupPreviewComponent,
    ReadingNoteComponent,
    SupportHelperComponent,
    TranslatePipe,
  ],
  templateUrl: './site-popups.component.html',
  styleUrls: ['../section-page.css', './site-popups.component.css'],
})
export class SitePopupsComponent {
  readonly #service = inject(SitePopupService);
  readonly #merging = inject(Merging);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #dates = inject(Dates);
  readonly #dialogs = inject(Dialogs);
  /**
   * The callback reads sitePopups when it is called, not here, so it may name a field that is
   * initialised further down.
   */
  readonly #actions = new CatalogueActions(() => this.sitePopups.restart());

  protected readonly refusal = refusalKeys();
  protected readonly mayWrite = mayBuild('popups');
  protected readonly sitePopups = pagedList<SitePopup>({
    load: () => this.#service.getAllSitePopups().pipe(map((rows) => ({ rows }))),
    key: ({ db_key }) => db_key,
  });
  /**
   * The clock is no signal: the notes are computed again when the rows change, not as time passes.
   */
  protected readonly cards = computed<Card[]>(() =>
    this.sitePopups.rows().map((popup) => ({ popup, outside: outsidePeriod(popup, new Date()) })),
  );

  protected async create(): Promise<void> {
    const { SitePopupTemplatesComponent } = await import('./site-popup-templates.component');
    await this.#actions.after(this.#navigation.openModal(SitePopupTemplatesComponent, {}, LARGE));
  }

  protected edit(sitePopup: SitePopup): Promise<void> {
    // The form supplies the edited copy. The closure adds the row as it was when the form opened,
    // which #store needs to tell edits from old values.
    const store = (popup: SitePopup): Observable<unknown> => this.#store(sitePopup, popup);
    return this.#actions.after(openPopupForm(this.#navigation, { sitePopup, isNew: false, store }));
  }

  protected period({ start_date, end_date }: SitePopup): string {
    return `${this.#dates.format(start_date, 'shortDate')} – ${this.#dates.format(end_date, 'shortDate')}`;
  }

  protected async toggle(card: Card): Promise<void> {
    const { popup } = card;
    // Only activation can take another pop-up off the site, so deactivating never asks.
    if (!popup.active && !(await this.#mayReplace(card))) return;
    // For a deactivation the copy differs from the row in `active` alone, so that is the only edit
    // to merge.
    const write = popup.active
      ? this.#store(popup, { ...popup, active: false })
      : this.#service.activeSitePopup(popup.db_key);
    await this.#actions.send(write, 'site_popup_save_error');
  }

  protected showOptions(event: Event, popup: SitePopup): Promise<void> {
    return this.#actions.showOptions(event, {
      name: popup.title,
      edit: () => this.edit(popup),
      remove: () => this.#service.deleteSitePopup(popup.db_key).pipe(tap((key) => this.#notices.show(key))),
      question: 'site_popup_delete',
    });
  }

  /**
   * Activating a pop-up inactivates the one before. Unless visitors see the new one at once instead of it, the user has
   * to agree: the site might show none for days.
   */
  async #mayReplace({ popup, outside }: Card): Promise<boolean> {
    // An active pop-up that has ended is left out, because visitors lose nothing when it is
    // replaced. The new one is still inactive when toggle calls this, so the match is another
    // pop-up.
    const before = this.cards().find((card) => card.popup.active && card.outside !== 'site_popup_ended');
    // Asks as soon as one of the two has a note. If the old one is running and the new one starts
    // next week, `outside` is set and the user must agree. If both are within their periods, the
    // swap goes ahead unasked.
    if (!before || !(outside || before.outside)) return true;
    const params = {
      name: popup.title,
      period: this.period(popup),
      before: before.popup.title,
      periodBefore: this.period(before.popup),
    };
    return this.#dialogs.confirm({
      title: 'activate',
      message: 'site_popup_replace',
      params,
      yes: 'activate',
      no: 'cancel',
    });
  }

  /**
   * The list may be old, so merge the edits into the latest state: a colleague may have edited or activated the pop-up.
   */
  #store(before: SitePopup, edited: SitePopup): Observable<unknown> {
    const { db_key } = before;
    // If the key is no longer among the stored pop-ups, the old row stands in for the latest
    // state, and the edit is still sent. The write waits for this read. When the user changes the
    // title while a colleague activates the pop-up, the merge keeps both.
    return this.#service.getAllSitePopups().pipe(
      map((popups) => popups.find((popup) => popup.db_key === db_key) ?? before),
      switchMap((now) => this.#service.editSitePopup(db_key, this.#merging.over(edited, before, now))),
    );
  }
}
