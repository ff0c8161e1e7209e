/*
 * Loads the agency's pages bit by bit and opens the editor or a menu of actions for one of them.
 * After the editor has stored a page, the list starts again from the top, since the change can
 * move the page to another place. After a deletion, only the row is taken out, as the others keep
 * their order. A page that a menu links to can't be deleted from here, and the user is told so
 * instead of being asked to confirm.
 */
import { Component, inject } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, map } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { LARGE_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { MarkComponent } from '#widgets/display/mark.component';
import { refusalKeys } from '#core/requests/refusals';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { ListTextComponent } from '#widgets/lists/list-text.component';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import type { SiteContent } from './site-content';
import { mayBuild } from '../site-rights';
import { SiteSettingsService } from '../site-settings.service';

/**
 * `showOptions` compares the names and takes whatever isn't 'edit' as a deletion, so a further
 * action needs a branch of its own there.
 */
const ACTIONS = [
  { name: 'edit', icon: 'edit', enabled: true },
  { name: 'delete', icon: 'delete', enabled: true },
];

/** The agency's own pages on its site, the latest changed first. */
@Component({
  selector: 'site-contents',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    ListTextComponent,
    LocalizedDatePipe,
    LongListComponent,
    MarkComponent,
    PageHeaderComponent,
    SupportHelperComponent,
    TranslatePipe,
  ],
  templateUrl: './site-contents.component.html',
  styles: `
    :host {
      position: relative;
      display: flex;
      flex-direction: column;
      block-size: 100%;
    }
    .icon.page,
    .fact {
      color: var(--ink-second);
    }
    .fact {
      flex: 0 0 190px;
      font-size: 13px;
    }
    .state {
      display: flex;
      justify-content: end;
      min-inline-size: 84px;
    }
    /* Keeps the last row above the floating button. */
    @media (max-width: 1023px) {
      [listEnd] {
        block-size: 88px;
      }
    }
  `,
})
export class SiteContentsComponent {
  readonly #service = inject(SiteSettingsService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #refusal = refusalKeys();

  protected readonly mayWrite = mayBuild('contents');
  /**
   * Each answer is passed on with its cursor, from which the next part is loaded, and with its
   * pages repeated as `rows` for the list.
   */
  protected readonly contents = pagedList({
    load: (cursor) => this.#service.getContents(cursor).pipe(map((page) => ({ ...page, rows: page.contents }))),
  });

  /** Creates a page if none is given. */
  protected async edit(content?: SiteContent): Promise<void> {
    if (!this.mayWrite()) return;
    // Without a `contentId` the editor starts with an empty page, so a missing or null id leads to
    // a new one.
    const params = content?.db_id ? { contentId: content.db_id } : {};
    // The editor closes with true only after storing. If it is left in another way, the list stays
    // as it is and nothing is loaded again.
    if (await this.#navigation.openModal('SiteContentEditorComponent', params, LARGE_FORM)) this.contents.restart();
  }

  protected async showOptions(event: Event, content: SiteContent): Promise<void> {
    const item = await this.#navigation.openPopover(PopoverMenuComponent, { items: ACTIONS }, { event });
    // Closing the menu without a choice gives no item, and then neither branch runs.
    if (item?.name === 'edit') await this.edit(content);
    else if (item) await this.#delete(content);
  }

  async #delete(content: SiteContent): Promise<void> {
    // Comes before the question, so that the user isn't asked to confirm what is then refused. The
    // flag is the one that was loaded with the row.
    if (content.linked_menu) return this.#dialogs.alert('site_content_delete', 'site_content_linked');
    // The page itself serves as the parameters, so the text of the question can use its fields,
    // such as the title.
    const question = { title: 'site_content_delete', message: 'site_content_delete_text', params: content };
    if (!(await this.#dialogs.confirmDeletion(question))) return;
    try {
      // `firstValueFrom` subscribes and thereby sends the request. If it fails, the await throws,
      // and the lines that remove the row and report success are skipped.
      await this.#dialogs.during(firstValueFrom(this.#service.deleteContent(content)));
      // A listed page has been stored, so its id isn't null here.
      this.contents.remove(content.db_id!);
      this.#notices.show('site_content_deleted');
    } catch (error) {
      this.#notices.error(this.#refusal(error, 'site_content_delete_error'));
    }
  }
}
