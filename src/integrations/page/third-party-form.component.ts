/*
 * Edits one application, or creates one and then shows its key. The input is completed into an
 * original, and the fields write to a linked copy, so the two can be compared for unsaved edits
 * and merged with the server's latest state. Saving checks the fields, sends, and closes the
 * dialog unless a new key has to be shown first.
 */
import { Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { form, pattern, required } from '@angular/forms/signals';
import { type Observable, switchMap, tap } from 'rxjs';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { LocalizedDatePipe } from '#core/pipes/localized-date.pipe';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { CopyButtonComponent } from '../copy-button.component';
import { SECTION_PARTS } from '../form/section-parts';
import { IntegrationsService } from '../integrations.service';
import { fillThirdPartyApp, type NewThirdPartyApp, type ThirdPartyApp } from '../third-party-app';

const DELETE = { title: 'remove_integration', message: 'third_party_app_delete_question' };

/** An application with a key of the agency. Closes with true after something was stored or deleted. */
@Component({
  selector: 'third-party-form',
  imports: [CopyButtonComponent, FormFrameComponent, LocalizedDatePipe, SECTION_PARTS],
  templateUrl: './third-party-form.component.html',
  styleUrls: ['../form/section.css', './small-form.css'],
})
export class ThirdPartyFormComponent {
  /**
   * Missing for a new application.
   */
  readonly thirdPartyIntegration = input<ThirdPartyApp>();
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #service = inject(IntegrationsService);
  readonly #merging = inject(Merging);
  readonly #dialogs = inject(Dialogs);
  readonly #original = computed(() => fillThirdPartyApp(this.thirdPartyIntegration()));
  /**
   * Editing changes this copy and leaves the original alone; a new input resets it.
   */
  protected readonly app = linkedSignal(this.#original);
  /**
   * A name of spaces satisfies required, so the pattern also demands one visible character.
   */
  protected readonly fields = form(this.app, ({ name }) => {
    required(name);
    pattern(name, /\S/, { message: 'field_required' });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'third-party-form');
  /** The key of a new application. It is only shown here and now. */
  protected readonly newKey = signal('');
  /**
   * After creating, the copy still differs from the original, so the presence of a key has to rule
   * out unsaved edits. The second function gives true in that case, the same result with which
   * save() closes.
   */
  protected readonly saving = new FormSaving(
    () => !this.newKey() && differ(this.app(), this.#original()),
    () => !!this.newKey() || undefined,
  );

  protected async save(): Promise<void> {
    if (!this.attempts.check()) return;
    const send = (): Observable<unknown> =>
      this.#save(this.app()).pipe(tap(({ api_key = '' }) => this.newKey.set(api_key)));
    // The key is set while the answer passes through, before this check. An answer without a key
    // leaves it empty and the dialog closes; with one it stays open, as the key can't be read
    // again.
    if ((await this.saving.run([send, 'third_party_app_save_error'])) && !this.newKey()) this.screen.close(true);
  }

  /** Applications are saved as a whole, so take over a colleague's change, such as a deactivation. */
  #save(app: ThirdPartyApp): Observable<NewThirdPartyApp> {
    // Without an id there is no stored state to merge with.
    if (!app.db_id) return this.#service.saveThirdPartyApp(app);
    return this.#service.getThirdPartyApps().pipe(
      switchMap((apps) => {
        // An application no longer in the list counts as an empty latest state. If reading the
        // list fails, nothing is saved.
        const latest = apps.find(({ db_id }) => db_id === app.db_id) ?? {};
        // All three states are needed to tell whose change is whose: if the name went from A to B
        // here while active went from true to false on the server, both should survive.
        return this.#service.saveThirdPartyApp(this.#merging.over(app, this.#original(), latest));
      }),
    );
  }

  /**
   * Skips the check of the fields, so an invalid name doesn't prevent deletion.
   */
  protected async deleteThirdPartyApp(): Promise<void> {
    if (!(await this.#dialogs.confirmDeletion(DELETE))) return;
    const send = (): Observable<unknown> => this.#service.deleteThirdPartyApp(this.app());
    if (await this.saving.run([send, 'third_party_app_delete_error'])) this.screen.close(true);
  }
}
