/*
 * Calls the mail services against Angular's HTTP test backend, so no request leaves the test. A
 * case subscribes to a service's observable, picks the resulting request from the shared
 * controller, answers it with JSON text and compares what was sent or returned. The two tables
 * cover the requests and the error keys, and the single cases cover filled defaults, form uploads
 * and the provider's address.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, type Observable } from 'rxjs';
import { Device } from '#platform/device/device';
import { ChatConversationsService } from './chat-conversations.service';
import { newEmail } from './email';
import { MailAccountService } from './mail-account.service';
import { fillMailConfig } from './mail-config';
import { MailService } from './mail.service';
import { newTextTemplate } from './text-template';
import { TextTemplateService } from './text-template.service';
import { recipientsOf, senderOf } from './view/mail-people';

let http: HttpTestingController;
// Builds a new injector for each test. The testing provider has to follow `provideHttpClient`,
// because it replaces the backend which that one sets up.
beforeEach(() => {
  TestBed.configureTestingModule({
    providers: [provideHttpClient(), provideHttpClientTesting(), { provide: Device, useValue: {} }],
  });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request unmatched, such as a second one its service was not expected
// to send.
afterEach(() => http.verify());

/**
 * These are functions because the table below is built while the tests are being collected, before
 * `beforeEach` has configured the injector.
 */
const mail = (): MailService => TestBed.inject(MailService);
const texts = (): TextTemplateService => TestBed.inject(TextTemplateService);
const accounts = (): MailAccountService => TestBed.inject(MailAccountService);
const conversations = (): ChatConversationsService => TestBed.inject(ChatConversationsService);
/**
 * The slash in the key shows whether a path encodes it: `a/b` has to arrive as `a%2Fb`, or it
 * would read as two segments.
 */
const text = {
  ...newTextTemplate({ group_name: 'emails', locale: 'pt-BR', user: { db_id: 'ana', name: 'Ana' } }),
  db_id: 'a/b',
};

// Each row gives the method with the path after `/v1`, the call, and the body if it matters. The
// two updates of e-mail 7 differ only in the action: the deal is sent with `link_deal` and left
// out with `read`. A list asked for a `lead` has to go out as `person`.
it.each<[request: string, ask: () => Observable<unknown>, body?: object]>([
  ['GET /emails?label=INBOX', () => mail().getEmails('INBOX', '')],
  ['GET /emails?label=deleted&cursor=a%3D&filter=no_links', () => mail().getEmails('deleted', 'a=', 'no_links')],
  ['GET /emails/search?search_text=casa%20%26%20jardim', () => mail().searchEmail('casa & jardim', null)],
  ['GET /email/told-7', () => mail().getEmail('told-7')],
  [
    'POST /email/7',
    () => mail().updateEmail({ user_mail_key: '7', deal: { db_key: '1', title: 'a' } }, 'read'),
    { email: { action: 'read' } },
  ],
  [
    'POST /email/7',
    () => mail().updateEmail({ user_mail_key: '7', deal: { db_key: '1', title: 'a' } }, 'link_deal'),
    { email: { action: 'link_deal', deal: { db_key: '1', title: 'a' } } },
  ],
  ['DELETE /email/7', () => mail().deleteEmail('7')],
  ['DELETE /user/mail-config?email=ana%40kavori.local', () => accounts().removeMailAccount('ana@kavori.local')],
  [
    'GET /chat-conversations?contact_id=42&contact_type=person',
    () => conversations().getConversationsList('42', 'lead'),
  ],
  [
    'POST /chat-conversations',
    () => conversations().createConversation('42', 'organization'),
    { contact_id: '42', contact_type: 'organization' },
  ],
  ['GET /text-templates?page=2&group=emails', () => texts().getTextTemplates('', 2, 'emails')],
  ['GET /text-templates/search?search_text=%20a', () => texts().getTextTemplatesFromSearch(' a', '')],
  [
    'POST /text-template/a%2Fb/transformed',
    () => texts().getTextTemplateTransformed('a/b', {}, 'emails'),
    { transform_link: {}, group: 'emails' },
  ],
  ['POST /text-template/a%2Fb', () => texts().saveTextTemplate(text), { text_template: text }],
])('sends %s', (request, ask, body) => {
  // HttpClient sends nothing before the subscription, so this has to precede `expectOne`.
  ask().subscribe();
  const [method, path] = request.split(' ');
  // Comparing the end of the URL keeps the host out of the test, while `urlWithParams` includes
  // the query and its encoding.
  const sent = http.expectOne((asked) => asked.method === method && asked.urlWithParams.endsWith(`/v1${path}`));
  // The services send JSON as text. Parsing it makes the order of the keys irrelevant.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  sent.flush('{"session_id": "a"}');
});

it('fills what the services leave out of e-mails', async () => {
  // `firstValueFrom` subscribes at once, so the request is there to be answered. Awaiting it
  // before the flush would never end.
  const answer = <T>(asked: Observable<T>, body: object): Promise<T> => {
    const answered = firstValueFrom(asked);
    http.expectOne(() => true).flush(JSON.stringify(body));
    return answered;
  };
  // One list is null and others are absent. Both have to become empty arrays.
  const old = { user_mail_key: '7', received_from: ['caio@exemplo.com'], received_from_name: null };
  const filled = { ...old, received_from_name: [], attachment: [], bcc: [] };
  expect(await answer(mail().getEmails('INBOX'), { mails: [old] })).toMatchObject({ mails: [filled], cursor: '' });
  const read = await answer(mail().getEmail('7'), { email: old, email_history: [old] });
  expect(read).toMatchObject({ email: filled, email_history: [filled], bcc_contacts: [] });
  // With no name left, the sender falls back to the address.
  expect(senderOf(read)).toBe('caio@exemplo.com');
  expect(recipientsOf(read)).toEqual([]);
});

it('sends an e-mail and its files as parts of a form', async () => {
  mail()
    .sendEmail(newEmail({ subject: 'Planta' }), [new File(['x'], 'planta.pdf')])
    .subscribe();
  // The form is read back from the request: the file keeps its name, and the e-mail is a part with
  // its own JSON type.
  const form = http.expectOne((asked) => asked.url.endsWith('/emails')).request.body as FormData;
  expect((form.get('uploadFile') as File).name).toBe('planta.pdf');
  expect((form.get('email') as File).type).toBe('application/json');
});

// The server gives the same message in all rows. The first three replace it with a key of their
// own, and saving the account passes it on.
it.each<[string, () => Observable<unknown>]>([
  ['text_templates_get_error', () => texts().getTextTemplates('', null, 'ai')],
  ['text_template_delete_error', () => texts().deleteTextTemplate('1')],
  ['error_get_settings_email', () => accounts().getMailConfig()],
  ['mail_account_invalid', () => accounts().saveMailConfig(fillMailConfig())],
])('fails with the key %s', async (key, ask) => {
  // The rejection becomes a value before the error is flushed, so `expect` can compare it and it
  // is never unhandled.
  const failed = firstValueFrom(ask()).catch((error: unknown) => error);
  http
    .expectOne(() => true)
    .flush(JSON.stringify({ message: 'mail_account_invalid' }), { status: 400, statusText: '' });
  expect(await failed).toBe(key);
});

it('returns the address where the user has to allow the access to a mail account', async () => {
  const saved = firstValueFrom(accounts().saveMailConfig(fillMailConfig()));
  // Both fields are answered, and the address has to win over the configuration.
  http.expectOne(() => true).flush(JSON.stringify({ mail_config: {}, authentication: 'https://provider.exemplo' }));
  expect(await saved).toBe('https://provider.exemplo');
});
