/*
 * A small dialog for the name and position of a pipeline stage, which leaves saving to its caller.
 * The inputs are copied into a draft that the form edits, so cancelling loses nothing but the
 * draft. It closes with the edited stage, with a request to delete it, or with nothing when
 * cancelled.
 */
import { Component, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, min, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import type { Pipeline } from '../pipelines/pipeline';

/**
 * The db_id isn't editable. It is passed through so that the caller knows which stage was meant.
 */
export type EditedStage = Pick<Pipeline, 'db_id' | 'name' | 'position'>;

/** Edits a stage's name and position. The caller saves or deletes it. */
@Component({
  selector: 'pipeline-edit',
  imports: [FormField, InputFieldComponent, TranslatePipe],
  template: `
    <h2>{{ (db_id() ? 'pipeline_edit' : 'deal_new_pipeline') | translate }}</h2>
    <input-field
      [label]="'pipeline_name' | translate"
      [formField]="fields.name"
      (keydown.enter)="savePipeline($event)"
    />
    <input-field
      mask="days"
      [label]="'position' | translate"
      [formField]="fields.position"
      (keydown.enter)="savePipeline($event)"
    />
    <footer>
      @if (db_id()) {
        <button type="button" class="button button-delete-pipeline" (click)="screen.close({ delete: true })">
          <i class="icon" aria-hidden="true">close</i>{{ 'delete' | translate }}
        </button>
      }
      <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
      <button type="button" class="button main" (click)="savePipeline($event)">{{ 'save' | translate }}</button>
    </footer>
  `,
  styleUrl: './small-dialog.css',
  styles: `
    .button-delete-pipeline {
      margin-inline-end: auto;
      color: var(--danger);
    }
  `,
  host: { id: 'pipeline-edit' },
})
export class PipelineEditComponent {
  /**
   * Null for a new stage. This changes the heading and hides the delete button.
   */
  readonly db_id = input<number | null>(null);
  readonly name = input('');
  readonly position = input(1);
  /**
   * Callers must tell three results apart: a stage, an object with delete, and undefined after
   * cancelling.
   */
  readonly screen = inject<Screen<EditedStage | { delete: true }>>(Screen);

  readonly #stage = linkedSignal(() => ({ db_id: this.db_id(), name: this.name(), position: this.position() }));
  protected readonly fields = form(this.#stage, (stage) => {
    required(stage.name);
    // A name of spaces passes required but has no visible character, so it is refused here.
    pattern(stage.name, /\S/, { message: 'field_required' });
    required(stage.position);
    // Positions count from 1, which is also the default: 1 is accepted, 0 isn't.
    min(stage.position, 1);
  });
  readonly #attempts = new SaveAttempts(this.fields, 'pipeline-edit');

  protected savePipeline(event: Event): void {
    // Otherwise Enter would also press the button that has opened this dialog.
    event.preventDefault();
    // If the check fails, the dialog stays open with the draft unchanged.
    if (this.#attempts.check()) this.screen.close(this.#stage());
  }
}
