/*
 * Works out what an answer starts with: its recipients, its subject and the quoted original. The
 * functions share no state, and names, addresses and subjects are escaped before they go into
 * HTML.
 */
import { cleanMarkup } from '#core/markup/clean-markup';
import { escapeHtml } from '#core/markup/escape-html';
import type { DraftStart } from '../compose/mail-draft';
import { type Email, isSent } from '../email';
import { addressList, hasAddress } from '../inputs/recipient';

export type AnswerType = 'reply' | 'reply_all' | 'forward';

/** The recipients of an answer, each once and without the user's own address. */
export function addressees(email: Email, type: AnswerType, own: string): Pick<DraftStart, 'to' | 'cc'> {
  if (type === 'forward') return {};
  // An answer to a sent e-mail goes to its recipients, not back to the user.
  const to = isSent(email) ? email.delivered_to : email.received_from;
  if (type === 'reply') return { to: to.slice(0, 1) };
  return { to, cc: addressList(email.delivered_to, email.cc).filter((one) => !hasAddress([own, ...to], one)) };
}

export function prepareSubject(subject: string, type: AnswerType): string {
  // Replies and forwards know different prefixes, so a forwarded `Re: Casa` becomes `Fwd: Re:
  // Casa`, while `Enc: Casa` stays as it is.
  const [prefix, known] = type === 'forward' ? ['Fwd', /^(fwd?|enc):/i] : ['Re', /^res?:/i];
  // An empty subject gives `Re:` without a space at its end.
  return known.test(subject) ? subject : `${prefix}: ${subject}`.trim();
}

export function getForwardText(email: Email, date: string): string {
  const address = email.received_from[0] ?? '';
  const lines = [
    '--------- Forwarded message ---------',
    `De: ${escapeHtml(email.received_from_name[0] || address)} <span><</span>${escapeHtml(address)}<span>></span>`,
    `Date: ${date}`,
    `Subject: ${escapeHtml(email.subject)}`,
    `To: ${escapeHtml(email.delivered_to[0] ?? '')}`,
  ];
  return `\n\t\t\t<br><br>${lines.map((line) => `\n\t\t\t<p>${line}</p>`).join('')}\n\t\t${cleanMarkup(email.body)}`;
}

/** The quoted e-mail below a reply. `intro` names its author and date. */
export function getReplyText(email: Email, intro: string): string {
  return `<br><br><p>${escapeHtml(intro)}</p><blockquote>${cleanMarkup(email.body)}</blockquote>`;
}
