/*
 * Keeps a log of what users did and serves it in pages, newest first. Other modules add entries
 * through `logUser`. The route turns the requested filter into store conditions, reads one page
 * for the user and reduces each row to the fields that clients get.
 */
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import type { Conditions } from '#local/store/conditions';
import { openOnce } from '#local/store/open-once';
import { memberOf, selfOrAdmin } from '#local/users/user-records';
import type { UserLog, UserLogs } from '#timeline/user-log';
import type { HistoryLink } from './history.ts';

export interface StoredLog extends Stored {
  uid: string;
  log_type: string;
  /** "create", "update", "delete", "login" and so on. Translation keys add a "d". */
  action: string;
  /**
   * Stored, but not sent to clients: `toLog` leaves out `device` and `system`.
   */
  device?: string;
  system?: string;
  details?: Record<string, unknown>;
  links?: HistoryLink;
  created_at: string;
}

/**
 * Conditions use these column names, so a filter says `type`, not `log_type`. The order on `uid`
 * and `at` matches the route's query, which picks one user and sorts by time.
 */
const userLogs = openOnce<StoredLog>({
  name: 'user_log',
  columns: {
    uid: (log) => log.uid,
    type: (log) => log.log_type,
    action: (log) => log.action,
    at: (log) => log.created_at,
  },
  orders: [['uid', 'at']],
});

type NewLog = Pick<StoredLog, 'log_type' | 'action'> &
  Partial<Pick<StoredLog, 'details' | 'links' | 'device' | 'system'>> & { at?: string };

/** Adds an entry to a user's log. Don't call it for changes that `keepRevision` stores, because that calls it. */
export function logUser(
  services: Pick<Services, 'db'>,
  database: string,
  uid: string,
  { at = new Date().toISOString(), ...log }: NewLog,
): void {
  // Without a uid nothing is written, and the caller isn't told. `uid` and `created_at` come after
  // the spread, so they win over fields of the same name in the entry.
  if (uid) userLogs(services).insert(database, { ...log, uid, created_at: at });
}

const PAGE = 30;

/** Filters that stand for several types, or for actions of a type. */
const ACTION_TYPES: Readonly<Record<string, Conditions>> = {
  contact: { type: ['person', 'organization', 'contact'] },
  'text-template': { type: ['text-template', 'text_template'] },
  login: { action: 'login' },
  logout: { action: 'logout' },
};

export function registerUserLogs(services: Services): void {
  services.api.get('/user-logs/:uid', {}, (call): UserLogs => {
    selfOrAdmin(call);
    const { uid } = memberOf(services, call);
    const { cursor, action_type: kind = 'all' } = call.query;
    // "contact" matches three types, "login" matches an action, and an unlisted word such as
    // "deal" becomes `{ type: 'deal' }`. `hasOwn` keeps words like "constructor" from finding
    // inherited properties.
    const where =
      kind && kind !== 'all' ? (Object.hasOwn(ACTION_TYPES, kind) ? ACTION_TYPES[kind] : { type: kind }) : {};
    // `uid` comes after the filter, so no filter can replace it.
    const page = userLogs(services).page(call.database, {
      where: { ...where, uid },
      order: ['at'],
      descending: true,
      limit: PAGE,
      ...(cursor && { cursor }),
    });
    return { user_logs: page.rows.map(toLog), cursor: page.cursor };
  });
}

function toLog({ log_type: type, action, created_at, details = {}, links }: StoredLog): UserLog {
  return { type, action, created_at, details, ...(links && { links }) };
}
