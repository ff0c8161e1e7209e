import { fill } from '#core/utils/fill';

/** An external address that the server calls when records of the agency change. */
export interface Webhook {
  /** Null until the webhook is stored. */
  db_id: number | null;
  name: string;
  active: boolean;
  url: string;
  /** The kind of record, such as "lead" or "property". */
  entity: string;
  event: (typeof webhookEvents)[number] | (string & {});
}

export const webhookEntities = ['contact', 'lead', 'property', 'deal', 'lease', 'invoice'] as const;
export const webhookEvents = ['create', 'update', 'delete'] as const;

export function fillWebhook(webhook: Partial<Webhook> = {}): Webhook {
  return fill<Webhook>({ db_id: null, name: '', active: true, url: '', entity: 'lead', event: 'create' }, webhook);
}

/** Numbers webhooks without a name: "Webhook 01", "Webhook 02". */
export function withWebhookNames(webhooks: readonly Webhook[]): Webhook[] {
  let nameless = 0;
  return webhooks.map((webhook) => (webhook.name ? webhook : { ...webhook, name: `Webhook 0${++nameless}` }));
}
