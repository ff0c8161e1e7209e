/*
 * Reads all menus at once and derives the shown groups and heads from the selected one. Adding,
 * editing and reordering open modals whose code is loaded on demand, and the menus are read again
 * when a modal closes, so the page doesn't have to patch its own copy. Deleting runs through the
 * shared options menu, which gets the request and the question to ask.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import { catchError, EMPTY, map, tap } from 'rxjs';
import { ParametersService } from '#core/agency/parameters.service';
import { MEDIUM, SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { NoticeService } from '#core/notices/notice.service';
import { refusalKeys } from '#core/requests/refusals';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { CatalogueActions } from '#widgets/catalogue/catalogue-actions';
import { CatalogueRowComponent } from '#widgets/catalogue/catalogue-row.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { SeparateLineComponent } from '#widgets/display/separate-line.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { pagedList } from '#widgets/lists/paged-list';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { fillSiteMenuEntry, type SiteMenuEntry, type SiteMenuKind, type SiteMenus } from './site-menu';
import { SiteMenuService } from './site-menu.service';
import { groupsOf, headsOf, type MenuGroup, nextPosition } from './menu-rules';
import { SelectSiteMenuComponent } from './select-site-menu.component';

/** Shows the menus of the agency's site, one at a time. */
@Component({
  selector: 'site-menu',
  imports: [
    AddButtonComponent,
    CatalogueRowComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    ReadingNoteComponent,
    SelectSiteMenuComponent,
    SeparateLineComponent,
    SupportHelperComponent,
    TranslatePipe,
  ],
  templateUrl: './site-menu.component.html',
  styleUrls: ['../section-page.css', './site-menu.component.css'],
})
export class SiteMenuComponent {
  readonly #service = inject(SiteMenuService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  /**
   * The arrow function puts off the access to `read`, which is initialised further down. Using
   * `this.read` directly in this initialiser would fail, as it is still undefined here.
   */
  readonly #actions = new CatalogueActions(() => this.read.restart());
  /** Without the parameters, links offer the default orders. */
  readonly #parameters = toSignal(
    inject(ParametersService)
      .getParameters()
      .pipe(catchError(() => EMPTY)),
  );
  protected readonly refusal = refusalKeys();
  /** A list with one row, so that the menus stay visible while they are read again. */
  protected readonly read = pagedList<SiteMenus>({
    load: () => this.#service.getSiteMenu().pipe(map((menus) => ({ rows: [menus] }))),
    // There is just one row, so a constant key identifies it across reads.
    key: () => 'menus',
  });
  protected readonly siteMenu = computed(() => this.read.rows().at(0));

  /**
   * Changing it needs no new request, since the row already holds every menu.
   */
  protected readonly menuSelected = signal<SiteMenuKind>('main-menu');
  /**
   * Falls back to no groups until the first read has delivered, so the lists derived from it
   * needn't handle undefined.
   */
  readonly #menusGroups = computed(() => this.siteMenu()?.[this.menuSelected()] ?? {});
  protected readonly groups = computed(() => groupsOf(this.#menusGroups()));
  protected readonly heads = computed(() => headsOf(this.groups()));

  /** Adds an entry to the group, or a new group if none is given. */
  protected add(group?: MenuGroup): Promise<void> {
    // A new item is placed among the items of its group, a new group among the heads. The empty
    // group name below is what makes the form treat the entry as a new group.
    const position = nextPosition(group?.items ?? this.heads());
    return this.edit(fillSiteMenuEntry({ menu: this.menuSelected(), group: group?.name ?? '', position }));
  }

  /**
   * An entry whose db_id is null isn't stored yet, so the form creates it; one with a db_id is
   * updated.
   */
  protected async edit(siteMenu: SiteMenuEntry): Promise<void> {
    const { SiteMenuContentFormComponent } = await import('./site-menu-content-form.component');
    await this.#navigation.openModal(
      SiteMenuContentFormComponent,
      {
        siteMenu,
        menusGroups: this.#menusGroups(),
        createSubMenu: !siteMenu.db_id,
        parameters: this.#parameters() ?? {},
      },
      MEDIUM,
    );
    // The result of the modal isn't looked at, so the menus are read again even if nothing was
    // saved.
    this.read.restart();
  }

  /**
   * Needs at least one entry, because the first is handed over as siteMenu.
   */
  protected async reorder(subMenus: SiteMenuEntry[], reorderGroupMenu: boolean): Promise<void> {
    const { ReorderSiteMenuModalComponent } = await import('./reorder-site-menu-modal.component');
    const params = { siteMenu: subMenus[0]!, subMenus, reorderGroupMenu };
    await this.#navigation.openModal(ReorderSiteMenuModalComponent, params, SMALL);
    this.read.restart();
  }

  /**
   * The entry of a whole group has an empty group_item, so the name falls back to the group and
   * the question asks about deleting the group.
   */
  protected showSubMenuOptions(event: Event, entry: SiteMenuEntry): Promise<void> {
    return this.#actions.showOptions(event, {
      name: entry.group_item || entry.group,
      edit: () => this.edit(entry),
      // The service emits the key of its message after the deletion, and tap shows it. An error
      // skips the notice and passes on to whoever subscribes.
      remove: () => this.#service.deleteSiteMenu(entry).pipe(tap((key) => this.#notices.show(key))),
      question: entry.group_item ? 'site_menu_delete_item' : 'site_menu_delete_group',
    });
  }
}
