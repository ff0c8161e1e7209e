/*
 * Checks which actions the menu offers, and in which order. Each case changes a few fields of a
 * read e-mail in the inbox.
 */
import { expect, it } from 'vitest';
import type { Email } from '../email';
import { menuOf } from './mail-menu';

const received: Partial<Email> = { label: ['INBOX'], email_status: 'received', read: true };

it.each([
  [{}, 'forward unread archived spam delete'],
  [{ read: false, deal: { db_key: '7', title: 'Casa' } }, 'forward archived spam delete unlink_deal'],
  [{ label: ['archived', 'spam'] }, 'forward unread restored delete'],
  [{ label: ['deleted'] }, 'forward unread restored spam'],
  [{ label: ['sent'], email_status: 'sent' }, 'forward unread archived spam'],
  [{ of_others: true, deal: { db_key: '7', title: 'Casa' } }, 'forward'],
] as [Partial<Email>, string][])('offers for %j: %s', (email, offered) => {
  // No contact is passed, so `unlink_contact` is missing even where a deal can be unlinked.
  const entries = menuOf({ ...received, ...email } as Email, null);
  expect(entries.map(({ does }) => does).join(' ')).toBe(offered);
});
