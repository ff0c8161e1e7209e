import { isPending, type OfflineDocument } from '#core/offline/offline-document';
import type { TimelineItem } from './timeline-item';
import type { NoteChanges, TimelineNote } from './timeline-note';

/** A note that the installed app keeps until the server has it. The upload sends the details alone, so its key stands there, too. */
export interface DeviceNote extends OfflineDocument {
  details: TimelineNote & { _id: string };
  /** What was edited of a note that the server has: it learns of no more. */
  told?: NoteChanges;
  created_at: string;
  author: string;
}

/** So long the server's answer may still lack a note that it has just taken. */
const FRESH = 60_000;

export function isFresh({ last_updated_at }: Pick<OfflineDocument, 'last_updated_at'>, now: number): boolean {
  return now - last_updated_at < FRESH;
}

/** A note that the server has refused would look like any other. A history that is known from before may still call a corrected one refused. */
const refusalOf = ({ action }: DeviceNote): { refused: boolean } => ({ refused: action === 'ERROR' });

export function toItem(note: DeviceNote): TimelineItem {
  const { _id, db_id, details, created_at, author } = note;
  const [links] = details.links_timeline;
  return {
    db_id,
    _id,
    type: 'note',
    created_at,
    created_by: { name: author },
    details: { ...details, db_key: _id, ...refusalOf(note) },
    ...(links && { links }),
  };
}

/** The first page of a history as the user has left it: with what still waits on the device to go up. */
export function withDeviceNotes(
  history: readonly TimelineItem[],
  notes: readonly DeviceNote[],
  now: number,
): TimelineItem[] {
  const listed = new Set<DeviceNote>();
  const shown = history.flatMap((item) => {
    const note = notes.find(({ _id, db_id }) => _id === item._id || (db_id !== '0' && db_id === item.db_id));
    if (!note) return item;
    listed.add(note);
    if (!isPending(note)) return item;
    if (note.action === 'DELETE') return [];
    return { ...item, details: { ...item.details, ...(note.told ?? note.details), ...refusalOf(note) } };
  });
  // Changes of notes on further pages come with those.
  const added = notes.filter(
    (note) =>
      !listed.has(note) && (note.action === 'OK' ? isFresh(note, now) : note.action !== 'DELETE' && note.db_id === '0'),
  );
  return [...added.sort((a, b) => b.created_at.localeCompare(a.created_at)).map(toItem), ...shown];
}
