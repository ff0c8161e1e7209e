/*
 * Checks how typed text becomes addresses and chips, and how a `MailDraft` keeps its recipients,
 * linked contact, deal, templates and signature in step. Each draft test builds its own draft and
 * changes it through `add` and `remove`, so the order of the calls within a test matters.
 */
import {
  chipsFor,
  readAddresses,
  type Recipient,
  type RecipientKind,
  toRecipient,
  typedRecipient,
} from '../inputs/recipient';
import { newTextTemplate } from '../text-template';
import { MailDraft } from './mail-draft';

/**
 * Three addresses, so that adding her to `to` also fills `cc` with the second and third.
 */
const helena = toRecipient({
  db_id: '1',
  type: 'person',
  name: 'Helena Prado',
  emails: ['h@a.com', 'h@b.com', 'h@c.com'],
});
const caio = toRecipient({ db_id: '2', type: 'lead', name: 'Caio', email: 'c@a.com' });
const deal = { db_key: '7', title: 'Casa' };

/**
 * `contacts` is the field's list after the insertion, the new one last. With others in it, the
 * draft keeps its link.
 */
const add = (draft: MailDraft, kind: RecipientKind, who: Recipient, others: Recipient[] = []): boolean =>
  draft.insertEmail({ contactLastSelected: who, contacts: [...others, who] }, kind);
/**
 * Here `contacts` are those who remain in the field; the first real contact among them can take
 * over the link.
 */
const remove = (draft: MailDraft, kind: RecipientKind, who: Recipient, contacts: Recipient[] = []): boolean =>
  draft.removeEmail({ contactLastSelected: who, contacts }, kind);

// The rows cover a comma within a quoted name, a repeated address in other case, a comma in an
// unquoted name, and text after an address, which voids the whole input.
it.each([
  ['ana@casa.com', ['ana@casa.com']],
  ['"Lima, Ana" <ana@casa.com>; Bia Sá <bia@casa.com>, ANA@casa.com', ['ana@casa.com', 'bia@casa.com']],
  ['eva@casa.com, Prado, Helena <helena@casa.com>', ['eva@casa.com', 'helena@casa.com']],
  ['ana@casa.com bia', []],
  ['', []],
])('reads the addresses of %j', (text, addresses) => expect(readAddresses(text)).toEqual(addresses));

it('shows the addresses of one person as one chip', () => {
  expect(chipsFor(['h@a.com', 'x@a.com', 'H@b.com'], [helena])).toEqual([helena, typedRecipient('x@a.com')]);
});

it('sends to the main address of the first contact, copies their other addresses, and links the contact', () => {
  const draft = new MailDraft({ to: '' });
  expect(add(draft, 'to', helena)).toBe(true);
  expect(add(draft, 'to', caio, [helena])).toBe(false);
  add(draft, 'cc', helena);
  expect(draft.expanded()).toBe(true);
  expect(draft.toSend('(sem assunto)')).toMatchObject({
    subject: '(sem assunto)',
    delivered_to: ['h@a.com', 'c@a.com'],
    delivered_cc: ['h@b.com', 'h@c.com', 'h@a.com'],
    links: [{ type: 'person', link_id: '1' }],
  });
  // The copies must go first. While one of her addresses is left in any list, removing her from
  // `to` wouldn't pass the link on to Caio.
  remove(draft, 'cc', helena);
  remove(draft, 'to', helena, [caio]);
  expect(draft.toSend('')).toMatchObject({ delivered_to: ['c@a.com'], links: [{ type: 'lead', link_id: '2' }] });
});

it('leaves out what a new e-mail lacks, and links the deal', () => {
  // The keys must be absent, not just null, which is why the test looks at `Object.keys`.
  expect(Object.keys(new MailDraft().toSend(''))).not.toEqual(
    expect.arrayContaining([expect.stringMatching(/^(header|deal|properties)$/)]),
  );
  const header = { reply_to: '<1@a.com>', references: '' };
  const links = [{ type: 'Deal', link_id: '7' }];
  expect(new MailDraft({ header, deal }).toSend('')).toMatchObject({ header, deal, links });
});

it.each(['cc', 'bcc'] as const)('a %s replaces and unlinks only a contact who gets nothing else', (kind) => {
  // The contact is given by ID, so its only known address is the first one in `to`.
  const draft = new MailDraft({ to: 'h@a.com', contactId: '1', contactType: 'person', deal });
  add(draft, kind, caio);
  remove(draft, kind, caio);
  expect([draft.transformLink(), draft.email().deal]).toEqual([
    { contacts: [{ type: 'person', db_id: '1' }], property: {} },
    deal,
  ]);
  // Nobody remains in `to`, so the contact and the deal are both dropped.
  remove(draft, 'to', typedRecipient('h@a.com'));
  expect([draft.transformLink(), draft.email().deal]).toEqual([undefined, null]);
  // With no contact linked any more, even a copy links its recipient.
  expect(add(draft, kind, caio)).toBe(true);
  draft.set({ deal });
  remove(draft, kind, caio);
  expect([draft.transformLink(), draft.email().deal]).toEqual([undefined, null]);
});

it('inserts templates before the text, and does not count a signature as a change', () => {
  const draft = new MailDraft();
  expect(draft.fault()).toBe('email_body_missing');
  draft.addSignature('Ana');
  // The signature fills the body, so the fault moves on to the missing recipient.
  expect([draft.isChanged(), draft.fault()]).toEqual([false, 'add_email_recipient']);
  const template = newTextTemplate({ group_name: 'emails', locale: '', user: { db_id: '', name: '' } });
  draft.useTemplate({ ...template, title: 'Um', body: '<p>1</p>' });
  draft.useTemplate({ ...template, title: 'Dois', body: 'a<b\n', group_name: 'ai' });
  // Each template goes before the present body, so the second comes first and its title wins. Its
  // group holds plain text, hence the escaped "<" and the `<br>`.
  expect(draft.email()).toMatchObject({ subject: 'Dois', body: 'a&lt;b<br><p>1</p><br><br>--<br>Ana' });
  expect(draft.isChanged()).toBe(true);
});
