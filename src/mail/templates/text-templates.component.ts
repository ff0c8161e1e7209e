import { Component, computed, inject, input, linkedSignal, type OnInit, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import {
  catchError,
  defer,
  EMPTY,
  finalize,
  firstValueFrom,
  type Observable,
  Subject,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs, type DialogText } from '#core/dialogs/dialogs.service';
import { TranslateUtils } from '#core/language/translate-utils';
import { LARGE } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { PermissionStoreService } from '#core/permissions/permission-store.service';
import { SupportHelperComponent } from '#core/support/support-helper.component';
import { getAccountType } from '#core/user/current-agency';
import { CurrentUserService } from '#core/user/current-user.service';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { AddButtonComponent } from '#widgets/list-pane/add-button.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { PopoverMenuComponent } from '#widgets/popovers/popover-menu.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import {
  NOT_FOR_SAAS,
  type TextTemplate,
  type TextTemplateGroup,
  textTemplateGroups,
  type TextTemplateListReply,
  TextTemplatePageStateEnum,
  type TextTemplatesParams,
  type TextTemplateTransformLink,
  TextTemplateViewTypeEnum,
} from '../text-template';
import { TextTemplateService } from '../text-template.service';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { menuOf } from './template-rules';
import { TemplateSummaryComponent } from './template-summary.component';

const PAUSE = 300;
const FORM = { style: `${LARGE.style} modal-text-template-form`, closeOnOutside: false };
const DELETE = { title: 'delete_text_template', message: 'delete_text_template_confirm_message', yes: 'delete' };
const RESTORE = { title: 'restore_text_template', message: 'restore_text_template_confirm_message', yes: 'restore' };

/** The agency's text templates, by group: to look after them, or to pick one. */
@Component({
  selector: 'text-templates',
  imports: [
    AddButtonComponent,
    ItemEmptyMessageComponent,
    PageHeaderComponent,
    ReadingNoteComponent,
    SearchBoxComponent,
    SupportHelperComponent,
    TabBarComponent,
    TemplateSummaryComponent,
    TranslatePipe,
  ],
  templateUrl: './text-templates.component.html',
  styleUrl: './text-templates.component.css',
})
export class TextTemplatesComponent implements OnInit {
  readonly pageOrigin = input<TextTemplatesParams['pageOrigin']>();
  readonly transform = input<boolean>();
  readonly transformLink = input<TextTemplateTransformLink>();
  readonly excludeTabs = input<readonly string[]>();
  readonly viewType = input<TextTemplateViewTypeEnum>();
  readonly accountType = input<string>();
  readonly screen = inject<Screen<TextTemplate>>(Screen);

  readonly #service = inject(TextTemplateService);
  readonly #navigation = inject(Navigation);
  readonly #dialogs = inject(Dialogs);
  readonly #notices = inject(NoticeService);
  readonly #texts = inject(TranslateUtils);
  readonly #profile = inject(CurrentUserService).user()?.profile;
  readonly #isAdmin = inject(PermissionStoreService).isAdmin;
  readonly #reads = new Subject<Observable<unknown>>();
  readonly #groups = signal<TextTemplateListReply['text_templates'] | undefined>(undefined);
  /** Where the next page of the groups begins, and its number. */
  #next: { cursor: string; page?: number } = { cursor: '' };
  readonly #found = signal<{ text: string; templates: readonly TextTemplate[] } | undefined>(undefined);
  readonly #accountType = computed(() => this.accountType() || getAccountType(this.#profile));
  #picking = false;

  protected readonly isPicker = computed(() => this.viewType() === TextTemplateViewTypeEnum.list);
  protected readonly showSearchBar = signal(false);
  protected readonly searchTerm = signal('');
  protected readonly isSearching = computed(() => !!this.searchTerm().trim());
  protected readonly showLoading = signal(false);
  protected readonly failure = signal('');

