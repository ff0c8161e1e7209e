/*
 * Edits one site parameter, with an example address that follows the typing. The input gives the
 * original value, the draft is its editable copy, and the form fields write to the draft. Saving
 * first checks the fields, then sends the draft, and closes the screen only on success.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, pattern } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import type { AgencyParameters } from '#core/agency/agency-parameters';
import { Screen } from '#core/navigation/screen';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SiteParametersService } from '../site-parameters.service';
import { differ } from '#core/utils/differ';
import { FormSaving } from '#widgets/forms/form-saving';
import { exampleAddress } from './site-options';

/** Edits the part of an address between the site's domain and the property. */
@Component({
  selector: 'site-parameters-form',
  imports: [FormField, FormFrameComponent, FormSectionComponent, InputFieldComponent, TranslatePipe],
  template: `
    <form-frame
      [title]="'site_property_address' | translate"
      [saving]="saving.running()"
      [faults]="attempts.faults()"
      [failure]="saving.failure()"
      (save)="submitForm()"
    >
      <form-section id="site-parameters-fields">
        <input-field [label]="'site_url_addition' | translate" [formField]="fields.site_url_addition" />
        <div class="line">
          <p>{{ example() }}</p>
        </div>
        <p class="note">{{ 'site_url_addition_hint' | translate }}</p>
      </form-section>
    </form-frame>
  `,
  styleUrl: './settings-block.css',
})
export class SiteParametersFormComponent {
  readonly parameters = input.required<AgencyParameters>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #parameters = inject(SiteParametersService);
  readonly #original = computed(() => ({ site_url_addition: this.parameters().site_params?.site_url_addition ?? '' }));
  /**
   * Starts again from the stored value whenever the input changes, which drops unsaved typing.
   */
  readonly #draft = linkedSignal(this.#original);
  /**
   * Allows lower-case letters and digits in groups joined by single hyphens: "casas-2" passes,
   * while "Casas", "-casas" and "casas--2" fail.
   */
  protected readonly fields = form(this.#draft, (draft) =>
    pattern(draft.site_url_addition, /^[a-z0-9]+(-[a-z0-9]+)*$/, { message: 'site_url_addition_invalid' }),
  );
  /**
   * The id is that of the form section in the template, so the two have to change together.
   */
  protected readonly attempts = new SaveAttempts(this.fields, 'site-parameters-fields');
  protected readonly saving = new FormSaving(() => differ(this.#draft(), this.#original()));
  /**
   * The draft takes the place of all site parameters here. That is enough, because exampleAddress
   * reads only the addition from them.
   */
  protected readonly example = computed(() => exampleAddress({ ...this.parameters(), site_params: this.#draft() }));

  protected async submitForm(): Promise<void> {
    // With a failed check no request is made, and the screen stays open.
    if (!this.attempts.check()) return;
    // The draft holds only `site_url_addition`, so the change names no other parameter.
    if (await this.saving.run([() => this.#parameters.change(this.#draft()), 'parameters_update_error']))
      this.screen.close(true);
  }
}
