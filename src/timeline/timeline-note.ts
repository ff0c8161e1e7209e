import type { TimelineLink } from './timeline-item';

export interface MentionedUser {
  /** The full name. */
  name: string;
  /** The uid, as it stands in the note. */
  db_id: string;
  nickname: string;
}

/** A note about a record, as its editor composes it. */
export interface TimelineNote {
  parent_id: string;
  /** The kind of that record as its screen names it, such as "person" or "Deal". */
  parent_type: string;
  /** A deal, or nothing. */
  links_timeline: TimelineLink[];
  type: 'note';
  /** "<br>" for new lines and no other markup; "@user:" and a uid for somebody who is mentioned. */
  content: string;
  users_mentioned: MentionedUser[];
}

/** What was edited of a note: its text with whom it mentions, its deal, or both. */
export type NoteChanges = Partial<Pick<TimelineNote, 'content' | 'users_mentioned' | 'links_timeline'>>;

/** A note as the history holds it. */
export interface NoteDetails extends TimelineNote {
  /** The whole entry is read by it. */
  db_key: string;
  /** What was written stands on this device alone. */
  refused?: boolean;
}
