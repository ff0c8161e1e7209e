/*
 * Edits a single name and takes the function that stores it from the parent, so the form depends
 * on no particular service. The `name` input feeds `original`, and the fields are a writable copy
 * of that. The frame's button and the Enter key both lead to the inherited `save`.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { form, FormField, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { Observable } from 'rxjs';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { EntryForm } from './entry-form';

/** The form for an entry that has only a name. */
@Component({
  selector: 'name-form',
  imports: [FormField, FormFrameComponent, FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-frame [title]="heading() | translate" [saving]="saving()" [failure]="attempts.failure()" (save)="save()">
      <form-section id="name-form">
        <input-field
          [label]="'name' | translate"
          [helperText]="name() && renameHint() ? (renameHint() | translate) : ''"
          [formField]="fields.name"
          (keydown.enter)="save()"
        />
      </form-section>
    </form-frame>
  `,
})
export class NameFormComponent extends EntryForm<{ name: string }> {
  /** Translation keys. `renameHint` says what a new name changes in records that use the old one. */
  readonly heading = input.required<string>();
  /**
   * Appears only while `name` isn't empty.
   */
  readonly renameHint = input('');
  readonly name = input('');
  readonly store = input.required<(entry: { name: string }) => Observable<unknown>>();

  protected readonly original = computed(() => ({ name: this.name() }));
  /**
   * Typing changes the linked signal, not the input. A new `name` from the parent resets it and
   * drops the typed text.
   */
  protected readonly fields = form(linkedSignal(this.original), ({ name }) => {
    required(name);
    // `required` accepts spaces alone, so this asks for one visible character.
    pattern(name, /\S/, { message: 'field_required' });
  });
  /**
   * Must stay below `fields`, which it reads while the class initializes.
   */
  protected readonly attempts = new SaveAttempts(this.fields, 'name-form');
}
