/*
 * Tests the mail routes through a running test server, with a few calls straight to the records
 * where no route shows the result. The helpers at the top send, list and open e-mails as a named
 * user. All tests share one server and its demo data, so e-mails from earlier tests stay in the
 * mailboxes. For that reason the tests compare counts with a value taken before, look at the
 * newest e-mail and put changed rules back.
 */
import type { ContactSummary } from '#contacts/contact';
import type { UserRules } from '#core/user/user-rules';
import { contactRecords } from '#local/contacts/contact-records';
import { dealRecords } from '#local/deals/deal-records';
import { historyOf } from '#local/timeline/history';
import { type Answer, startTestServer, type TestServer } from '#local/test-client';
import { type Email, type EmailDetails, type EmailList, newEmail, type OutgoingEmail } from '#mail/email';
import type { MailConfig } from '#mail/mail-config';
import { emailRecords } from './mail-records.ts';
import { sendAutomaticMail } from './mail-sending.ts';

const AGENCY = 'serra-azul';
let server: TestServer;
beforeAll(async () => void (server = await startTestServer()));
afterAll(() => server.close());

interface Refusal {
  message: string;
}

/**
 * Sends a form as the client does, with the e-mail as a JSON part and each file as another part.
 * Subject and body have defaults, so a test names only what matters to it.
 */
function send(
  who: string,
  email: Partial<OutgoingEmail>,
  files: Record<string, string> = {},
): Promise<Answer<{ db_key: string } & Refusal>> {
  const form = new FormData();
  form.append(
    'email',
    new Blob([JSON.stringify(newEmail({ subject: 'Oi', body: '<p>Oi</p>', ...email }))], { type: 'application/json' }),
    'email.json',
  );
  for (const [name, text] of Object.entries(files))
    form.append('uploadFile', new Blob([text], { type: 'text/plain' }), name);
  return server.as(who).post('/emails', form);
}

/**
 * Callers rely on the order: the newest e-mail comes first.
 */
const list = async (who: string, query = 'label=INBOX'): Promise<Email[]> =>
  (await server.as(who).get<EmailList>(`/emails?${query}`)).body.mails;
const open = (who: string, key: string): Promise<Answer<EmailDetails>> => server.as(who).get(`/email/${key}`);
/**
 * Reads the live count that countUnseen stores, without a request that could change it.
 */
const unseen = (uid: string): unknown => server.services.values.get(`emails/${uid}/${AGENCY}`);
/**
 * Takes the first hit, so the name has to be distinct in the demo data. An unknown name fails
 * here.
 */
const contact = (name: string): number => contactRecords(server.services).page(AGENCY, { search: name }).rows[0]!.db_id;

it("delivers to another user's mailbox, with files and conversation, and tells the sender that it was read", async () => {
  // The demo mailbox may already hold unread e-mails, so the test checks the difference.
  const before = Number(unseen('bruno-nakamura'));
  const { body } = await send(
    'ana',
    { subject: 'Chaves', delivered_to: ['bruno@kavori.local'], delivered_bcc: ['leticia@kavori.local'] },
    { 'lista.txt': 'um' },
  );
  expect(body.message).toBe('email_sent');
  expect(unseen('bruno-nakamura')).toBe(before + 1);

  const [arrived] = await list('bruno');
  expect(arrived).toMatchObject({
    subject: 'Chaves',
    read: false,
    label: ['INBOX'],
    received_from_name: ['Ana Martins'],
    delivered_name: ['Bruno Nakamura'],
    bcc: [],
  });
  // This request also marks the e-mail as read and raises email_seen in the sender's copy. Both
  // are checked below.
  const { email } = (await open('bruno', arrived!.user_mail_key)).body;
  // The address of the file carries its own key in the query. The host is a placeholder, which URL
  // needs to parse a relative address.
  const { pathname, searchParams } = new URL(email.attachment[0]!.url, 'http://here');
  expect(String(server.services.files.get(pathname.replace('/files/', ''), searchParams.get('key')!)?.content)).toBe(
    'um',
  );
  // The count went up by one on arrival and returns to the start on opening.
  expect(unseen('bruno-nakamura')).toBe(before);
  // The blind recipient hasn't opened the e-mail, so one opening is counted. The sender sees the
  // blind copy that was empty for the recipient.
  expect((await list('ana', 'label=sent'))[0]).toMatchObject({
    user_mail_key: body.db_key,
    email_seen: 1,
    bcc: ['leticia@kavori.local'],
  });

  // The answer has to name the first e-mail. Without these references it would start a
  // conversation of its own, and the history below would be empty.
  const header = { reply_to: email.message_id, references: email.references };
  await send('bruno', { subject: 'Re: Chaves', delivered_to: ['ana@kavori.local'], header });
  const [answer] = await list('ana');
  expect((await open('ana', answer!.user_mail_key)).body.email_history.map((one) => one.subject)).toEqual(['Chaves']);
});

