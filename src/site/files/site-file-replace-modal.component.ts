/*
 * Lets users pick a new file and edit the title, then hands both to `store` under the old name.
 * `picked` drives the rest: it makes the form valid, counts as a change and gives the preview a
 * temporary address. Until a file is picked, the preview shows the stored one and the form can't
 * be valid.
 */
import { Component, computed, effect, inject, input, linkedSignal, signal } from '@angular/core';
import { form, FormField, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { NoticeService } from '#core/notices/notice.service';
import { chooseFiles } from '#platform/device/choose-files';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { ResultForm } from '#widgets/forms/result-form';
import type { SiteFile } from './site-file';
import { FilePreviewComponent } from './file-preview.component';
import { isHidden, kindOf } from './file-rules';

export interface FileReplacement {
  files: File[];
  name: string;
  title: string;
}

/**
 * Limits the file dialog to the kind of the file being replaced, so for a PNG it asks for any
 * image. Each `FileKind` needs an entry.
 */
const ACCEPTED = { image: 'image/*', video: 'video/*', pdf: 'application/pdf', other: '' };

/** Replaces the content of a file, but keeps its name, by which the site finds it. */
@Component({
  selector: 'site-file-replace-modal',
  imports: [
    FilePreviewComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      [title]="('site_file_replace' | translate) + ': ' + file().name"
      [saving]="saving()"
      [failure]="attempts.failure()"
      (save)="save()"
    >
      <form-section id="site-file-replace">
        <file-preview plays [url]="pickedAddress() || file().url" [type]="picked()?.type ?? file().type" />
        <div class="pick">
          <button type="button" class="button" (click)="openFileDialog()">
            <i class="icon" aria-hidden="true">upload_file</i>{{ 'site_file_choose' | translate }}
          </button>
          <span>{{ picked()?.name }}</span>
        </div>
        <input-field [label]="'title' | translate" [formField]="fields.title" />
      </form-section>
    </form-frame>
  `,
  styles: `
    file-preview {
      aspect-ratio: 16 / 10;
      border-radius: var(--corner);
    }
    .pick {
      display: flex;
      align-items: center;
      gap: 12px;
      color: var(--ink-second);
      overflow-wrap: anywhere;
    }
  `,
})
export class SiteFileReplaceModalComponent extends ResultForm<FileReplacement> {
  readonly store = input.required<(result: FileReplacement) => Observable<unknown>>();
  readonly file = input.required<SiteFile>();
  readonly title = input<string>();

  readonly #notices = inject(NoticeService);
  /**
   * Falls back to the stored title only if the input is missing. An empty string counts as a
   * title.
   */
  readonly #title = computed(() => this.title() ?? this.file().metadata.title);
  readonly #typed = linkedSignal(() => ({ title: this.#title() }));
  protected readonly picked = signal<File | undefined>(undefined);
  protected readonly pickedAddress = signal('');
  /**
   * Validates the whole form, because the picked file isn't one of its fields. The rule reads the
   * `picked` signal, so the error goes away as soon as there is a file, and a changed title alone
   * isn't enough.
   */
  protected readonly fields = form(this.#typed, (path) =>
    validate(path, () => (this.picked() ? undefined : { kind: 'file', message: 'site_file_choose_first' })),
  );
  protected readonly attempts = new SaveAttempts(this.fields, 'site-file-replace');
  protected readonly failedText = 'file_manager_upload_error';

  constructor() {
    super();
    // An object URL keeps its file in memory until it's revoked. The cleanup runs before the
    // effect's next run and when the modal is destroyed, so a second pick releases the first
    // address.
    effect((onCleanup) => {
      const picked = this.picked();
      if (!picked) return;
      const address = URL.createObjectURL(picked);
      this.pickedAddress.set(address);
      onCleanup(() => URL.revokeObjectURL(address));
    });
  }

  /** Only one file can have the name, so another pick replaces the previous one. */
  protected async openFileDialog(): Promise<void> {
    // Without a pick `first` is undefined, neither branch runs and an earlier pick stays.
    const [first] = await chooseFiles({ accept: ACCEPTED[kindOf(this.file().type)] });
    // `listedFiles` leaves out such types, so the replaced file would vanish from the list. An
    // earlier pick stays here too.
    if (first && isHidden(first)) this.#notices.error('site_file_text_refused');
    else if (first) this.picked.set(first);
  }

  protected isChanged(): boolean {
    return !!this.picked() || this.#typed().title !== this.#title();
  }

  protected result(): FileReplacement {
    // The `!` relies on the form's rule, so call this only for a valid form. The name comes from
    // the old file: picking "new.png" for "logo.png" stores it as "logo.png". There must be
    // exactly one file, because `uploadFiles` ignores the name and title for several.
    return { files: [this.picked()!], name: this.file().name, title: this.#typed().title.trim() };
  }
}
