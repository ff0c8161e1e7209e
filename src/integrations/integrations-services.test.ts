/*
 * Checks the requests that the integration services send and what they make of the replies. Each
 * row of the table names a method and path, a call, and optionally the expected body and result;
 * one test body runs them all against Angular's HTTP testing backend. A separate test covers a
 * refused save.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import type { RequestError } from '#core/requests/request-error';
import { fillAdvert } from './advert';
import { AdvertsService } from './adverts.service';
import { fillIntegration } from './integration-defaults';
import { IntegrationsService } from './integrations.service';
import { MakeService } from './make.service';
import { fillThirdPartyApp } from './third-party-app';
import { fillWebhook } from './webhook';
import { WebhooksService } from './webhooks.service';

let http: HttpTestingController;
beforeEach(() => {
  // The order counts: the testing provider must follow provideHttpClient, because it replaces the
  // backend which that one sets up.
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  http = TestBed.inject(HttpTestingController);
});
// Fails a test that leaves a request open which it didn't expect, such as a second one sent by the
// same call.
afterEach(() => http.verify());

const orulo = fillIntegration('orulo');
const app = fillThirdPartyApp({ name: 'Painel' });
const webhook = fillWebhook({ name: 'Leads' });
/**
 * A new webhook has no id yet, so the body for creating one must lack db_id. The variable _id
 * exists only to leave the field out.
 */
const { db_id: _id, ...newWebhook } = webhook;
const advert = fillAdvert({ name: 'ZAP' });
/**
 * Creating an advert sends neither its key nor its active flag, whereas the update below sends the
 * whole advert.
 */
const { db_key: _key, active: _active, ...newAdvert } = advert;
const REPLY = { db_id: 7 };

// Services are injected inside the functions because the table is built before beforeEach has
// configured TestBed. A row without a body leaves the body unchecked, and one without an answer
// expects REPLY. The webhook update and deletion expect true instead, so there the reply's content
// must not be passed on.
it.each<[request: string, ask: () => Observable<unknown>, body?: object | undefined, answer?: unknown]>([
  ['GET /integrations', () => TestBed.inject(IntegrationsService).getIntegrations()],
  ['GET /integrations?kind=whatsapp', () => TestBed.inject(IntegrationsService).getIntegrations('whatsapp')],
  ['POST /integrations', () => TestBed.inject(IntegrationsService).updateIntegration(orulo), { integration: orulo }],
  ['GET /third-party-apps', () => TestBed.inject(IntegrationsService).getThirdPartyApps()],
  [
    'POST /third-party-apps',
    () => TestBed.inject(IntegrationsService).saveThirdPartyApp(app),
    { third_party_app: app },
  ],
  ['POST /third-party-app/7', () => TestBed.inject(IntegrationsService).saveThirdPartyApp({ ...app, db_id: 7 })],
  ['DELETE /third-party-app/7', () => TestBed.inject(IntegrationsService).deleteThirdPartyApp({ ...app, db_id: 7 })],
  ['GET /integration/make', () => TestBed.inject(MakeService).getMakeScenarios()],
  ['GET /webhooks', () => TestBed.inject(WebhooksService).getWebhooksList()],
  ['POST /webhooks', () => TestBed.inject(WebhooksService).createWebhook(webhook), newWebhook],
  [
    'POST /webhook/7',
    () => TestBed.inject(WebhooksService).updateWebhook({ ...webhook, db_id: 7 }),
    { ...webhook, db_id: 7 },
    true,
  ],
  [
    'DELETE /webhook/7',
    () => TestBed.inject(WebhooksService).deleteWebhook({ ...webhook, db_id: 7 }),
    { ...webhook, db_id: 7 },
    true,
  ],
  [
    'GET /adverts?with_networks=true',
    () => TestBed.inject(AdvertsService).getAdverts(true),
    undefined,
    { ...REPLY, accessLevel: 'true' },
  ],
  ['GET /advert/a-7', () => TestBed.inject(AdvertsService).getAdvert('a-7')],
  ['POST /adverts', () => TestBed.inject(AdvertsService).create(advert), { advert: newAdvert }],
  [
    'POST /advert/a-7',
    () => TestBed.inject(AdvertsService).update({ ...advert, db_key: 'a-7' }),
    { advert: { ...advert, db_key: 'a-7' } },
  ],
  ['GET /advert/a-7/logs', () => TestBed.inject(AdvertsService).getAdvertLogsReport('a-7', '')],
  ['GET /advert/a-7/logs?cursor=20', () => TestBed.inject(AdvertsService).getAdvertLogsReport('a-7', '20')],
  ['GET /property/12/adverts', () => TestBed.inject(AdvertsService).getPropertyAdverts(12)],
])('sends %s', (request, ask, body, answer = REPLY) => {
  let seen: unknown;
  ask().subscribe((value) => (seen = value));
  // The base address is removed, so rows hold only the path. The query is part of the comparison:
  // the logs row with an empty cursor passes only if no cursor parameter is sent. expectOne fails
  // for no match and for more than one.
  const sent = http.expectOne(
    (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
  );
  // The body is sent as JSON text, so it is parsed before the comparison, and the order of its
  // fields doesn't matter.
  if (body) expect(JSON.parse(sent.request.body as string)).toEqual(body);
  // All replies carry the access-level header, but only getAdverts is expected to add it to its
  // result, as accessLevel. toEqual would reject the extra field in the other rows.
  sent.flush(JSON.stringify(REPLY), { headers: { 'x-access-level': 'true' } });
  expect(seen).toEqual(answer);
});

it('reports a refused client code by its status', () => {
  let failure: RequestError | undefined;
  TestBed.inject(AdvertsService)
    .update(advert)
    .subscribe({ error: (error: RequestError) => (failure = error) });
  // Any request matches, since only the handling of the error matters here. The body is JSON text,
  // as in a normal reply.
  http.expectOne(() => true).flush('{"message":"Client code not accepted"}', { status: 409, statusText: 'Conflict' });
  // The status comes from the response and the message from its body, so callers can recognise the
  // refusal by 409 without comparing texts.
  expect(failure).toMatchObject({ status: 409, message: 'Client code not accepted' });
});