it("lets others open only e-mails that a record's history shows", async () => {
  const helena = contact('Helena Prado');
  // A deal of the sender, so that she may link it.
  const deal = dealRecords(server.services).all(AGENCY, { user: 'ana-martins' })[0]!;
  // Linked to both a contact and a deal, so two different records can open it for a colleague.
  // Each is closed in turn below.
  const told = await send('ana', {
    subject: 'Sobre o studio',
    deal: { db_key: String(deal.db_id), title: deal.title },
    links: [{ type: 'person', link_id: String(helena) }],
    delivered_to: ['helena.prado@correio.exemplo'],
    delivered_bcc: ['ana@kavori.local'],
  });
  // Goes to the same contact but is private, so it must not reach the contact's history.
  const hidden = await send('ana', {
    subject: 'Só para ela',
    delivered_to: ['helena.prado@correio.exemplo'],
    private: true,
  });
  const history = historyOf(server.services, AGENCY, 'person', helena).map(({ details }) => details);
  expect(history.some((details) => details['email_subject'] === 'Só para ela')).toBe(false);
  // The key in the history has the prefix that marks a reader who comes from there.
  const key = String(history.find((details) => details['email_subject'] === 'Sobre o studio')!['user_mail_key']);

  expect((await open('bruno', key)).body.email).toMatchObject({
    subject: 'Sobre o studio',
    user_mail_key: key,
    bcc: [],
    of_others: true,
  });
  // It doesn't name a deal that the reader may not open, or the server would refuse an answer.
  const rules = ['rules', `${AGENCY}:bruno-nakamura`] as const;
  // Kept to restore the rules at the end, because later tests use the same user.
  const before = server.services.documents.get<UserRules>(...rules)!;
  for (const other of ['read', 'without_permission'] as const) {
    server.services.documents.update(...rules, { deal: { ...before.deal, other } });
    // The contact still opens the e-mail in both rounds. Only the title of the deal disappears
    // when the rules forbid other users' deals.
    expect((await open('bruno', key)).body.email.deal?.title).toBe(other === 'read' ? deal.title : undefined);
  }
  // The first two keys lack the prefix and work for the owner alone. The third has it, but a
  // private e-mail has no history entry, so the prefix doesn't help.
  for (const own of [told.body.db_key, hidden.body.db_key, `told-${hidden.body.db_key}`])
    expect((await open('bruno', own)).status).toBe(404);
  // A key from a history lets colleagues read, but neither change nor delete.
  expect((await server.as('bruno').post(`/email/${key}`, { email: { action: 'spam' } })).status).toBe(404);
  expect((await server.as('bruno').delete(`/email/${key}`)).status).toBe(404);

  // The contact becomes private, and the e-mail with it.
  contactRecords(server.services).update(AGENCY, helena, { private: true });
  // The loop has left the rules at "without_permission", so the deal can't open the e-mail either.
  // With "read" it would still be visible here.
  expect((await open('bruno', key)).status).toBe(404);
  contactRecords(server.services).update(AGENCY, helena, { private: false });
  // Restored only now, because the check of the private contact needs the deal to be closed.
  server.services.documents.update(...rules, { deal: before.deal });
});

