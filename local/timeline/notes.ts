/*
 * Writes, changes and deletes the notes in the histories of records. The parent record is looked
 * up with the caller's rights before an entry is touched, and each action is logged for the user.
 * New and changed notes pass through `noteOf`, which reduces the content to text with `<br>` and
 * checks the linked deal, and then through `tellMentioned`, which notifies users. The names of
 * mentioned users who can't open the record go back to the caller.
 */
import { escapeHtml } from '#core/markup/escape-html';
import type { UserProfile } from '#core/user/user-profile';
import type { AccessLevel } from '#core/user/user-rules';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { accountIn, rulesIn } from '#local/users/user-records';
import type { NewNotification } from '#notifications/notification';
import type { TimelineNote } from '#timeline/timeline-note';
import { type HistoryEntry, historyRecords, noteIn, type StoredEntry, tellHistory } from './history.ts';
import { parentOf, requireParent, type ParentRecord } from './timeline-parents.ts';
import { logUser } from './user-logs.ts';

/** Notes from the installed app have the key that they have on the device. */
type SentNote = Partial<TimelineNote> & { _id?: string };
/**
 * Rights depend on these three fields only, which lets `tellMentioned` put together a caller for a
 * user who made no request.
 */
type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

interface WrittenNote {
  entry: StoredEntry;
  /** The names of mentioned users who may not open the note's record. */
  untold: string[];
}

/**
 * Read access to the parent is enough to write a note on it. The entry, its log and the
 * notifications share one transaction, so they are stored together or not at all.
 */
export function writeNote(services: Services, call: Caller, sent: SentNote): WrittenNote {
  const { database, user } = call;
  // A device sends a note again if it got no reply.
  const client_id = sent._id && `${user.uid}:${sent._id}`;
  // The uid is part of the key, so equal `_id`s from two users don't collide. Without an `_id`
  // there is no search, because entries without a key all have '' in that column.
  const [known] = client_id ? historyRecords(services).all(database, { client_id }) : [];
  // Return before logging and notifying, or each repetition would do both again. The first version
  // of the text stays.
  if (known) return { entry: known, untold: [] };
  const parent = requireParent(services, call, sent.parent_type ?? '', sent.parent_id ?? '', 'read');
  return services.db.transaction(() => {
    const entry = tellHistory(services, database, {
      ...noteOf(services, call, parent, sent),
      by: user.uid,
      ...(client_id && { client_id }),
    });
    log(services, call, entry, parent, 'create');
    return { entry, untold: tellMentioned(services, call, parent, entry, []) };
  });
}

/**
 * Fields that `sent` leaves out keep their stored values, so sending only `content` preserves the
 * mentions and the deal. Rights are checked against the stored entry, before `sent` is merged into
 * it.
 */
export function changeNote(services: Services, call: Caller, before: StoredEntry, sent: SentNote): string[] {
  const { database } = call;
  const parent = requireOwn(services, call, before);
  const { of, ...note } = noteOf(services, call, parent, { ...before.details, ...sent }, before.links?.link_id);
  return services.db.transaction(() => {
    // `tellHistory` joins kind and id itself, but `update` takes the stored form: property 12 with
    // deal 7 gives 'property:12' and 'deal:7'.
    const places = of.map(([kind, id]) => `${kind}:${id}`);
    // `noteOf` omits `links` if there is no deal. The undefined before the spread therefore clears
    // the old link, while a new one overrides it. The author and the time aren't in `note`, so
    // they aren't touched.
    const after = historyRecords(services).update(database, before.db_id, {
      links: undefined,
      ...note,
      of: places,
    } as Partial<StoredEntry>)!;
    log(services, call, after, parent, 'update');
    // Users mentioned before the change aren't notified a second time.
    return tellMentioned(services, call, parent, after, mentionedIn(before));
  });
}

export function deleteNote(services: Services, call: Caller, entry: StoredEntry): void {
  const parent = requireOwn(services, call, entry);
  historyRecords(services).remove(call.database, entry.db_id);
  // The log takes its details from the entry in memory, so the text of the deleted note is still
  // recorded.
  log(services, call, entry, parent, 'delete');
}

/** Users may change their own notes, and all notes of records that they may change. */
const levelFor = ({ user }: Caller, { by }: StoredEntry): AccessLevel => (by === user.uid ? 'read' : 'read_write');

/**
 * Applies the rule of `requireOwn`, but answers false instead of refusing.
 */
export function mayChangeNote(services: Services, call: Caller, entry: StoredEntry): boolean {
  if (entry.type !== 'note') return false;
  const { parent_type, parent_id } = noteIn(entry);
  return allows(parentOf(services, call, parent_type, parent_id)?.level, levelFor(call, entry));
}

/**
 * Even authors need read access to the parent, so they can't change their old notes on a record
 * that is now closed to them.
 */
function requireOwn(services: Services, call: Caller, entry: StoredEntry): ParentRecord {
  if (entry.type !== 'note') refuse(400, 'Only notes can be changed');
  const { parent_type, parent_id } = noteIn(entry);
  return requireParent(services, call, parent_type, parent_id, levelFor(call, entry));
}

