import type { Observable } from 'rxjs';

/** Stores a picture and emits its public address. */
export type PictureUpload = (picture: File) => Observable<string>;

/**
 * A person who can be mentioned. The HTML of a mention is
 * `<span data-type="mention" class="user-name-badge" data-id="…" data-label="Ana Lima">@Ana Lima</span>`.
 */
export interface Mentionable {
  id: string;
  name: string;
  image?: string | null;
  inactive?: boolean;
}

export interface MentionQuery {
  /** The text after the at sign. */
  text: string;
  place: DOMRect | null;
  pick: (person: Mentionable) => void;
}
