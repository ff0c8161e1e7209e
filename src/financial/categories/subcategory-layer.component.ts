/*
 * Collects the name and category of one subcategory in a popover and returns the edited line to
 * the opener, without any request of its own. The form is bound to a copy of the given line.
 * Submitting closes with that copy once the checks pass, while cancelling closes without a value,
 * which the opener takes as giving up.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, required, requiredError, validate } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SelectFieldComponent } from '#widgets/forms/select-field.component';
import type { FinancialCategory } from '../financial-category';

/** Edits the name and category of a subcategory. The opener saves it. */
@Component({
  selector: 'subcategory-layer',
  imports: [FormField, InputFieldComponent, SelectFieldComponent, TranslatePipe],
  template: `
    <form id="financial-category-form" novalidate (submit)="$event.preventDefault(); emitField()">
      <h2>{{ title() | translate }}</h2>
      <input-field [label]="'name' | translate" [formField]="$any(form.subcategory)" />
      <select-field [label]="'category' | translate" [items]="categories()" [formField]="$any(form.name)" />
      <div>
        <button type="button" class="button" (click)="screen.close()">{{ 'cancel' | translate }}</button>
        <button class="button main">{{ 'save' | translate }}</button>
      </div>
    </form>
  `,
  styles: `
    form {
      display: grid;
      gap: 12px;
      inline-size: min(340px, 100vw - 16px);
      padding: 16px;
    }
    h2 {
      margin: 0;
      font-size: 16px;
    }
    div {
      display: flex;
      justify-content: end;
      gap: 8px;
    }
  `,
})
export class FinancialSubcategoryLayerComponent {
  readonly popoverState = input<string>();
  readonly financialCategory = input.required<FinancialCategory>();
  readonly categories = input.required<readonly string[]>();
  readonly screen = inject<Screen<FinancialCategory>>(Screen);

  /**
   * The form's model, refilled when the input changes. The opener keeps its own object as the
   * state before the edit, so the two must stay separate. Fields without a control, such as
   * `db_id`, travel along in the copy and tell the opener whether to update or create.
   */
  readonly #line = linkedSignal(() => ({ ...this.financialCategory() }));
  /**
   * Any state other than `edit`, including none, gets the title for a new subcategory.
   */
  protected readonly title = computed(() =>
    this.popoverState() === 'edit' ? 'financial_subcategory_edit' : 'financial_subcategory_new',
  );
  protected readonly form = form(this.#line, ({ name, subcategory }) => {
    required(name);
    required(subcategory);
    // Catches names made only of spaces: "   " is not empty, but trims to nothing. An empty value
    // is left to `required`, so that it doesn't get the same error twice.
    validate(subcategory, ({ value }) => (value() && !value().trim() ? requiredError() : undefined));
  });
  /**
   * The id is that of the form element in the template; change both together.
   */
  readonly #attempts = new SaveAttempts(this.form, 'financial-category-form');

  protected emitField(): void {
    // If the check fails, the popover stays open with the typed text.
    if (this.#attempts.check()) this.screen.close(this.#line());
  }
}
