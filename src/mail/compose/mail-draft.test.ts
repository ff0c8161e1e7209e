import {
  chipsFor,
  readAddresses,
  type Recipient,
  type RecipientKind,
  toRecipient,
  typedRecipient,
} from '../inputs/recipient';
import { newTextTemplate } from '../text-template';
import { greet } from './greeting';
import { MailDraft } from './mail-draft';

const helena = toRecipient({
  db_id: '1',
  type: 'person',
  name: 'Helena Prado',
  emails: ['h@a.com', 'h@b.com', 'h@c.com'],
});
const caio = toRecipient({ db_id: '2', type: 'lead', name: 'Caio', email: 'c@a.com' });
const deal = { db_key: '7', title: 'Casa' };

const add = (draft: MailDraft, kind: RecipientKind, who: Recipient, others: Recipient[] = []): boolean =>
  draft.insertEmail({ contactLastSelected: who, contacts: [...others, who] }, kind);
const remove = (draft: MailDraft, kind: RecipientKind, who: Recipient, contacts: Recipient[] = []): boolean =>
  draft.removeEmail({ contactLastSelected: who, contacts }, kind);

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
  remove(draft, 'to', helena, [caio]);
  expect(draft.toSend('')).toMatchObject({ delivered_to: ['c@a.com'], links: [{ type: 'lead', link_id: '2' }] });
});

it('links the first contact, also after a typed address', () => {
  const draft = new MailDraft({ to: '' });
  const typed = typedRecipient('x@a.com');
  add(draft, 'to', typed);
  expect(add(draft, 'to', caio, [typed])).toBe(true);
  expect(add(draft, 'to', helena, [typed, caio])).toBe(false);
  // Caio's e-mail is the first that leaves.
  expect(draft.toSend('', draft.customers()[0])).toMatchObject({
    delivered_to: ['c@a.com'],
    links: [{ type: 'lead', link_id: '2' }],
  });
});

it.each([
  ['found', null],
  ['chosen', deal],
])('a %s deal belongs to the removed contact: %j', (how, left) => {
  const draft = new MailDraft({ to: '' });
  add(draft, 'to', helena);
  if (how === 'found') draft.linkDealOfContact(deal);
  else draft.set({ deal });
  add(draft, 'to', caio, [helena]);
  expect(remove(draft, 'to', helena, [caio])).toBe(true);
  expect(draft.email().deal).toEqual(left);
});

it.each(['cc', 'bcc'] as const)('a %s neither replaces nor unlinks the contact and the deal', (kind) => {
  const draft = new MailDraft({ to: 'h@a.com', contactId: '1', contactType: 'person', deal });
  add(draft, kind, caio);
  remove(draft, kind, caio);
  expect([draft.transformLink(), draft.email().deal]).toEqual([
    { contacts: [{ type: 'person', db_id: '1' }], property: {}, deal: { deal_key: '7' } },
    deal,
  ]);
  remove(draft, 'to', typedRecipient('h@a.com'));
  expect([draft.transformLink(), draft.email().deal]).toEqual([undefined, null]);
});

it('inserts templates before the text, and does not count a signature as a change', () => {
  const draft = new MailDraft();
  expect(draft.fault()).toBe('email_body_missing');
  draft.addSignature('Ana');
  expect([draft.isChanged(), draft.fault()]).toEqual([false, 'add_email_recipient']);
  const template = newTextTemplate({ group_name: 'emails', locale: '', user: { db_id: '', name: '' } });
  draft.useTemplate({ ...template, title: 'Um', body: '<p>1</p>' });
  draft.useTemplate({ ...template, title: 'Dois', body: 'a<b\n', group_name: 'ai' });
  expect(draft.email()).toMatchObject({ subject: 'Dois', body: 'a&lt;b<br><p>1</p><br><br>--<br>Ana' });
  expect(draft.isChanged()).toBe(true);
});

it.each([
  ['<p>Oi!</p><p>Ana Sá<br>(11) 98114-2050</p>', '<p>Oi!</p>'],
  ['<p>Oi!</p><p>Ana Sá<br>(11) 3000-0000</p>', '<p>Oi!</p><p>Ana Sá<br>(11) 3000-0000</p>'],
])('inserts the template "%s" as "%s" above a signature', (body, expected) => {
  const draft = new MailDraft();
  const signature = '<p><b>Ana Sá</b><br>Diretora<br>(11) 98114-2050</p>';
  draft.addSignature(signature);
  const template = newTextTemplate({ group_name: 'emails', locale: '', user: { db_id: '', name: '' } });
  draft.useTemplate({ ...template, body });
  expect(draft.email().body).toBe(`${expected}<br><br>--<br>${signature}`);

  // Without the signature, the name in the template is the only one.
  draft.set({ body: '' });
  draft.useTemplate({ ...template, body });
  expect(draft.email().body).toBe(body);
});