/** Removes all markup except line breaks, and escapes the rest. */
export const plainMarkup = (content: string): string =>
  content
    .replace(/<br\b[^>]*>/gi, '<br>')
    .replace(/<(?!br>)[/!]?[a-z][^>]*>?/gi, '')
    .replace(/<(?!br>)/g, '&lt;');

/**
 * Copies only known fields, so additional ones that a client sends aren't stored.
 */
function noteOf(
  services: Services,
  call: Caller,
  parent: ParentRecord,
  { parent_type = '', content = '', users_mentioned = [], links_timeline = [] }: SentNote,
  linked?: string,
): HistoryEntry {
  const [given] = links_timeline;
  // Only the first link counts, and only its id is used. The title comes from the deal itself.
  const deal = given?.link_id ? parentOf(services, call, 'deal', given.link_id) : undefined;
  // Keep the note's present deal even if this user may not open it.
  const isOffered = deal && (deal.db_id === linked || allows(deal.level, 'read'));
  // A deal that is missing or closed to the user is dropped without an error, and the note is
  // kept.
  const link = isOffered ? { type: 'Deal', link_id: deal.db_id, title: deal.title } : undefined;
  const note: TimelineNote = {
    parent_id: parent.db_id,
    parent_type: parent_type || parent.kind,
    links_timeline: link ? [link] : [],
    type: 'note',
    content: plainMarkup(content),
    users_mentioned: users_mentioned.map(({ name, db_id, nickname }) => ({ name, db_id, nickname })),
  };
  // A note with a deal shows in two histories, the parent's and the deal's. If the parent is a
  // deal, no second place is added.
  return {
    of: [
      [parent.kind, parent.db_id],
      ...(deal && link && parent.kind !== 'deal' ? [['deal', deal.db_id] as ['deal', string]] : []),
    ],
    type: 'note',
    details: { ...note },
    ...(link && { links: link }),
  };
}

const mentionedIn = (entry: StoredEntry): string[] => noteIn(entry).users_mentioned.map((user) => user.db_id);

function log(
  services: Services,
  { database, user }: Caller,
  entry: StoredEntry,
  parent: ParentRecord,
  action: string,
): void {
  // `title` and `db_key` come after the spread, so they win over details of the same name.
  const details = { ...entry.details, title: parent.title, db_key: String(entry.db_id) };
  logUser(services, database, user.uid, {
    log_type: 'note',
    action,
    details,
    ...(entry.links && { links: entry.links }),
  });
}

/** Notifies newly mentioned users. Returns the names of those who may not open the note's record. */
function tellMentioned(
  services: Services,
  { database, user }: Caller,
  parent: ParentRecord,
  entry: StoredEntry,
  before: readonly string[],
): string[] {
  const { content, users_mentioned } = noteIn(entry);
  const text = users_mentioned.reduce(
    (shown, { db_id, name }) => shown.replaceAll(`@user:${db_id}`, `<b>@${escapeHtml(name)}</b>`),
    content,
  );
  const untold: string[] = [];
  for (const { db_id: uid, name } of users_mentioned) {
    const profile = services.documents.get<UserProfile>('usersProfile', uid);
    // Authors who mention themselves, users mentioned before, unknown uids and inactive accounts
    // are skipped silently; they don't count as untold.
    if (uid === user.uid || before.includes(uid) || !profile || !accountIn(profile, database)?.active) continue;
    // The right to read is judged with the recipient's own rules, since the author's say nothing
    // about it.
    const reader = { database, user: profile, rules: rulesIn(services, profile, database) };
    if (!allows(parentOf(services, reader, parent.kind, parent.db_id)?.level, 'read')) {
      untold.push(name);
      continue;
    }
    notify(services, database, uid, {
      type: 'system',
      title: 'note_mentions_you',
      description: `${escapeHtml(user.fullname)}: ${text}`,
      ...targetOf(parent),
    });
  }
  return untold;
}

/** The record that a notification opens. */
export function targetOf({
  kind,
  db_id,
  code,
}: Pick<ParentRecord, 'kind' | 'db_id' | 'code'>): Pick<NewNotification, 'action' | 'link'> {
  if (kind === 'lead') return { action: 'open_note_lead', link: { type: 'Lead', db_id, code } };
  if (kind === 'property') return { action: 'open_note_property', link: { type: 'Property', db_id, code } };
  if (kind === 'deal') return { action: 'open_deal', link: { type: 'Deal', db_id, db_key: db_id } };
  if (kind === 'lease') return { action: 'open_lease', link: { type: 'Lease', lease_code: code } };
  if (kind === 'contract') return { action: 'open_contract', link: { type: 'Contract', code } };
  // Of the kinds in `HistoryParent`, only 'person' and 'organization' get this far. A new kind
  // would open as an organization unless it gets its own line above.
  return { action: 'open_contact', link: { type: kind === 'person' ? 'Person' : 'Organization', db_id, code } };
}
