import { Component, inject, input, linkedSignal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslatePipe } from '@ngx-translate/core';
import type { SiteParameters } from '#core/agency/agency-parameters';
import { NoticeService } from '#core/notices/notice.service';
import { RichEditorComponent } from '#widgets/editor/rich-editor.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SiteParametersService } from '../site-parameters.service';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';

/**
 * Edits the code in the head and body of the site's pages. Here it is only text, so it is neither sanitized nor run.
 */
@Component({
  selector: 'site-scripts-modal',
  imports: [FormFrameComponent, FormSectionComponent, RichEditorComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="'custom_code' | translate"
      [embedded]="!site_params()"
      [readOnly]="readOnly()"
      [saving]="saving.running()"
      [failure]="saving.failure()"
      (save)="save()"
    >
      <form-section>
        @if (!readOnly()) {
          <p>{{ 'site_scripts_warning' | translate }}</p>
        }
        <rich-editor
          mode="code"
          [label]="'site_script_head' | translate"
          [readonly]="readOnly()"
          [value]="scripts().script_head"
          (valueChange)="onEditorChange($event, 'head')"
        />
        <rich-editor
          mode="code"
          [label]="'site_script_body' | translate"
          [readonly]="readOnly()"
          [value]="scripts().script_body"
          (valueChange)="onEditorChange($event, 'body')"
        />
      </form-section>
    </form-frame>
  `,
  styles: `
    form-section {
      grid-template-columns: minmax(0, 1fr);
      --editor-height: 220px;
    }
    p {
      margin: 0;
      padding: 8px 12px;
      border-radius: var(--corner);
      background: var(--waiting-ground);
      color: var(--waiting);
    }
  `,
})
export class SiteScriptsModalComponent {
  /** For the modal. Within a revision the two scripts are given instead. */
  readonly site_params = input<SiteParameters>();
  readonly script_head_revision = input('');
  readonly script_body_revision = input('');
  readonly readOnly = input(false);

  readonly #parameters = inject(SiteParametersService);
  readonly #notices = inject(NoticeService);
  readonly #saved = toSignal(this.#parameters.saved);
  /** The scripts as they were opened or last saved. */
  readonly #original = linkedSignal(() => ({
    script_head: this.script_head_revision(),
    script_body: this.script_body_revision(),
    ...this.site_params()?.site_script,
  }));
  protected readonly scripts = linkedSignal(this.#original);
  protected readonly saving = new FormSaving(() => differ(this.scripts(), this.#original()));

  protected onEditorChange(source: string | null, part: 'head' | 'body'): void {
    this.scripts.update((scripts) => ({ ...scripts, [`script_${part}`]: source ?? '' }));
  }

  protected async save(): Promise<void> {
    // A colleague may have edited the other script, so only changes since `before` are saved.
    const [site_script, before] = [this.scripts(), { site_script: this.#original() }];
    const store = (): Promise<void> => this.#parameters.change({ site_script }, before);
    if (!(await this.saving.run([store, 'parameters_update_error']))) return;
    // The editor stays open, with what a colleague has changed in the other script.
    this.#original.set({ ...site_script, ...this.#saved()?.site_script });
    this.#notices.show('site_scripts_saved');
  }
}
