import type { ReadEntry } from '../entries/entry-pages';
import type { EntryDetails } from '../entry-details';
import type { TimelineFilter } from '../timeline-item';
import type { UserLog } from '../user-log';

export type Log = Omit<UserLog, 'details'> & { details: EntryDetails };

export const logFilters: readonly TimelineFilter[] = Object.entries({
  all: 'all',
  property: 'property',
  deal: 'deal',
  pipeline_group: 'pipeline_group',
  contact: 'contact',
  text_template: 'text-template',
  filter_item_user_migration: 'user_migration',
  visits: 'visit',
  tasks: 'task',
  lease: 'lease',
  lead: 'lead',
  deal_rotation: 'deal_rotation',
  documents: 'document',
  user: 'user',
  filter_item_mail_config: 'mail_config',
  advert: 'advert',
  network: 'network',
  media_source: 'media_source',
  mail: 'mail',
  integrations: 'integration',
  neighborhood: 'neighborhood',
  user_item_logind: 'login',
  user_item_logoutd: 'logout',
}).map(([name, type]) => ({ name, type }));

/** Removes the keys of deleted records, so that their entries open nothing. */
const NO_KEYS: EntryDetails = { db_key: '', calendar_id: '', code: '', lease_code: '' };

/** Logs have no keys, so the key is built from their content, with a number for equal ones. */
export function logEntries(logs: readonly UserLog[]): ReadEntry<Log>[] {
  const turns = new Map<string, number>();
  return logs.map((log: Log) => {
    const { created_at: at, type, action, details, links } = log;
    // E-mails differ in their other details, too, and their text would make the key long.
    const said = JSON.stringify([at, type, action, { ...details, email_body: undefined }, links]);
    turns.set(said, (turns.get(said) ?? 0) + 1);
    const entry = action === 'delete' ? { ...log, details: { ...details, ...NO_KEYS } } : log;
    return { entry, at, key: `${said},${turns.get(said)}` };
  });
}
