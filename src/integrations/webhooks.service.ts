/*
 * Reads, creates, changes and deletes webhooks over HTTP. Reading and creating share the
 * collection's path, while changing and deleting address one webhook by its db_id, which must be
 * set by then.
 */
import { inject, Injectable } from '@angular/core';
import { map, type Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { RequestService } from '#core/requests/request.service';
import type { Webhook } from './webhook';

@Injectable({ providedIn: 'root' })
export class WebhooksService {
  readonly #requests = inject(RequestService);
  readonly #api = inject(ApiUrlService);

  getWebhooksList(): Observable<Webhook[]> {
    return this.#requests.read<Webhook[]>(`${this.#api.apiUrl()}/webhooks`);
  }

  /**
   * Takes db_id out of the body: it is still null here, and the answer brings the new one.
   */
  createWebhook({ db_id: _, ...webhook }: Webhook): Observable<{ db_id: number }> {
    return this.#requests.new_post(`${this.#api.apiUrl()}/webhooks`, JSON.stringify(webhook));
  }

  updateWebhook(webhook: Webhook): Observable<true> {
    return this.#requests.new_post(this.#one(webhook), JSON.stringify(webhook)).pipe(map(() => true));
  }

  deleteWebhook(webhook: Webhook): Observable<true> {
    return this.#requests.new_delete(this.#one(webhook), '', true, JSON.stringify(webhook)).pipe(map(() => true));
  }

  #one(webhook: Webhook): string {
    return `${this.#api.apiUrl()}/webhook/${webhook.db_id}`;
  }
}
