import { escapeHtml } from '#core/markup/escape-html';
import { byName, type UserEntry } from '#core/user/users.service';
import type { Deal } from '#deals/deal';
import type { Mentionable } from '#widgets/editor/editor-options';
import type { TimelineLink } from '../timeline-item';
import type { MentionedUser, TimelineNote } from '../timeline-note';

export type NoteText = Pick<TimelineNote, 'content' | 'users_mentioned'>;

const TOKEN = '@user:';

export function linkToDeal(deal: Pick<Deal, 'db_id' | 'db_key' | 'title'> | undefined): TimelineLink | undefined {
  const link_id = deal?.db_key || deal?.db_id;
  return link_id ? { link_id: String(link_id), title: deal.title, type: 'Deal' } : undefined;
}

/** All users except invited ones: first the active ones, sorted by name. */
export function mentionable(users: readonly UserEntry[]): Mentionable[] {
  return byName(users.filter(({ status }) => status !== 'pending'))
    .map(({ uid, fullname, profile_image_url, active }) => ({
      id: uid,
      name: fullname,
      image: profile_image_url,
      inactive: !active,
    }))
    .sort((one, other) => Number(one.inactive) - Number(other.inactive));
}

/** The note's markup, with each mentioned user replaced by `badge`. */
export function withBadges(
  { content = '', users_mentioned }: Partial<NoteText>,
  badge: (user: MentionedUser) => string,
): string {
  // Longest first, because a uid may begin with another one.
  const users = (users_mentioned ?? []).toSorted((one, other) => other.db_id.length - one.db_id.length);
  const [start = '', ...parts] = content.split(TOKEN);
  return parts.reduce((markup, part) => {
    const user = users.find(({ db_id }) => part.startsWith(db_id));
    return markup + (user ? badge(user) + part.slice(user.db_id.length) : TOKEN + part);
  }, start);
}

/** Converts a stored note for the editor. */
export function toEditor(note: NoteText): string {
  return withBadges(note, ({ db_id, name }) => {
    const [id, label] = [escapeHtml(db_id), escapeHtml(name)];
    return `<span data-type="mention" class="user-name-badge" data-id="${id}" data-label="${label}">@${label}</span>`;
  });
}

/** The user with whose full name the text begins. Undefined if two users have this name. */
function namedIn(text: string, users: readonly MentionedUser[]): MentionedUser | undefined {
  const begins = ({ name }: MentionedUser): boolean =>
    !!name && text.startsWith(name) && !/^[\p{L}\d]/u.test(text.slice(name.length));
  const [longest, next] = users.filter(begins).sort((one, other) => other.name.length - one.name.length);
  return longest?.name === next?.name ? undefined : longest;
}

/** False for a text of blanks and empty lines. */
export const hasWords = (content: string): boolean => /\S/.test(content.replaceAll('<br>', ''));

const badgesIn = (page: ParentNode): HTMLElement[] => [...page.querySelectorAll<HTMLElement>('[data-type=mention]')];

/** The uids of the users mentioned in the editor's value. */
export function mentionedIn(html: string): string[] {
  if (!html.includes('data-type')) return [];
  return badgesIn(new DOMParser().parseFromString(html, 'text/html')).map((badge) => badge.dataset['id'] ?? '');
}

/**
 * Converts the editor's value for storage. Badges are mentions, and so are their names where the user typed them. The
 * mentioned users have the order of `users`.
 */
export function fromEditor(html: string, users: readonly MentionedUser[]): NoteText {
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  const badges = badgesIn(body);
  const picked = users.filter(({ db_id }) => badges.some((badge) => badge.dataset['id'] === db_id));
  const mentioned = new Set<MentionedUser>();
  const writeText = (text: string): string => {
    const [start = '', ...parts] = text.split('@');
    const plain = (part: string): string => part.replace(/[&<>]/g, escapeHtml);
    return parts.reduce((written, part) => {
      const user = namedIn(part, picked);
      if (user) mentioned.add(user);
      return written + (user ? TOKEN + user.db_id + plain(part.slice(user.name.length)) : `@${plain(part)}`);
    }, plain(start));
  };
  const write = (node: Node): string => {
    if (!(node instanceof HTMLElement))
      return node instanceof Text ? writeText(node.data.replaceAll('\u00a0', ' ')) : '';
    if (node.localName === 'br') return node.nextSibling ? '<br>' : '';
    const user = node.dataset['type'] === 'mention' && picked.find(({ db_id }) => db_id === node.dataset['id']);
    if (user) {
      mentioned.add(user);
      return TOKEN + user.db_id;
    }
    const beginsLine = node.matches('div, p') && node.previousSibling;
    return (beginsLine ? '<br>' : '') + [...node.childNodes].map(write).join('');
  };
  return { content: write(body), users_mentioned: picked.filter((user) => mentioned.has(user)) };
}