describe('an e-mail to several customers', () => {
  const bia = toRecipient({ db_id: '3', type: 'person', name: 'Bia Sá', email: 'b@a.com' });
  const colleague = toRecipient({ db_id: 'uid', type: 'user', name: 'Rui', email: 'r@a.com' });

  it('becomes one for each, with their own name, and none shows another customer', () => {
    const draft = new MailDraft({ body: '<p>Olá, Helena!</p><p>Um imóvel.</p>' });
    add(draft, 'to', helena);
    draft.linkDealOfContact(deal);
    add(draft, 'to', typedRecipient('x@a.com'), [helena]);
    add(draft, 'cc', caio);
    add(draft, 'cc', typedRecipient('rui@a.com'));
    add(draft, 'bcc', bia);
    const customers = draft.customers();
    const sent = customers.map((customer, i) => {
      const { delivered_to, delivered_cc, delivered_bcc, body, links, deal: linked } = draft.toSend('', customer);
      if (customers[i + 1]) draft.turnTo(customers[i + 1]!, customer, customer);
      const copies = [delivered_cc, delivered_bcc].map((addresses) => addresses.join());
      return [delivered_to.join(), ...copies, body.slice(3, 15), links[0]?.link_id, linked?.db_key];
    });
    expect(sent).toEqual([
      ['h@a.com', 'h@b.com,h@c.com,rui@a.com', 'b@a.com', 'Olá, Helena!', '1', '7'],
      ['c@a.com', 'rui@a.com', '', 'Olá, Caio!</', '2', undefined],
      ['x@a.com', 'rui@a.com', '', 'Olá!</p><p>U', undefined, undefined],
    ]);
  });

  it('goes first to somebody in "to", also if the only contact is in "cc"', () => {
    const draft = new MailDraft({ to: '' });
    add(draft, 'to', typedRecipient('x@a.com'));
    add(draft, 'cc', caio);
    const [first, second] = draft.customers() as [Recipient, Recipient];
    expect(draft.toSend('', first)).toMatchObject({ delivered_to: ['x@a.com'], delivered_cc: [] });
    draft.turnTo(second, first, {});
    expect(draft.toSend('', second)).toMatchObject({ delivered_to: ['c@a.com'], links: [{ link_id: '2' }] });
  });

  it.each([
    [
      'an answer, whose readers know each other',
      { to: ['h@a.com'], header: { reply_to: '1', references: '' } },
      bia,
      0,
    ],
    ['a forwarded e-mail', { header: { reply_to: '1', references: '' } }, bia, 1],
    ['one to all addresses of a contact', { to: ['h@a.com', 'h@b.com'] }, colleague, 1],
    ['one to an opened contact and another', { to: 'h@a.com', contactId: '1', contactType: 'person' }, bia, 2],
  ])('counts the customers of %s', (_, start, added, count) => {
    const draft = new MailDraft(start);
    add(draft, 'to', added);
    expect(draft.customers()).toHaveLength(count);
  });

  it.each([
    ['<p><br></p><p>Bom dia, Helena Prado,</p>', '<p><br></p><p>Bom dia, Bia Sá,</p>', '<p><br></p><p>Bom dia,</p>'],
    ['Helena, tudo bem?', 'Bia, tudo bem?', 'tudo bem?'],
    ['<div>Olá <b>Helena</b></div>', '<div>Olá <b>Bia</b></div>', '<div>Olá <b></b></div>'],
    ['Segue o contato da Helena.', 'Segue o contato da Helena.', 'Segue o contato da Helena.'],
    ['Olá, Helena e Caio!', 'Olá, Helena e Caio!', 'Olá, Helena e Caio!'],
    ['Olá!<br>Helena', 'Olá!<br>Helena', 'Olá!<br>Helena'],
  ])('greets Bia, or an unknown reader, in "%s"', (text, known, unknown) => {
    expect([greet(text, helena, bia), greet(text, helena, typedRecipient('x@a.com'))]).toEqual([known, unknown]);
  });

  it.each(['Ana', 'Ana Paula'])('greets the next customer in place of "%s"', (name) =>
    expect(greet(`Olá, ${name}!`, { type: 'person', name: 'Ana Paula Reis' }, bia)).toBe('Olá, Bia!'),
  );
});
