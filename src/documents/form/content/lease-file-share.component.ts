/*
 * Lets the user check a file's description and choose a way to share it. The file's icon, name and
 * size are shown for reference only. Both fields live in one signal form that starts from the
 * input, and save() merges them with the file and closes the screen. If the check fails, the
 * screen stays open.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import type { LeaseFile } from '#leases/lease';
import { FileIconComponent } from '#widgets/display/file-icon.component';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { OptionChipsComponent } from '#widgets/forms/option-chips.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { ListTextComponent } from '#widgets/lists/list-text.component';

interface Sharing {
  /** Text that is sent with the file's address. */
  description: string;
  /** "whatsapp" or "copy". */
  share_by: string;
}

/** Asks how to share a file of a lease. Closes with an edited copy; the opener does the sharing. */
@Component({
  selector: 'lease-file-share',
  imports: [
    FileIconComponent,
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    ListTextComponent,
    OptionChipsComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      saveLabel="share"
      [title]="'document_file_share' | translate"
      [faults]="attempts.faults()"
      (save)="save()"
    >
      <form-section id="lease-file-share-form">
        <div>
          <file-icon [fileType]="leaseFile().file_type" />
          <list-text [main]="leaseFile().name ?? ''" [more]="leaseFile().size" />
        </div>
        <input-field [label]="'description' | translate" [formField]="fields.description" />
        <option-chips
          translated
          [label]="'document_file_share_by' | translate"
          [options]="ways"
          [formField]="fields.share_by"
        />
      </form-section>
    </form-frame>
  `,
  styles: 'div { display: flex; align-items: center; gap: 12px; min-inline-size: 0 }',
})
export class LeaseFileShareComponent {
  readonly leaseFile = input<Partial<LeaseFile>>({});
  readonly screen = inject<Screen<Partial<LeaseFile> & Sharing>>(Screen);

  /**
   * These strings are both the options on the chips and the values that the opener receives. It
   * tests for 'copy' and treats the rest as WhatsApp, so an addition here needs a change there.
   */
  protected readonly ways = ['whatsapp', 'copy'];
  /**
   * The description is required for both ways, as it forms the first line of the message. WhatsApp
   * is chosen at first, so share_by needs no rule.
   */
  protected readonly fields = form(
    linkedSignal((): Sharing => ({ description: this.leaseFile().description ?? '', share_by: 'whatsapp' })),
    ({ description }) => required(description),
  );
  protected readonly attempts = new SaveAttempts(this.fields, 'lease-file-share-form');

  protected save(): void {
    // The form's values come last so that they win. If the file arrives with the description
    // "Contrato" and the user types "Contrato assinado", the result has the latter, next to the
    // unchanged name, type and size.
    if (this.attempts.check()) this.screen.close({ ...this.leaseFile(), ...this.fields().value() });
  }
}