it('moves, links and restores e-mails', async () => {
  // An e-mail without links, so that linking it below adds exactly one history entry.
  const { user_mail_key: key } = (await list('ana', 'label=INBOX&filter=no_links'))[0]!;
  const change = (action: string, more: object = {}): Promise<Answer<object>> =>
    server.as('ana').post(`/email/${key}`, { email: { action, ...more } });
  // Loads the e-mail anew each time, so the checks see what was stored and not the answer to the
  // change.
  const now = async (): Promise<Email> => (await open('ana', key)).body.email;
  for (const folder of ['archived', 'spam']) {
    await change(folder);
    expect((await now()).label).toEqual([folder]);
  }
  // Deleting through the route moves the e-mail to a folder, from which it can still be opened and
  // restored.
  await server.as('ana').delete(`/email/${key}`);
  expect((await now()).label).toEqual(['deleted']);
  await change('restored');
  // It was in spam before it was deleted, but a received e-mail returns to the INBOX.
  expect((await now()).label).toEqual(['INBOX']);

  const beatriz = contact('Beatriz Nogueira');
  // Counts only e-mails, since the contact's history holds entries of other types, too.
  const told = (): number =>
    historyOf(server.services, AGENCY, 'person', beatriz).filter(({ type }) => type === 'email').length;
  const before = told();
  await change('link_contact', { contact: { db_id: beatriz, contact_type: 'person' } });
  expect((await now()).contact).toMatchObject({
    name: 'Beatriz Nogueira',
    tags: ['contact', 'client'],
  } satisfies Partial<ContactSummary>);
  expect(told()).toBe(before + 1);
  await change('unlink_contact');
  expect((await now()).contact).toBeNull();
  // Unlinking also removes the entry from the history, so the count is back at its start.
  expect(told()).toBe(before);
  // No deal has this key, so the change is refused before anything is written.
  expect((await change('link_deal', { deal: { db_key: '999999' } })).status).toBe(404);
});

// Each row holds a name for the case, the faulty fields and the message expected. The fields that
// a row leaves out are filled in by `send`. The last address contains a line break, which in a
// mail would begin another header.
it.each([
  ['nothing to say', { body: ' ', delivered_to: ['a@b.exemplo'] }, 'email_body_missing'],
  ['nobody to send to', { delivered_to: [] }, 'add_email_recipient'],
  ['half an address', { delivered_to: ['ana'] }, 'email_invalid_address'],
  ['a header smuggled in', { delivered_to: ['a@b.exemplo\r\nBcc: c@d.exemplo'] }, 'email_invalid_address'],
])('refuses %s', async (_, email, message) => expect((await send('ana', email)).body.message).toBe(message));

it('marks undeliverable e-mails and reports them to the sender', async () => {
  // The ending ".invalid" is reserved and belongs to no real host, so the delivery is bound to
  // fail.
  await send('ana', { subject: 'Para ninguém', delivered_to: ['ana@nada.invalid'] });
  expect((await list('ana', 'label=sent'))[0]).toMatchObject({
    email_status: 'failed_permanent',
    label: ['sent', 'rejected'],
  });
  // The report is a separate, unread e-mail in the sender's INBOX, with the original subject after
  // the prefix.
  expect((await list('ana'))[0]).toMatchObject({ subject: 'Não entregue: Para ninguém', read: false });
});

