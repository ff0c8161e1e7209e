import { escapeHtml } from '#core/markup/escape-html';
import { notify } from '#local/notifications/notifications';
import type { Services } from '#local/services';
import { whoIsThere } from '#local/users/user-records';
import { passesOnActivities } from './deal-hooks.ts';
import type { StoredDeal } from './deal-records.ts';
import { passOnReserves } from './reserves/reserve-changes.ts';

/**
 * Call it after a deal was given to another user. Its open reserves, proposals and planned activities go with it, and
 * both users are notified. `by` is the uid of the user who gave it, or empty for a rotation.
 */
export function passOn(services: Services, database: string, deal: StoredDeal, from: string, by = ''): void {
  const { db_id, title, user: to } = deal;
  const description = escapeHtml(title);
  if (to && to !== by)
    notify(services, database, to, {
      type: 'system',
      action: 'open_deal',
      title: 'deal_received',
      description,
      link: { type: 'Deal', db_id, db_key: String(db_id) },
    });
  if (!from || from === to) return;
  if (from !== by && whoIsThere(services, database, [from]) === from)
    notify(services, database, from, { type: 'system', title: 'deal_passed_on', description });
  if (!to) return;
  passOnReserves(services, database, deal, from);
  passesOnActivities.get(services)?.(database, deal, from);
}
