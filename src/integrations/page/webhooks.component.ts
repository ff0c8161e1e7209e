/*
 * Shows the agency's webhooks as tiles, with a button for adding one. Both a tile and the button
 * open the same form, the button without a webhook. When the form closes with a truthy result the
 * list is read again, which is how a stored or deleted webhook reaches the tiles. The add button
 * stays hidden during the first reading, but appears if that reading fails.
 */
import { Component, inject, input } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { map } from 'rxjs';
import { MEDIUM_FORM } from '#core/navigation/modal-sizes';
import { Navigation } from '#core/navigation/navigation.service';
import { KeptReading } from '#core/requests/reading';
import { ReadingNoteComponent } from '#widgets/display/reading-note.component';
import { type Webhook, withWebhookNames } from '../webhook';
import { WebhooksService } from '../webhooks.service';
import { IntegrationTileComponent } from './integration-tile.component';

/** The addresses that are called when records of the agency change. */
@Component({
  selector: 'webhooks',
  imports: [IntegrationTileComponent, ReadingNoteComponent, TranslatePipe],
  template: `
    @if (!webhooks.value()) {
      <reading-note [failure]="webhooks.failureText()" (again)="webhooks.again()" />
    }
    @if (webhooks.value() || webhooks.failureText()) {
      <div class="tiles">
        @for (webhook of webhooks.value(); track webhook.db_id) {
          <button
            integrationTile
            image="assets/icon/webhooks.svg"
            [heading]="webhook.name"
            [state]="webhook.active ? '' : 'inactive'"
            (click)="webHooksForm(webhook)"
          >
            {{ webhook.entity | translate }} · {{ 'webhook_on_' + webhook.event | translate }}
          </button>
        }
        <button type="button" class="add" (click)="webHooksForm()">
          <i class="icon" aria-hidden="true">add</i>{{ 'add_new_webhook' | translate }}
        </button>
      </div>
    }
  `,
  styleUrl: './tiles.css',
})
export class WebhooksComponent {
  readonly accountType = input('');

  readonly #service = inject(WebhooksService);
  readonly #navigation = inject(Navigation);
  /**
   * Takes a function rather than an Observable, so that again() can start a fresh request. Names
   * are numbered after every reading, before the tiles or the form see them.
   */
  protected readonly webhooks = new KeptReading(
    () => this.#service.getWebhooksList().pipe(map(withWebhookNames)),
    'webhook_get_error',
  );

  protected async webHooksForm(webhook?: Webhook): Promise<void> {
    // The style must come after the spread, or the one from MEDIUM_FORM would replace it.
    const options = { ...MEDIUM_FORM, style: `integration-form-modal ${MEDIUM_FORM.style}` };
    if (await this.#navigation.openModal('webhooks-form', { webhook, accountType: this.accountType() }, options))
      void this.webhooks.again();
  }
}
