import { fill } from '#core/utils/fill';

/** An address outside that the server tells of what happens in the agency. */
export interface Webhook {
  /** Null until the server knows the webhook. */
  db_id: number | null;
  name: string;
  active: boolean;
  url: string;
  /** What it is told of, such as "lead" or "property". */
  entity: string;
  /** "create", "update" or "delete". */
  event: string;
}

export const webhookEntities = ['contact', 'lead', 'property', 'deal', 'lease', 'invoice'] as const;
export const webhookEvents = ['create', 'update', 'delete'] as const;

export function fillWebhook(webhook: Partial<Webhook> = {}): Webhook {
  return fill<Webhook>({ db_id: null, name: '', active: true, url: '', entity: 'lead', event: 'create' }, webhook);
}

/** Gives the nameless ones names by their order: "Webhook 01", "Webhook 02". */
export function withWebhookNames(webhooks: readonly Webhook[]): Webhook[] {
  let nameless = 0;
  return webhooks.map((webhook) => (webhook.name ? webhook : { ...webhook, name: `Webhook 0${++nameless}` }));
}
