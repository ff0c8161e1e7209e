/*
 * Lets administrators list, create, change and delete the webhooks of their agency. Creating and
 * changing go through the same check, so a stored webhook has passed it either way.
 */
import type { Webhook } from '#integrations/webhook';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { openOnce } from '#local/store/open-once';

type StoredWebhook = Stored & Omit<Webhook, 'db_id'>;

export const webhooks = openOnce<StoredWebhook>({ name: 'webhook' });

export function registerWebhooks(services: Services): void {
  const { api } = services;
  const records = webhooks(services);
  // Missing fields get defaults, so an update replaces all fields: a name left out becomes empty,
  // and a state left out becomes active.
  const checked = ({
    name = '',
    active = true,
    url = '',
    entity = '',
    event = '',
  }: Partial<Webhook>): Omit<Webhook, 'db_id'> => {
    // Needs http or https and at least one character of a host. Entity and event must be given,
    // but their values aren't compared with a list.
    if (!/^https?:\/\/[^\s/]+/.test(url) || !entity || !event) refuse(400, 'Invalid webhook');
    return { name: name.trim(), active, url, entity, event };
  };

  api.get('/webhooks', { admin: true }, ({ database }) => records.all(database));
  api.post<Partial<Webhook>>('/webhooks', { admin: true }, ({ database, body }) => ({
    db_id: records.insert(database, checked(body)).db_id,
  }));
  api.post<Partial<Webhook>>('/webhook/:id', { admin: true }, ({ database, params, body }) => {
    if (!records.update(database, params['id']!, checked(body))) refuse(404, 'Not found');
    return {};
  });
  api.delete('/webhook/:id', { admin: true }, ({ database, params }) => {
    if (!records.remove(database, params['id']!)) refuse(404, 'Not found');
    return {};
  });
}
