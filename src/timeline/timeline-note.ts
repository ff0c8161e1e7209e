import type { TimelineLink } from './timeline-item';

export interface MentionedUser {
  /** The full name. */
  name: string;
  /** The uid that the note's text contains. */
  db_id: string;
  nickname: string;
}

/** A note about a record. */
export interface TimelineNote {
  parent_id: string;
  /** The record's type, such as "person" or "Deal". */
  parent_type: string;
  /** Holds at most one deal. */
  links_timeline: TimelineLink[];
  type: 'note';
  /** Text with "<br>" for line breaks and "@user:" plus a uid for mentions. Other markup isn't allowed. */
  content: string;
  users_mentioned: MentionedUser[];
}

/** The edited fields of a note: the text with its mentions, the deal, or both. */
export type NoteChanges = Partial<Pick<TimelineNote, 'content' | 'users_mentioned' | 'links_timeline'>>;

/** A note in a history. */
export interface NoteDetails extends TimelineNote {
  /** The key for reading the whole entry. */
  db_key: string;
  /** The server has refused the note, so it exists only on this device. */
  refused?: boolean;
}
