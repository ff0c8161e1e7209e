import { describe, expect, it } from 'vitest';
import type { Email } from '../email';
import { addressees, getForwardText, prepareSubject } from './mail-answers';

const received = {
  label: ['INBOX'],
  email_status: 'received',
  received_from: ['bia@x.br'],
  received_from_name: ['<b>Bia'],
  delivered_to: ['Ana@x.br', 'caio@x.br'],
  cc: ['davi@x.br', 'bia@x.br'],
  subject: 'Casa',
  body: '<p onclick="x()">Oi</p><script>x()</script>',
} as Email;
const sent = {
  ...received,
  label: ['archived'],
  email_status: 'sent',
  received_from: ['ana@x.br'],
  delivered_to: ['bia@x.br', 'caio@x.br'],
} as Email;

describe('an answer', () => {
  it.each([
    [received, 'reply', { to: ['bia@x.br'] }],
    [received, 'reply_all', { to: ['bia@x.br'], cc: ['caio@x.br', 'davi@x.br'] }],
    [received, 'forward', {}],
    [sent, 'reply', { to: ['bia@x.br'] }],
    [sent, 'reply_all', { to: ['bia@x.br', 'caio@x.br'], cc: ['davi@x.br'] }],
  ] as const)('goes to the right people (%#)', (email, type, expected) => {
    expect(addressees(email, type, 'ana@x.br')).toEqual(expected);
  });

  it('adds the prefix to a subject only once', () => {
    expect(prepareSubject('RE: Casa', 'reply')).toBe('RE: Casa');
    expect(prepareSubject('Re: Casa', 'forward')).toBe('Fwd: Re: Casa');
  });

  it('removes scripts from quoted text', () => {
    // `<b>` comes from the sender's name, which must be escaped, and the other two from the body.
    // The `<br>` of the quoted text doesn't match `<b>`.
    expect(getForwardText(received, '')).not.toMatch(/<b>|script|onclick/);
  });
});
