/*
 * Holds a copy of a webhook for editing and sends it to the server. Without an input webhook the
 * copy starts from the defaults of fillWebhook, and its null db_id later sends submitForm down the
 * create path instead of the update path. The unchanged original is kept beside the copy: it tells
 * whether anything was edited, and it is the base for merging with the server's state. Saving and
 * deleting both run through FormSaving and close the screen with true only if that run succeeds.
 */
import { Component, computed, inject, input, linkedSignal } from '@angular/core';
import { form, pattern, required } from '@angular/forms/signals';
import { type Observable, switchMap } from 'rxjs';
import { hasProperties } from '#core/agency/has-properties';
import { Dialogs } from '#core/dialogs/dialogs.service';
import { Screen } from '#core/navigation/screen';
import { differ } from '#core/utils/differ';
import { Merging } from '#core/notices/merging.service';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { FormSaving } from '#widgets/forms/form-saving';
import { SaveAttempts } from '#widgets/forms/save-attempts';
import { CopyButtonComponent } from '../copy-button.component';
import { SECTION_PARTS } from '../form/section-parts';
import { fillWebhook, type Webhook, webhookEntities, webhookEvents, withWebhookNames } from '../webhook';
import { WebhooksService } from '../webhooks.service';

const DELETE = { title: 'delete_webhook', message: 'webhook_delete_question' };

/** Edits a webhook. Closes with true after it was stored or deleted. */
@Component({
  selector: 'webhooks-form',
  imports: [CopyButtonComponent, FormFrameComponent, SECTION_PARTS],
  templateUrl: './webhooks-form.component.html',
  styleUrls: ['../form/section.css', './small-form.css'],
})
export class WebhooksFormComponent {
  readonly webhook = input<Webhook>();
  readonly accountType = input('');
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #service = inject(WebhooksService);
  readonly #merging = inject(Merging);
  readonly #dialogs = inject(Dialogs);
  readonly #original = computed(() => fillWebhook(this.webhook()));
  /**
   * Typing writes here and leaves the original alone. A new input webhook replaces the copy, edits
   * included.
   */
  protected readonly edited = linkedSignal(this.#original);
  protected readonly fields = form(this.edited, ({ name, url, entity }) => {
    for (const field of [name, url, entity]) required(field);
    pattern(url, /^\s*https?:\/\/[^\s/]+\S*\s*$/, { message: 'webhook_url_invalid' });
  });
  protected readonly attempts = new SaveAttempts(this.fields, 'webhook-form');
  protected readonly saving = new FormSaving(() => differ(this.edited(), this.#original()));
  /** Agencies of the type "saas" have neither properties nor leases. */
  protected readonly entities = computed(() =>
    webhookEntities.filter((entity) => hasProperties(this.accountType()) || !['property', 'lease'].includes(entity)),
  );
  protected readonly events = webhookEvents.map((event) => ({ event, name: `webhook_on_${event}` }));

  protected async submitForm(): Promise<void> {
    if (!this.attempts.check()) return;
    const webhook = { ...this.edited(), url: this.edited().url.trim() };
    // A function, so that the request is built when the run calls it and not before.
    const send = (): Observable<unknown> =>
      webhook.db_id ? this.#update(webhook) : this.#service.createWebhook(webhook);
    if (await this.saving.run([send, 'webhook_save_error'])) this.screen.close(true);
  }

  /** Webhooks are saved as a whole, so first take over what a colleague has saved. */
  #update(webhook: Webhook): Observable<unknown> {
    return this.#service.getWebhooksList().pipe(
      switchMap((list) => {
        // The form was filled from a list with numbered names, so the fresh list is numbered too.
        // Otherwise a nameless webhook would be "Webhook 01" in the original and empty in the
        // latest state, and look changed. A webhook that is gone from the list is merged as an
        // empty object.
        const latest = withWebhookNames(list).find(({ db_id }) => db_id === webhook.db_id) ?? {};
        return this.#service.updateWebhook(this.#merging.over(webhook, this.#original(), latest));
      }),
    );
  }

  protected async deleteWebhook(): Promise<void> {
    if (!(await this.#dialogs.confirmDeletion(DELETE))) return;
    // Needs a stored webhook, as the request path is built from its db_id.
    const send = (): Observable<unknown> => this.#service.deleteWebhook(this.edited());
    if (await this.saving.run([send, 'webhook_delete_error'])) this.screen.close(true);
  }
}
