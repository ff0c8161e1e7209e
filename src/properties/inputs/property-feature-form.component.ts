/*
 * Edits a working copy of a feature in a signal form and hands the result to the screen that holds
 * it. The form's fields write straight into the copy, so on submit the copy already has the typed
 * values. Submitting first makes sure that a kind of property is set, then checks the form, and
 * closes the screen with the trimmed copy only if the check passes. Cancelling closes it without a
 * value.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, required, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { fillPropertyFeature, type PropertyFeature } from '#settings/property-feature';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';

/** Edits a feature of the agency's catalogue, and closes with it. The opener saves it. */
@Component({
  selector: 'property-feature-form',
  imports: [FormField, InputFieldComponent, SwitchFieldComponent, TranslatePipe],
  template: `
    <form id="feature-form" novalidate (submit)="emitField($event)">
      <h2>{{ (edits() ? 'feature_edit' : 'feature_new') | translate }}</h2>
      <input-field [label]="'name' | translate" [formField]="form.name" />
      <fieldset>
        <legend>{{ 'show_only_properties' | translate }}</legend>
        <switch-field [label]="'commercial' | translate" [formField]="form.type_commercial" />
        <switch-field [label]="'residential' | translate" [formField]="form.type_residential" />
        <switch-field label="Rural" [formField]="form.type_rural" />
      </fieldset>
      <footer>
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button type="submit" class="button main">{{ (edits() ? 'save' : 'create') | translate }}</button>
      </footer>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 16px;
      min-inline-size: min(340px, 100vw - 32px);
      padding: 24px;
    }
    h2 {
      margin: 0;
      font-size: 17px;
    }
    fieldset {
      margin: 0;
      padding: 0;
      border: 0;
    }
    legend {
      padding: 0;
      color: var(--ink-second);
    }
    footer {
      display: flex;
      justify-content: flex-end;
      gap: 8px;
    }
  `,
})
export class PropertyFeatureFormComponent {
  /** "edit" for an existing feature. */
  readonly popoverState = input<string>();
  /**
   * Left out for a new feature; `fillPropertyFeature` then gets undefined and supplies the
   * starting values.
   */
  readonly feature = input<PropertyFeature>();
  readonly screen = inject<Screen<PropertyFeature>>(Screen);

  /**
   * The form's model. It is writable, but a new `feature` input replaces it and drops what was
   * typed.
   */
  readonly #copy = linkedSignal(() => fillPropertyFeature(this.feature()));
  protected readonly edits = computed(() => this.popoverState() === 'edit');
  /**
   * `required` rejects an empty name, and the second rule a name of blanks: "   " is truthy but
   * trims to nothing. The second rule skips an empty value, so that one mistake doesn't give two
   * errors.
   */
  protected readonly form = form(this.#copy, ({ name }) => {
    required(name);
    validate(name, ({ value }) => (value() && !value().trim() ? { kind: 'required' } : undefined));
  });
  readonly #attempts = new SaveAttempts(this.form, 'feature-form');

  protected emitField(event: Event): void {
    // Without this the browser would submit the form itself and load a page.
    event.preventDefault();
    // Has to come before the copy is read for closing. It also runs when the check then fails, so
    // the user sees the commercial switch turn on.
    this.#verifyToggle();
    // The name is trimmed just in the result; the field keeps its blanks.
    if (this.#attempts.check()) this.screen.close({ ...this.#copy(), name: this.#copy().name.trim() });
  }

  /** Without any kind of property, the feature could never be chosen. */
  #verifyToggle(): void {
    const { type_commercial, type_residential, type_rural } = this.#copy();
    // With all three switches off, commercial is turned on; if one is on, nothing changes.
    if (!(type_commercial || type_residential || type_rural))
      this.#copy.update((feature) => ({ ...feature, type_commercial: true }));
  }
}
