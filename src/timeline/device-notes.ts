import { isPending, type OfflineDocument } from '#core/offline/offline-document';
import type { TimelineItem } from './timeline-item';
import type { NoteChanges, TimelineNote } from './timeline-note';

/** A note that the installed app stores until its upload. Only `details` are uploaded, so they repeat the key. */
export interface DeviceNote extends OfflineDocument {
  details: TimelineNote & { _id: string };
  /** The edited fields of a note that was uploaded before. Only these are uploaded. */
  told?: NoteChanges;
  created_at: string;
  author: string;
}

/** Shows uploaded notes from the device for this time, because a reply of the server may not contain them yet. */
const FRESH = 60_000;

export function isFresh({ last_updated_at }: Pick<OfflineDocument, 'last_updated_at'>, now: number): boolean {
  return now - last_updated_at < FRESH;
}

/** Marks refused notes. Also set to false, because a cached history may still mark a note that was corrected. */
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

/** Applies the notes that aren't uploaded yet to the first page of a history. */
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
  // Notes that the server has, and that aren't in this page, are on later pages.
  const added = notes.filter(
    (note) =>
      !listed.has(note) && (note.action === 'OK' ? isFresh(note, now) : note.action !== 'DELETE' && note.db_id === '0'),
  );
  return [...added.sort((a, b) => b.created_at.localeCompare(a.created_at)).map(toItem), ...shown];
}
