/*
 * Edits the name and title of a file and hands both to `store`. The inputs fill `typed`, the
 * fields write to it, and `result` adds the extension again, which users see but can't edit.
 * Saving without a change closes the modal without a request.
 */
import { Component, input, linkedSignal } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { ResultForm } from '#widgets/forms/result-form';

export interface FileNaming {
  /** With its extension. */
  file_name: string;
  file_title: string;
}

/** Changes a file's title and its name, but not the extension. */
@Component({
  selector: 'site-file-rename-modal',
  imports: [FormField, FormFrameComponent, FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="'site_file_rename' | translate"
      [saving]="saving()"
      [failure]="attempts.failure()"
      (save)="rename()"
    >
      <form-section id="site-file-rename" (keydown.enter)="rename()">
        <input-field [label]="'name' | translate" [placeholderFixed]="file_extension()" [formField]="fields.name" />
        <input-field
          [label]="'title' | translate"
          [helperText]="file_title() && !typed().title ? ('site_file_title_stays' | translate) : ''"
          [formField]="fields.title"
        />
      </form-section>
    </form-frame>
  `,
})
export class SiteFileRenameModalComponent extends ResultForm<FileNaming> {
  readonly store = input.required<(result: FileNaming) => Observable<unknown>>();
  readonly file_name = input.required<string>();
  readonly file_title = input('');
  /** With the dot. */
  readonly file_extension = input('');
  /** The names of all stored files. */
  readonly taken = input<ReadonlySet<string>>(new Set());

  /**
   * Starts from the inputs and is then overwritten by typing. If an input changes, it starts again
   * from there.
   */
  protected readonly typed = linkedSignal(() => ({ name: this.file_name(), title: this.file_title() }));
  protected readonly fields = form(this.typed, ({ name }) => {
    required(name);
    validate(name, ({ value }) => {
      // Checks the trimmed name, because `result` trims it too. Otherwise a name of spaces would
      // pass `required` and leave only the extension.
      const message = this.#faultOf(value().trim());
      return message ? { kind: 'name', message } : undefined;
    });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'site-file-rename');
  protected readonly failedText = 'file_manager_rename_error';

  protected async rename(): Promise<void> {
    if (this.isChanged()) await this.save();
    else this.screen.close();
  }

  protected isChanged(): boolean {
    const { name, title } = this.typed();
    return name.trim() !== this.file_name() || title.trim() !== this.file_title();
  }

  protected result(): FileNaming {
    const { name, title } = this.typed();
    // An emptied title is passed on as it is, but `FileManagerService.renameFile` then leaves it
    // out of the request, so the old one stays. The template's helper text says so.
    return { file_name: name.trim() + this.file_extension(), file_title: title.trim() };
  }

  #faultOf(name: string): string {
    if (!name) return 'field_required';
    if (/[/\\]/.test(name)) return 'site_file_name_slash';
    // The file's own name is among the taken ones, so it must be excepted, or changing only the
    // title would fail. For "plan.pdf", "plan" passes, but "map" is refused if "map.pdf" is
    // stored.
    return name !== this.file_name() && this.taken().has(name + this.file_extension()) ? 'site_file_name_taken' : '';
  }
}