  readonly #excluded = computed((): readonly string[] => [
    ...(this.excludeTabs() ?? []),
    ...(!hasProperties(this.#accountType()) ? NOT_FOR_SAAS : []),
    // These go out in the agency's name.
    ...(this.#isAdmin() ? [] : ['system']),
  ]);
  /** The services may name groups that this client doesn't know. */
  protected readonly tabs = computed(() =>
    (Object.keys(this.#groups() ?? {}) as TextTemplateGroup[]).filter((group) => !this.#excluded().includes(group)),
  );
  protected readonly tabEntries = computed(() =>
    this.tabs().map((value) => {
      const name = `text_template_group_${value}` as const;
      return { value, name: this.#texts.translateKnown(name) === name ? value : name };
    }),
  );
  protected readonly groupSelected = linkedSignal((): TextTemplateGroup => {
    const asked = this.pageOrigin() === 'contacts' ? 'contact' : (this.pageOrigin() as TextTemplateGroup | undefined);
    if (asked && !this.#excluded().includes(asked)) return asked;
    return textTemplateGroups.find((group) => !this.#excluded().includes(group)) ?? 'emails';
  });
  protected readonly lists = computed(() => {
    if (!this.isSearching()) return this.#groups()?.[this.groupSelected()];
    const templates = this.#found()?.templates.filter(({ group_name }) => this.tabs().includes(group_name));
    return templates && { templates, shared_templates: [] };
  });

  constructor() {
    const failed = (key: string): Observable<never> => {
      this.failure.set(key);
      this.#notices.error(key);
      if (this.isSearching()) this.#closeSearch();
      return EMPTY;
    };
    this.#reads
      .pipe(
        switchMap((read) => {
          this.showLoading.set(true);
          return read.pipe(
            catchError(failed),
            finalize(() => this.showLoading.set(false)),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    this.getTextTemplates();
  }

  /** Reads what is asked for now: the search while there is one, else the group. */
  protected getTextTemplates(pause = 0): void {
    this.failure.set('');
    // Only the groups tell which of the found templates belong here.
    const first: Observable<unknown> = this.isSearching() && this.#groups() ? timer(pause) : this.#readGroup();
    this.#reads.next(this.isSearching() ? first.pipe(switchMap(() => this.#readSearch())) : first);
  }

  protected changeTab(group: string): void {
    this.groupSelected.set(group as TextTemplateGroup);
    if (this.screen.kind === 'page') this.screen.setParams({ pageOrigin: group });
    this.#closeSearch();
  }

  protected search(text: string): void {
    this.searchTerm.set(text);
    if (!this.isSearching()) this.#found.set(undefined);
    // The same text again, within the pause.
    if (this.#found()?.text === text) this.#reads.next(EMPTY);
    else this.getTextTemplates(PAUSE);
  }

  protected toggleSearch(): void {
    if (this.showSearchBar()) this.#closeSearch();
    else this.showSearchBar.set(true);
  }

  protected async callTextTemplate({ db_id }: TextTemplate): Promise<void> {
    if (this.#picking) return;
    this.#picking = true;
    const link = this.transformLink();
    const read = link
      ? this.#service.getTextTemplateTransformed(db_id, link, this.groupSelected())
      : this.#service.getTextTemplate(db_id);
    try {
      this.screen.close(await firstValueFrom(read));
    } catch (key) {
      this.#notices.error(key as string);
      this.#picking = false;
    }
  }

  protected createTextTemplate(): Promise<void> {
    return this.#openForm({ page_state: TextTemplatePageStateEnum.Create });
  }

  protected editTextTemplate({ db_id }: TextTemplate): Promise<void> {
    return this.#openForm({ page_state: TextTemplatePageStateEnum.Edit, text_template_id: db_id });
  }

  protected async showMenuOptions(event: Event, template: TextTemplate): Promise<void> {
    const chosen = await this.#navigation.openPopover(
      PopoverMenuComponent,
      { items: menuOf(template) },
      { event, style: 'popover-default' },
    );
    if (chosen?.name === 'edit') await this.editTextTemplate(template);
    if (chosen?.name === 'delete') await this.#change(DELETE, this.#service.deleteTextTemplate(template.db_id));
    if (chosen?.name === 'restore') await this.#change(RESTORE, this.#service.restoreDefaultTextTemplate(template));
  }

  async #openForm(params: { page_state: TextTemplatePageStateEnum; text_template_id?: string }): Promise<void> {
    const all = { ...params, group_name: this.groupSelected(), accountType: this.#accountType() };
    const form = this.#navigation.openModal('TextTemplateFormComponent', all, FORM);
    if (this.showSearchBar()) this.#closeSearch();
    if (await form) this.#readAgain();
  }

  async #change(question: DialogText, change: Observable<unknown>): Promise<void> {
    if (!(await this.#dialogs.confirm({ ...question, no: 'cancel', danger: true }))) return;
    try {
      await this.#dialogs.during(firstValueFrom(change));
      this.#readAgain();
    } catch (key) {
      this.#notices.error(key as string);
    }
  }

  /** After a change: from the first page. */
  #readAgain(): void {
    this.#next = { cursor: '' };
    this.getTextTemplates();
  }

  #readGroup(): Observable<unknown> {
    const group = this.groupSelected();
    const { cursor: from, page } = this.#next;
    return this.#service.getTextTemplates(from, page, group).pipe(
      tap(({ cursor, text_templates }) => {
        this.#next = { cursor, page: (page ?? 0) + 1 };
        this.#groups.update((groups) => (groups ? { ...groups, [group]: text_templates[group] } : text_templates));
      }),
    );
  }

  #readSearch(): Observable<unknown> {
    const text = this.searchTerm();
    return defer(() => {
      this.#found.set(undefined);
      return this.#service.getTextTemplatesFromSearch(text, '');
    }).pipe(tap(({ text_templates: templates }) => this.#found.set({ text, templates })));
  }

  #closeSearch(): void {
    this.showSearchBar.set(false);
    this.search('');
  }
}
