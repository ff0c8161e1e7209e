/*
 * Shows the site's files in lines of as many columns as the screen allows, beside a tab of free
 * media, and starts the changes to them. The list comes from `SiteFiles`, passes through the
 * search and is cut into lines, so another search, screen type or list updates the view through
 * signals alone. Uploading and deleting go through `SiteFiles`, while renaming and replacing open
 * a modal that gets its request as a function. The list is read again after such a modal has
 * returned a result.
 */
import { Component, computed, inject, input, signal, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { screenType, ScreenType } from '#core/environment/screen-type';
import { SMALL } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { copyToClipboard } from '#core/utils/app-utils';
import { chooseFiles } from '#platform/device/choose-files';
import { Device } from '#platform/device/device';
import { TabBarComponent } from '#widgets/details/tab-bar.component';
import { ItemEmptyMessageComponent } from '#widgets/display/item-empty-message.component';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { UploadStripComponent } from '#widgets/display/upload-strip.component';
import { ListRowDirective } from '#widgets/lists/list-templates';
import { LongListComponent } from '#widgets/lists/long-list.component';
import { PageHeaderComponent } from '#widgets/page-header/page-header.component';
import { SearchBoxComponent } from '#widgets/search/search-box.component';
import { PictureViewerComponent } from '#widgets/viewer/picture-viewer.component';
import { FileManagerService } from './file-manager.service';
import type { SiteFile } from './site-file';
import { FileDesktopComponent } from './file-desktop.component';
import { FileMobileComponent } from './file-mobile.component';
import { type FileLine, inLines, kindOf, searchFiles, splitName } from './file-rules';
import { FreeMediaComponent } from './free-media.component';
import type { FileNaming } from './site-file-rename-modal.component';
import type { FileReplacement } from './site-file-replace-modal.component';
import { SiteFiles } from './site-files.service';

const COLUMNS = { [ScreenType.phone]: 1, [ScreenType.tablet]: 4, [ScreenType.desktop]: 5 };

/** The files of the agency's web site. As a picker it closes with the chosen file. */
@Component({
  selector: 'file-manager',
  imports: [
    FileDesktopComponent,
    FileMobileComponent,
    FreeMediaComponent,
    ItemEmptyMessageComponent,
    ListRowDirective,
    LongListComponent,
    PageHeaderComponent,
    PictureViewerComponent,
    ReadingNoteComponent,
    SearchBoxComponent,
    TabBarComponent,
    TranslatePipe,
    UploadStripComponent,
  ],
  providers: [SiteFiles],
  templateUrl: './file-manager.component.html',
  styleUrl: './file-manager.component.css',
  host: { '[style.--columns]': 'columns()' },
})
export class FileManagerComponent {
  readonly singleFile = input(false);
  readonly screen = inject<Screen<SiteFile>>(Screen);

  readonly #service = inject(FileManagerService);
  readonly #navigation = inject(Navigation);
  readonly #notices = inject(NoticeService);
  readonly #device = inject(Device);
  /**
   * Provided by this component, so each file manager has its own list and its own checked files.
   */
  protected readonly site = inject(SiteFiles);
  protected readonly list = viewChild(LongListComponent);

  protected readonly buttons = [
    { value: 'site', name: 'MÍDIAS DO SITE' },
    { value: 'free', name: 'MÍDIAS FREE' },
  ];
  protected readonly tab = signal('site');
  protected readonly media = computed(() => this.tab() === 'site');
  protected readonly isMobile = computed(() => screenType() === ScreenType.phone);
  /**
   * Sets both the CSS variable and the length of the lines, so the two agree. 12 files make lines
   * of 5, 5 and 2 on a desktop, but three lines of 4 on a tablet.
   */
  protected readonly columns = computed(() => COLUMNS[screenType()]);
  /** Whether the search shows its button instead of its field. */
  protected readonly searchBtn = signal(true);
  protected readonly searchContent = signal('');
  /**
   * Empty until the files are loaded. `lines` checks `files()` itself, so that loading still
   * differs from a search without a match.
   */
  protected readonly setFiles = computed(() => searchFiles(this.site.files() ?? [], this.searchContent()));
  /** The list only renders visible lines, however many files there are. */
  protected readonly lines = computed(() => this.site.files() && inLines(this.setFiles(), this.columns()));
  protected readonly lineKey = ({ place }: FileLine): number => place;
  protected readonly someFilesSelected = computed(() => this.site.checked().length > 0);
  /**
   * Looks only at the files that match the search, so checked files outside it don't count. With
   * no match it's true, because `every` holds for an empty list.
   */
  protected readonly allFilesSelected = computed(() => this.setFiles().every((file) => this.site.isChecked(file)));
  protected readonly freeMedia = signal<SiteFile | undefined>(undefined);
  /**
   * Each tab keeps its own choice, so switching tabs changes what is chosen without clearing the
   * other one.
   */
  protected readonly chosen = computed(() => (this.media() ? this.site.checked()[0] : this.freeMedia()));
  protected readonly failedNames = computed(() => this.site.failedUploads().map(({ name }) => name));
  /**
   * `pictures` maps this list one to one. An index found here is therefore also the index of the
   * same file there, which `viewFile` relies on.
   */
  readonly #images = computed(() => this.setFiles().filter(({ type }) => kindOf(type) === 'image'));
  protected readonly pictures = computed(() => this.#images().map(({ url, name }) => ({ url, description: name })));
  /**
   * An index into `pictures`. -1 matches none, so no picture is viewed at first.
   */
  protected readonly viewed = signal(-1);

  constructor() {
    this.site.getFiles();
  }

  protected buttonSearch(): void {
    this.searchBtn.update((shown) => !shown);
  }

  protected search(text: string): void {
    this.searchContent.set(text);
    this.list()?.scrollToTop();
  }

  protected onSelectSingle({ event, file }: { event: Event; file: SiteFile }): void {
    event.stopPropagation();
    // A picker drops all other files, so at most one stays checked. Otherwise, with A and B
    // checked, a click on B leaves A, and a click on C gives A, B and C. In a picker the same
    // click on C gives C alone, and a second one gives none.
    const others = this.singleFile() ? [] : this.site.checked().filter((other) => other !== file);
    this.site.check(this.site.isChecked(file) ? others : [...others, file]);
  }

  protected async onUploadFileClick(): Promise<void> {
    const picked = await chooseFiles({ multiple: true });
    // Without a pick there is nothing to store, and the current search stays.
    if (!picked.length) return;
    await this.site.onUploadFilePicked(picked);
    // Clears the search, because new files stand at the top of the whole list.
    this.search('');
  }

  protected deleteSelectedFiles(): Promise<void> {
    return this.site.confirmDeleteAction(this.site.checked().map(({ name }) => name));
  }

  protected async showRenameFileBox({ file, file_title }: { file: SiteFile; file_title: string }): Promise<void> {
    const { SiteFileRenameModalComponent } = await import('./site-file-rename-modal.component');
    // The old name addresses the file and the new one travels in the body. Nothing is sent here,
    // because the modal gets this function as its `store`.
    const store = (to: FileNaming): Observable<unknown> => this.#service.renameFile(file, to.file_name, to.file_title);
    // A name like "plan.v2.pdf" is split into "plan.v2" and ".pdf", as only the last dot counts.
    // The modal needs `taken` to refuse the name of another stored file.
    const params = { ...splitName(file.name), file_title, taken: this.site.names(), store };
    if (await this.#navigation.openModal(SiteFileRenameModalComponent, params, SMALL)) this.site.getFiles();
  }

  protected async changeFile(file: SiteFile): Promise<void> {
    const { SiteFileReplaceModalComponent } = await import('./site-file-replace-modal.component');
    // `by.name` is the name of the file being replaced, and an upload under a stored name replaces
    // its content.
    const store = (by: FileReplacement): Observable<unknown> => this.#service.uploadFiles(by.files, by.name, by.title);
    const params = { file, title: file.metadata.title, store };
    if (await this.#navigation.openModal(SiteFileReplaceModalComponent, params, SMALL)) this.site.getFiles();
  }

  protected async copyToClipboard(url: string): Promise<void> {
    // Resolves a relative URL against the page's address, so that the copied link also works
    // outside this page. An absolute URL keeps its target.
    if (await copyToClipboard(new URL(url, location.href).href)) this.#notices.show('site_file_copied');
    else this.#notices.error('site_file_copy_error');
  }

  protected viewFile(file: SiteFile): void {
    // Compares by identity, so the file must be an object from the current list. Anything but an
    // image gives -1 and is opened by the device instead.
    const index = this.#images().indexOf(file);
    if (index >= 0) this.viewed.set(index);
    else this.#device.openInSystem(file.url);
  }
}