it('returns pages, and searches texts and addresses', async () => {
  const seen: string[] = [];
  // Starts with an empty cursor and follows the one in each answer. An empty cursor marks the last
  // page and ends the loop.
  for (let cursor = ''; ;) {
    const { body } = await server.as('ana').get<EmailList>(`/emails?label=INBOX&cursor=${cursor}`);
    seen.push(...body.mails.map((email) => email.user_mail_key));
    if (!(cursor = body.cursor)) break;
  }
  expect(seen.length).toBeGreaterThan(30);
  // A set drops repeated keys, so equal sizes prove that no e-mail appears on two pages.
  expect(new Set(seen).size).toBe(seen.length);
  const search = async (text: string): Promise<string[]> =>
    (
      await server.as('leticia').get<EmailList>(`/emails/search?search_text=${encodeURIComponent(text)}`)
    ).body.mails.map((email) => email.subject);
  // The word is in the text and not in the subject, which shows that bodies are searched.
  expect(await search('interfone')).toEqual(['Re: Posso pintar a sala?']);
  // Part of an address is enough to find the e-mail.
  expect(await search('luiza.sampaio@')).toContain('Re: Aluguel em atraso');
});

it('connects a mail account only after the user has allowed the access', async () => {
  const sofia = server.as('sofia');
  const save = (
    mail_config: Partial<MailConfig>,
  ): Promise<Answer<{ authentication?: string; mail_config: MailConfig } & Refusal>> =>
    sofia.post('/user/mail-config', { mail_config });
  // Without a mail account the mailbox looks empty, and sending is refused.
  expect(await list('sofia')).toEqual([]);
  expect((await send('sofia', { delivered_to: ['ana@kavori.local'] })).body.message).toBe('mail_account_inactive');
  expect((await save({ email: 'ana@kavori.local', name: 'Sofia', host: 'mail.kavori.local' })).body.message).toBe(
    'mail_account_of_another_user',
  );

  // Saving the account isn't enough: it stays pending and the answer contains the page on which
  // the user allows the access.
  const { body } = await save({ email: 'sofia@kavori.local', name: 'Sofia Camargo', host: 'mail.kavori.local' });
  expect(body.mail_config.status).toBe('pending');
  // The test client's paths are written without the version prefix, so it is removed from the
  // address.
  const provider = new URL(body.authentication!).pathname.replace('/v1', '');
  expect((await sofia.get(provider)).body).toContain('sofia@kavori.local');
  // The requests run one after the other. The second finds the permission already used and gets
  // 410.
  const answers = [await sofia.post(provider, { allowed: true }), await sofia.post(provider, { allowed: true })];
  expect(answers.map(({ status }) => status)).toEqual([200, 410]);
  expect((await list('sofia')).length).toBeGreaterThan(0);
  // Saving only the signature must not send an active account back to pending.
  expect((await save({ signature: '<p>Sofia</p>' })).body).toMatchObject({
    mail_config: { status: 'active', signature: '<p>Sofia</p>' },
  });
});

it("shows automatic e-mails in a contact's history", async () => {
  const tatiana = contact('Tatiana Moreira');
  // Called directly, because the system sends these e-mails by itself. It isn't private, so the
  // contact's history gets an entry.
  sendAutomaticMail(server.services, AGENCY, {
    to: ['tatiana.moreira@correio.exemplo'],
    subject: 'Visita marcada',
    body: '<p>Até amanhã!</p>',
    contact_id: tatiana,
  });
  const { details } = historyOf(server.services, AGENCY, 'person', tatiana)[0]!;
  // The status differs from "sent" but doesn't begin with "failed", so the entry still counts as
  // delivered.
  expect(details).toMatchObject({
    email_status: 'automatic_email',
    email_delivered: true,
    email_address_from: ['contato@serraazul.exemplo'],
  });
  // The e-mail belongs to no user, so a colleague can open it only with the key from the history.
  expect((await open('bruno', String(details['user_mail_key']))).body.email.subject).toBe('Visita marcada');
});

it('has demo e-mails whose records exist', () => {
  // `private` is a reserved word in modules and can't name a variable, hence the other name.
  for (const { contact_id, told, private: own } of emailRecords(server.services).all(AGENCY)) {
    if (contact_id === null) continue;
    expect(contactRecords(server.services).get(AGENCY, contact_id)).toBeDefined();
    // With a contact, an e-mail has a history entry exactly when it isn't private.
    expect(told !== null).toBe(!own);
  }
});
