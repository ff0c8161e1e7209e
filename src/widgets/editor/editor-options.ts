import type { Observable } from 'rxjs';

/** Stores a picture and gives its public address. */
export type PictureUpload = (picture: File) => Observable<string>;

/**
 * Somebody who can be mentioned. In the text a mention is
 * `<span data-type="mention" class="user-name-badge" data-id="…" data-label="Ana Lima">@Ana Lima</span>`.
 */
export interface Mentionable {
  id: string;
  name: string;
  image?: string | null;
  inactive?: boolean;
}

/** A mention that is being typed. */
export interface MentionQuery {
  /** What follows the at sign. */
  text: string;
  place: DOMRect | null;
  pick: (person: Mentionable) => void;
}
