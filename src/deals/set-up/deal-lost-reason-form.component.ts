/*
 * Creates or edits one reason for losing a deal in a modal screen. The input is turned into a
 * filled original, and the form writes into a separate draft derived from it, so the caller's
 * object isn't edited. Saving checks the form, sends the draft and closes the screen once the
 * server has replied; a refusal keeps it open with a message. The presence of db_id decides
 * between creating and updating, both for the request and for the message.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, FormField, pattern, required } from '@angular/forms/signals';
import { TranslatePipe } from '@ngx-translate/core';
import { firstValueFrom } from 'rxjs';
import { TranslateUtils } from '#core/language/translate-utils';
import { Screen } from '#core/navigation/screen';
import { differ } from '#core/utils/differ';
import { InputFieldComponent } from '#widgets/fields/input-field.component';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { FormSectionComponent } from '#widgets/forms/form-section.component';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { SwitchFieldComponent } from '#widgets/forms/switch-field.component';
import { type DealLostReason, fillDealLostReason } from '../pipelines/deal-lost-reason';
import { DealLostReasonService } from '../pipelines/deal-lost-reason.service';

/** Edits a reason for losing deals. Closes with true after saving. */
@Component({
  selector: 'deal-lost-reason-form',
  imports: [
    FormField,
    FormFrameComponent,
    FormSectionComponent,
    InputFieldComponent,
    SwitchFieldComponent,
    TranslatePipe,
  ],
  template: `
    <form-frame
      [title]="'deal_reason_form_title' | translate"
      [saving]="saving.running()"
      [failure]="attempts.failure()"
      (save)="save()"
    >
      <form-section id="deal-lost-reason-form">
        <input-field [label]="'name' | translate" [formField]="fields.name" (keydown.enter)="save()" />
        <switch-field
          [label]="'active' | translate"
          [description]="'deal_reason_active_hint' | translate"
          [formField]="fields.active"
        />
      </form-section>
    </form-frame>
  `,
})
export class DealLostReasonFormComponent {
  /**
   * Left out to create a new reason.
   */
  readonly dealLostReason = input<DealLostReason>();
  readonly screen = inject<Screen<true>>(Screen);

  readonly #service = inject(DealLostReasonService);
  readonly #texts = inject(TranslateUtils);
  readonly #original = computed(() => fillDealLostReason(this.dealLostReason()));
  /**
   * Writable copy for the form. It starts again from the original if the input changes.
   */
  readonly #reason = linkedSignal(this.#original);
  protected readonly fields = form(this.#reason, ({ name }) => {
    // A function, because the form is built before Angular has set the input. The rules read it
    // later and react to changes.
    const isNew = (): boolean => !this.dealLostReason()?.db_id;
    required(name, { message: 'deal_reason_form_valid_error', when: isNew });
    // Rejects a new name made only of spaces, which required accepts. For an existing reason the
    // pattern is undefined, so neither name rule applies.
    pattern(name, () => (isNew() ? /\S/ : undefined), { message: 'deal_reason_form_valid_error' });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'deal-lost-reason-form');
  /**
   * Compares the draft with the original to tell whether something has been edited. Typing a
   * change and undoing it leaves no difference.
   */
  protected readonly saving = new FormSaving(() => differ(this.#reason(), this.#original()));

  protected async save(): Promise<void> {
    // Enter in the name field and the frame's own save event both lead here, so a save that is
    // still running must block the next one.
    if (this.saving.running() || !this.attempts.check()) return;
    // Taken once, so the request and the error message refer to the same state even if the user
    // types on meanwhile.
    const reason = this.#reason();
    await this.saving.attempt(
      async () => {
        await firstValueFrom(
          reason.db_id
            ? this.#service.updatedDealLostReason(reason, reason.db_id)
            : this.#service.createDealLostReason(reason),
        );
        // Reached only if the request succeeded, since firstValueFrom throws otherwise.
        this.screen.close(true);
      },
      ({ status }) => {
        const failed = reason.db_id ? 'deal_reason_updated_error' : 'deal_reason_created_error';
        // 409 is treated as a name that already exists. Other failures aren't tied to a field.
        if (status !== 409) return this.attempts.refuse(failed);
        // Two texts are needed here, so they are translated and joined first: what failed, then
        // why.
        const told = [failed, 'deal_reason_exists'].map((key) => this.#texts.getTranslation(key)).join(' ');
        this.attempts.refuse(told, this.fields.name);
      },
    );
  }
}
