/*
 * Holds the form for one menu entry and saves it. The given entry is split into the typed title,
 * group and flag on one side and the link on the other; both are writable copies that start again
 * when their source changes. Validation, the warning about a missing page and the check for
 * unsaved changes read these copies. Saving builds the final entry from them and the freshly read
 * menus, stores it and closes the screen.
 */
import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { readChoice } from '#core/choices/local-choices';
import { agencyLanguage } from '#core/choices/shared-choices';
import { firstValueFrom } from 'rxjs';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { isSame } from '#core/offline/changed-parts';
import { refusalKeys } from '#core/requests/refusals';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import type { SiteMenuEntry } from './site-menu';
import { SiteMenuService } from './site-menu.service';
import { SiteSettingsService } from '../site-settings.service';
import { linkFault, linkTypeOf, openedLink, orderOptionsOf } from './link/link-rules';
import { SiteCustomLinkEditorComponent } from './link/site-custom-link-editor.component';
import { editedEntry, groupsOf, linkedPage, linkOf, type MenuGroups } from './menu-rules';

/**
 * Edits a group of a menu, or an entry of a group. A new entry already has the name of its group, a new group has none.
 */
@Component({
  selector: 'site-menu-content-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    OptionChipsComponent,
    SiteCustomLinkEditorComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  templateUrl: './site-menu-content-form.component.html',
  styles: `
    #site-menu-form {
      display: grid;
      grid-template-columns: minmax(0, 1fr);
      gap: 12px;
    }
    p {
      margin: 0;
      color: var(--ink-second);
      font-size: 13px;
    }
  `,
})
export class SiteMenuContentFormComponent {
  readonly siteMenu = input.required<SiteMenuEntry>();
  readonly menusGroups = input<MenuGroups>({});
  readonly createSubMenu = input(false);
  readonly parameters = input<Pick<AgencyParameters, 'site_params'>>({});

  readonly #screen = inject(Screen);
  readonly #menus = inject(SiteMenuService);
  readonly #pages = inject(SiteSettingsService);
  readonly #notices = inject(NoticeService);
  readonly #refusal = refusalKeys();
  readonly #groups = computed(() => groupsOf(this.menusGroups()));
  private readonly editor = viewChild(SiteCustomLinkEditorComponent);
  /**
   * Set before closing, because the typed values still differ from the given ones then and would
   * count as unsaved changes.
   */
  #saved = false;

