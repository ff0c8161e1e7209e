/*
 * Moves a user's records to a colleague, area by area. Each area registers a function that does
 * the moving, and `handOver` runs them all and collects their counts. It also stores who took
 * over, which `successorOf` later follows to find the person now responsible. The admin route
 * checks both users, then moves, logs and notifies within one transaction. Deleting an invited
 * user calls `handOver` directly, without the log entry or the notifications.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import { contactRecords } from '#local/contacts/contact-records';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { Hook } from '#local/store/hook';
import { logUser } from '#local/timeline/user-logs';
import { accountIn, languageOf, staffOf } from './user-records.ts';

export interface HandOver {
  database: string;
  /** Uids. */
  from: string;
  /**
   * Also a uid. `handOver` doesn't check it, so callers must make sure that it names a suitable
   * user.
   */
  to: string;
  /** Includes finished records, not only open ones. */
  everything: boolean;
}

/** Gives the area's records to the other user and returns their number. */
export type HandsOver = (change: HandOver) => number;

const areas = new Hook<Map<string, HandsOver>>();

/** Areas whose records belong to users register here how to hand them over. */
export function registerHandOverStep(services: Pick<Services, 'db'>, area: string, give: HandsOver): void {
  // The first area creates the map. Registering an area again replaces its function.
  areas.set(services, (areas.get(services) ?? new Map<string, HandsOver>()).set(area, give));
}

/** Gives a user's records to another user. Returns how many each area has given. */
export function handOver(services: Pick<Services, 'db' | 'documents'>, change: HandOver): Record<string, number> {
  // The key holds one successor per user and agency, so a later transfer replaces the earlier one.
  // It is stored even if no area has anything to give.
  services.documents.set('successors', `${change.database}:${change.from}`, { to: change.to });
  // Areas run in the order of registration. The result looks like `{ contacts: 12, deals: 3 }`,
  // and is empty if no area has registered.
  return Object.fromEntries([...(areas.get(services) ?? [])].map(([area, give]) => [area, give(change)]));
}

/** The user, or the colleague who took over their records when they left. Restored records go to them. */
export function successorOf(
  services: Pick<Services, 'documents'>,
  database: string,
  uid: string,
  passed: readonly string[] = [],
): string {
  const profile = services.documents.get<UserProfile>('usersProfile', uid);
  if (profile && accountIn(profile, database)?.active) return uid;
  const { to } = services.documents.get<{ to: string }>('successors', `${database}:${uid}`) ?? {};
  // Follows the chain: if Ana passed to Bia and Bia, now inactive too, passed to Caio, the result
  // is Caio. `passed` holds the uids already visited, so two inactive users who name each other
  // don't cause endless recursion. Where the chain ends, the last uid reached is returned, even if
  // that user is inactive.
  return to && !passed.includes(to) ? successorOf(services, database, to, [...passed, uid]) : uid;
}

interface Transfer {
  user_from?: string;
  user_to?: string;
  migration_type?: boolean;
}

/** Hands over the contacts that the user manages, and their access to shared ones. */
function giveContacts(services: Services): HandsOver {
  const contacts = contactRecords(services);
  return ({ database, from, to }) => {
    const managed = contacts.all(database, { manager: from });
    for (const contact of managed)
      contacts.update(database, contact.db_id, { manager: to, shared: contact.shared.filter((uid) => uid !== to) });
    // The set removes the duplicate that arises when the receiver already had access: `['ana',
    // 'bia']` with Ana passing to Bia becomes `['bia']`.
    for (const { db_id, shared } of contacts.all(database, { shared: { has: from } }))
      contacts.update(database, db_id, { shared: [...new Set(shared.map((uid) => (uid === from ? to : uid)))] });
    // Counts managed contacts only. Those that were merely shared change without being counted.
    return managed.length;
  };
}

/** What a notification calls the records of each area. */
const WORDS: Record<'pt' | 'en', Record<string, [one: string, many: string]>> = {
  pt: {
    contacts: ['contato', 'contatos'],
    deals: ['negócio', 'negócios'],
    calendar: ['compromisso', 'compromissos'],
    properties: ['imóvel', 'imóveis'],
    documents: ['documento', 'documentos'],
    analyses: ['análise de crédito', 'análises de crédito'],
    reports: ['relatório', 'relatórios'],
  },
  en: {
    contacts: ['contact', 'contacts'],
    deals: ['deal', 'deals'],
    calendar: ['appointment', 'appointments'],
    properties: ['property', 'properties'],
    documents: ['document', 'documents'],
    analyses: ['credit analysis', 'credit analyses'],
    reports: ['report', 'reports'],
  },
};

/** Notifies both users of a transfer with one message each, unless they made it themselves. */
function tellOfTransfer(
  services: Services,
  database: string,
  moved: Record<string, number>,
  { from, to, by }: { from: UserProfile; to: UserProfile; by: string },
): void {
  const tell = (reader: UserProfile, title: string, other: UserProfile): void => {
    // The language is the reader's, so the two messages of one transfer can differ. Anything but
    // English falls back to Portuguese.
    const words = WORDS[languageOf(services, database, reader.uid).startsWith('en') ? 'en' : 'pt'];
    // `{ contacts: 1, deals: 3 }` becomes "1 contact, 3 deals". Areas that gave nothing, or that
    // have no entry in `WORDS`, are left out.
    const records = Object.entries(words).flatMap(([area, [one, many]]) =>
      moved[area] ? `${moved[area]} ${moved[area] === 1 ? one : many}` : [],
    );
    // A transfer that moved nothing nameable sends no message, nor does a reader who is inactive
    // in this agency get one.
    if (!records.length || reader.uid === by || !accountIn(reader, database)?.active) return;
    notify(services, database, reader.uid, {
      type: 'system',
      title,
      description: escapeHtml(`${other.fullname}\n${records.join(', ')}`),
    });
  };
  tell(to, 'records_received', from);
  tell(from, 'records_passed_on', to);
}

export function registerHandOver(services: Services): void {
  const { api, db, documents } = services;
  registerHandOverStep(services, 'contacts', giveContacts(services));
  api.post<Transfer>('/user/migration-data', { admin: true }, ({ database, user, body }) => {
    const { user_from: from = '', user_to: to = '', migration_type } = body;
    const profile = (uid: string): UserProfile =>
      documents.get<UserProfile>('usersProfile', uid) ?? refuse(404, 'user_not_found');
    // The giver needs only an account in this agency, active or not, so the records of someone who
    // has left can still be moved. The receiver must also be on the staff list.
    if (!accountIn(profile(from), database) || !accountIn(profile(to), database)) refuse(404, 'user_not_found');
    if (from === to) refuse(400, 'Users must be different');
    if (!staffOf(services, database).some(({ uid }) => uid === to)) refuse(400, 'User is inactive');
    // One transaction, so a failure in one area doesn't leave the records split between the two
    // users.
    return db.transaction(() => {
      const moved = handOver(services, { database, from, to, everything: migration_type === true });
      const details = { title: `${profile(from).fullname} → ${profile(to).fullname}` };
      // Logged for the admin who made the transfer, not for the giver or the receiver.
      logUser(services, database, user.uid, { log_type: 'user_migration', action: 'create', details });
      tellOfTransfer(services, database, moved, { from: profile(from), to: profile(to), by: user.uid });
      return { moved };
    });
  });
}
