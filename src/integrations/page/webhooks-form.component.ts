import { Component, computed, inject, input, type OnInit, signal } from '@angular/core';
import { form, pattern, required } from '@angular/forms/signals';
import { Screen } from '#core/navigation/screen';
import { FormFrameComponent } from '#widgets/forms/form-frame.component';
import { keepTyped } from '#widgets/forms/keep-typed';
import { CopyButtonComponent } from '../copy-button.component';
import { SECTION_PARTS } from '../form/section-parts';
import { fillWebhook, type Webhook, webhookEntities, webhookEvents } from '../webhook';
import { WebhooksService } from '../webhooks.service';
import { SmallForm } from './small-form';

/** One webhook. It closes with true when it was stored or deleted. */
@Component({
  selector: 'webhooks-form',
  imports: [CopyButtonComponent, FormFrameComponent, SECTION_PARTS],
  templateUrl: './webhooks-form.component.html',
  styleUrls: ['../form/section.css', './small-form.css'],
})
export class WebhooksFormComponent implements OnInit {
  readonly webhook = input<Webhook>();
  readonly accountType = input('');
  readonly screen = inject<Screen<boolean>>(Screen);

  readonly #service = inject(WebhooksService);
  protected readonly edited = signal(fillWebhook());
  protected readonly fields = form(this.edited, ({ name, url, entity }) => {
    for (const field of [name, url, entity]) required(field);
    pattern(url, /^\s*https?:\/\/[^\s/]+\S*\s*$/, { message: 'webhook_url_invalid' });
  });
  protected readonly editing = new SmallForm(this.fields, 'webhook-form');
  /** Agencies of the type "saas" have neither properties nor leases. */
  protected readonly entities = computed(() =>
    webhookEntities.filter((entity) => this.accountType() !== 'saas' || !['property', 'lease'].includes(entity)),
  );
  protected readonly events = webhookEvents.map((event) => ({ event, name: `webhook_on_${event}` }));

  constructor() {
    keepTyped({ isChanged: this.editing.isChanged, isSaving: this.editing.working });
  }

  ngOnInit(): void {
    this.editing.start(fillWebhook(this.webhook()));
  }

  protected async submitForm(): Promise<void> {
    const webhook = { ...this.edited(), url: this.edited().url.trim() };
    const saved = await this.editing.save<unknown>(
      () => (webhook.db_id ? this.#service.updateWebhook(webhook) : this.#service.createWebhook(webhook)),
      'webhook_save_error',
    );
    if (saved) this.screen.close(true);
  }

  protected async deleteWebhook(): Promise<void> {
    const question = { title: 'delete_webhook', message: 'webhook_delete_question' };
    if (await this.editing.delete(question, () => this.#service.deleteWebhook(this.edited()), 'webhook_delete_error'))
      this.screen.close(true);
  }
}