  /**
   * A new entry is a group if it has no group name yet, a stored one if its group_item is empty.
   * With group "About" and an empty group_item, the entry is an item when createSubMenu is true,
   * but a group when it is false.
   */
  protected readonly isGroup = computed(() => !this.siteMenu()[this.createSubMenu() ? 'group' : 'group_item']);
  protected readonly heading = computed(
    () => `site_menu_${this.createSubMenu() ? 'new' : 'edit'}_${this.isGroup() ? 'group' : 'item'}`,
  );
  protected readonly groupNames = computed(() => this.#groups().map(({ name }) => name));
  protected readonly propertyOrder = computed(() => orderOptionsOf(this.parameters(), readChoice(agencyLanguage)));
  protected readonly loadingEditSubMenu = signal(false);

  /**
   * An item always leads somewhere, a group only if it has a menu_type. Without `leads`, the link
   * isn't validated and the draft gets null instead.
   */
  readonly #given = computed(() => {
    const { title, group, menu_type } = this.siteMenu();
    return { title, group, leads: !this.isGroup() || !!menu_type };
  });
  readonly #givenLink = computed(() => openedLink(linkOf(this.siteMenu()), this.propertyOrder()));
  protected readonly typed = linkedSignal(this.#given);
  protected readonly link = linkedSignal(this.#givenLink);
  protected readonly publishes = computed(() => linkTypeOf(this.link()) === 'page');
  readonly #lacksPage = computed(() => this.typed().leads && this.publishes() && !this.link().content_id);
  protected readonly fields = form(this.typed, (path) => {
    required(path.title, { message: 'title_cannot_be_empty' });
    // Trimmed like the title that is saved, so spaces alone count as empty and "About " collides
    // with a group "About".
    validate(path.title, ({ value }) => mistake(this.#titleFault(value().trim())));
    // A missing page skips the link check, so that it stays a warning and doesn't block saving.
    validate(path, ({ value }) => mistake(value().leads && !this.#lacksPage() ? linkFault(this.link()) : ''));
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'site-menu-form');

  constructor() {
    keepTyped({
      isChanged: () => !this.#saved && !(isSame(this.typed(), this.#given()) && isSame(this.link(), this.#givenLink())),
      isSaving: this.loadingEditSubMenu,
    });
  }

  protected async submitMenu(): Promise<void> {
    // A second submit during a running save could store a new entry twice.
    if (this.loadingEditSubMenu()) return;
    // Only a warning: the entry is saved, and the page can be chosen later.
    if (this.#lacksPage()) this.#notices.error('content_cannot_be_empty');
    // The editor is undefined while the template doesn't show it. Only an explicit false stops the
    // save, so a missing editor doesn't.
    if (!this.attempts.check() || this.editor()?.check() === false) return;
    this.loadingEditSubMenu.set(true);
    try {
      const entry = await this.#entry();
      const { db_id } = await firstValueFrom(
        this.#menus[this.createSubMenu() ? 'createSiteMenu' : 'updateSiteMenu'](entry),
      );
      // Not awaited, so the form can close at once. The entry is already stored by then, and a
      // failure with the page shows its own notice instead of refusing the entry.
      if (entry.linked_content) void this.#updateSiteContent(entry, db_id);
    } catch (error) {
      // The finally block still runs and allows another try, but the lines after it don't, so the
      // form stays open with the typed values.
      return this.attempts.refuse(this.#refusal(error, 'site_menu_save_error'));
    } finally {
      this.loadingEditSubMenu.set(false);
    }
    this.#saved = true;
    this.#screen.close();
  }

  /**
   * Reads the menus again just before saving, so that the entry is built with the current state of
   * its menu and not only with the groups given when the form opened. If this read fails, the
   * error is refused like that of a failed save.
   */
  async #entry(): Promise<SiteMenuEntry> {
    const { group, leads, title } = this.typed();
    const draft = { title: title.trim(), group, link: leads ? this.link() : null };
    const menus = await firstValueFrom(this.#menus.getSiteMenu());
    const before = this.siteMenu();
    return editedEntry(draft, before, this.menusGroups(), menus[before.menu], this.propertyOrder());
  }

  /**
   * A group may keep its own name: with groups "About" and "Team", saving "About" unchanged
   * passes, but renaming it to "Team" gives site_menu_group_exists. Items aren't compared with
   * group names.
   */
  #titleFault(title: string): string {
    if (!title) return 'title_cannot_be_empty';
    const taken = this.isGroup() && title !== this.siteMenu().group && this.groupNames().includes(title);
    return taken ? 'site_menu_group_exists' : '';
  }

  /** Continues after the form has closed. */
  async #updateSiteContent(entry: SiteMenuEntry, db_id: number): Promise<void> {
    // Nobody awaits this method, so failed requests are turned into notices here; otherwise they
    // would end as unhandled rejections.
    const page = await firstValueFrom(this.#pages.getContent(entry.content_id!)).catch(() => undefined);
    if (!page) return this.#notices.error('site_contents_get_error');
    await firstValueFrom(this.#pages.updateContent(linkedPage(page, entry, db_id))).catch(() =>
      this.#notices.error('site_content_update_error'),
    );
  }
}

/**
 * An empty message becomes undefined, which the form takes as valid. This lets the rules above
 * work with plain strings.
 */
const mistake = (message: string): { kind: string; message: string } | undefined =>
  message ? { kind: message, message } : undefined;
