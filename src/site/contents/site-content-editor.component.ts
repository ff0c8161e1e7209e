/*
 * Reads a page by its id, or starts with an empty one, and lets the user edit a copy of it in a
 * signal form. Saving checks the form, waits for the pictures in the text, and then creates the
 * page or merges the edits over the version that the server has by then. The original stays beside
 * the copy, because both the merge and the comparison in `saving` need it. The screen closes with
 * true only once the page is stored, which tells the list that opened it to load again.
 */
import { Component, computed, inject, input, linkedSignal, viewChild } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom, type Observable, of, switchMap } from 'rxjs';
import type { RecordKey } from '#core/navigation/names';
import { Screen } from '#core/navigation/screen';
import { NoticeService } from '#core/notices/notice.service';
import { toSiteUrlText } from '#properties/site-url';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { PAGE_TOOLBAR } from '#widgets/editor/toolbars';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { FileManagerService } from '../files/file-manager.service';
import { fillSiteContent, type SiteContent } from './site-content';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { FormSaving } from '#widgets/forms/form-saving';
import { SiteSettingsService } from '../site-settings.service';

/**
 * Compared with the failure of a save, to tell a taken address from failures that don't belong to
 * a field.
 */
const ADDRESS_TAKEN = 'site_content_url_exists';

