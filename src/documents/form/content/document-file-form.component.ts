/*
 * Asks for one web address in a modal and hands the result back through the screen. Enter in the
 * field and the frame's save event both lead to save(), which closes the modal only if the check
 * passes. Without a documentFile the field starts empty, which serves to add a new link.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { siteAddress } from '#core/utils/site-address';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { InputIconComponent } from '#widgets/fields/input-icon.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import type { DocumentFile } from '../../document';

/** Edits a link to a file on another site. Closes with an edited copy. */
@Component({
  selector: 'document-file-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    InputIconComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame [title]="'document_file_link' | translate" [faults]="attempts.faults()" (save)="save()">
      <form-section id="document-file-share-form">
        <input-field validation="url" [label]="'file_url' | translate" [formField]="fileUrl" (keydown.enter)="save()">
          <input-icon trailing validation />
        </input-field>
      </form-section>
    </form-frame>
  `,
})
export class DocumentFileFormComponent {
  readonly documentFile = input<DocumentFile>();
  readonly screen = inject<Screen<Partial<DocumentFile> & { url: string }>>(Screen);

  /**
   * The form writes to a linked signal, so typing leaves the input object untouched. Another
   * documentFile would reset the field to its own url.
   */
  protected readonly fileUrl = form(
    linkedSignal(() => this.documentFile()?.url ?? ''),
    (url) => required(url),
    { name: 'fileUrl' },
  );
  /**
   * The id repeats that of the form section in the template; change both together.
   */
  protected readonly attempts = new SaveAttempts(this.fileUrl, 'document-file-share-form');

  /**
   * Other fields of documentFile pass through as they were, even a name made from the old address,
   * so the opener has to derive the name again.
   */
  protected save(): void {
    if (!this.attempts.check()) return;
    // Without "https://" the browser would open the address inside the app.
    this.screen.close({ ...this.documentFile(), url: siteAddress(this.fileUrl().value(), 'https') });
  }
}