/** Edits a page of the site, or creates one. */
@Component({
  selector: 'site-content-editor',
  imports: [
    FormField,
    FormFrameComponent,
    InputFieldComponent,
    ReadingNoteComponent,
    RichEditorComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      savesAbove
      [title]="titlePage() | translate"
      [readOnly]="!read.hasValue()"
      [saving]="saving.running()"
      [faults]="attempts.faults()"
      [failure]="saving.failure()"
      (save)="save()"
    >
      @if (read.hasValue()) {
        <div id="site-content-form" class="card">
          <div class="fields">
            <input-field [label]="'title' | translate" [formField]="fields.title" (input)="followTitle()" />
            <input-field [label]="'site_content_description' | translate" [formField]="fields.description" />
            <input-field
              [label]="'site_content_url' | translate"
              [helperText]="'site_content_url_hint' | translate"
              [formField]="fields.url"
            />
            <switch-field
              [label]="'publish' | translate"
              [description]="publishHint() | translate"
              [formField]="fields.publish"
            />
          </div>
          <rich-editor
            [label]="'site_content_body' | translate"
            [toolbar]="toolbar"
            [upload]="upload"
            [formField]="fields.content"
          />
        </div>
      } @else {
        <reading-note [failure]="read.status() === 'error' ? 'site_content_get_error' : ''" (again)="read.reload()" />
      }
    </form-frame>
  `,
  styles: `
    .card {
      display: flex;
      flex-direction: column;
      gap: 12px;
      min-block-size: 100%;
      padding: 16px;
    }
    .fields {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(max(300px, 40%), 100%), 1fr));
      align-items: start;
      gap: 12px 16px;
    }
    rich-editor {
      flex: 1 0 auto;
      --editor-toolbar-top: -16px;
    }
    @media (max-width: 719px) {
      rich-editor {
        --editor-toolbar-top: -8px;
      }
    }
  `,
})
export class SiteContentEditorComponent {
  /**
   * Left out for a new page. The list of pages passes the id of a stored one when it opens this
   * screen.
   */
  readonly contentId = input<RecordKey>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(SiteSettingsService);
  readonly #merging = inject(Merging);
  readonly #notices = inject(NoticeService);
  /**
   * Undefined until the page has been read, since the template renders the editor only then. It is
   * `private` rather than a `#` field because Angular can't fill a query in an ES private field.
   */
  private readonly editor = viewChild(RichEditorComponent);
  protected readonly toolbar = PAGE_TOOLBAR;
  protected readonly upload = inject(FileManagerService).uploadPicture;

  protected readonly read = rxResource({
    // The object keeps the parameters defined for a new page as well. If they were undefined, the
    // resource would stay idle and the empty page would never arrive.
    params: () => ({ id: this.contentId() }),
    stream: ({ params: { id } }) => (id ? this.#service.getContent(Number(id)) : of(fillSiteContent())),
  });
  /**
   * Reading the value of a failed resource throws, so `hasValue` comes first. The empty page gives
   * the form something to bind to until the real one is there.
   */
  readonly #original = computed(() => (this.read.hasValue() ? this.read.value() : fillSiteContent()));
  /**
   * The writable copy behind the form. It is set anew whenever the original changes, such as when
   * the page that was read replaces the empty one.
   */
  protected readonly siteContent = linkedSignal(this.#original);
  protected readonly titlePage = computed(() => (this.contentId() ? 'site_content_edit' : 'site_content_new'));
  /**
   * A hidden page that a menu still links to gets a hint of its own. For a public page the link
   * makes no difference.
   */
  protected readonly publishHint = computed(() => {
    const { publish, linked_menu } = this.siteContent();
    if (publish) return 'site_content_public';
    return linked_menu ? 'site_content_hidden_but_linked' : 'site_content_hidden';
  });
  protected readonly fields = form(this.siteContent, ({ title, url }) => {
    required(title);
    required(url);
    // `required` lets blanks through, so a title like '  ' is caught here. An empty one is left to
    // `required`, which avoids reporting the same fault twice.
    validate(title, ({ value }) => (value() && !value().trim() ? { kind: 'required' } : undefined));
    // Refuses an address of which `toSiteUrlText` leaves nothing. `#store` sends the converted
    // text, so such a page would go out with an empty address.
    validate(url, ({ value }) =>
      value() && !toSiteUrlText(value()) ? { kind: 'url', message: 'site_content_url_invalid' } : undefined,
    );
  });
  /**
   * The id is that of the card in the template, so the two have to change together.
   */
  protected readonly attempts = new SaveAttempts(this.fields, 'site-content-form');
  protected readonly saving = new FormSaving(() => differ(this.siteContent(), this.#original()));
  /**
   * The last address made from the title, kept to tell it from one that the user typed.
   */
  #proposedUrl = '';

  /**
   * The address of a new page follows its title until the user changes it. A stored address stays, because links use
   * it.
   */
  protected followTitle(): void {
    const { title, url } = this.siteContent();
    // An address that differs from the last proposal was typed by the user and is left alone. Once
    // the user empties the field, it follows the title again.
    if (this.contentId() || (url && url !== this.#proposedUrl)) return;
    this.#proposedUrl = toSiteUrlText(title);
    this.fields.url().value.set(this.#proposedUrl);
  }

  protected async save(): Promise<void> {
    if (!this.attempts.check()) return;
    // Tells two endings without an error apart: the page was stored, or `#store` stopped because a
    // picture was removed. In the second case the screen stays open and no success is reported.
    let isStored = false;
    const store = async (): Promise<void> => void (isStored = await this.#store());
    if (await this.saving.run([store, 'site_content_update_error'])) {
      if (!isStored) return;
      this.#notices.show('site_content_saved');
      this.screen.close(true);
    } else if (this.saving.failure() === ADDRESS_TAKEN) {
      // The refusal is handed to the address field instead, so it is taken off the form's general
      // failure first.
      this.saving.failure.set('');
      this.attempts.refuse(ADDRESS_TAKEN, this.fields.url);
    }
  }

  /**
   * Resolves with false if a picture couldn't be stored and was removed from the text. The user can then decide whether
   * to save without it.
   */
  async #store(): Promise<boolean> {
    // This has to come before the page is read below, because settling can still change the text.
    // Comparing with false lets the save go on if there is no editor, where the result is
    // undefined.
    if ((await this.editor()?.settled()) === false) return false;
    // The field may hold the address as it was typed, so it is converted here, the same way as in
    // the check and the proposal.
    const page = { ...this.siteContent(), url: toSiteUrlText(this.siteContent().url) };
    // A null id means that the page isn't stored yet, so it is created. Awaiting the request makes
    // a refusal reject here, before true is returned.
    await firstValueFrom(page.db_id ? this.#update(page, page.db_id) : this.#service.createContent(page));
    return true;
  }

  /** Only send the edited parts: a colleague may have changed others, or linked the page in a menu. */
  #update(page: SiteContent, id: number): Observable<unknown> {
    // The server recognizes a retry by its content, so keep `updated_at` as it was.
    const { updated_at } = page;
    // Reads the page again right before writing, so that the merge has three versions: the edited,
    // the original and the current one. `updated_at` has to follow the spread, or the merged value
    // would take its place.
    return this.#service
      .getContent(id)
      .pipe(
        switchMap((now) =>
          this.#service.updateContent({ ...this.#merging.over(page, this.#original(), now), updated_at }),
        ),
      );
  }
}
