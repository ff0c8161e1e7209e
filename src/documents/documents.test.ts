/*
 * Checks how `withSigner` makes a signer from a picked contact, and which method and path each
 * call of `DocumentService` sends. The signer tests only compare return values. The request tests
 * use Angular's simulated HTTP backend, so nothing leaves the test.
 */
import { provideHttpClient } from '@angular/common/http';
import { HttpTestingController, provideHttpClientTesting } from '@angular/common/http/testing';
import { TestBed } from '@angular/core/testing';
import type { Observable } from 'rxjs';
import { ApiUrlService } from '#core/requests/api-url.service';
import { type DocumentSigner, fillDocument, type PickedContact, withSigner } from './document';
import { DocumentService } from './document.service';

const phone = { country_code: '+55', number: '(11) 98422-1706' };
const none = { country_code: '+55', number: '' };

// `phones` counts only while `phone` is undefined. In the last row `phone` is an empty list, so
// the signer gets the blank number although `phones` has an entry.
it.each<[string, Partial<PickedContact>, Partial<DocumentSigner>]>([
  [
    'one address of several',
    { email: ['a@b.exemplo', 'c@d.exemplo'], phones: [phone] },
    { signer_email: 'a@b.exemplo', signer_number: phone },
  ],
  ['a single phone', { phone, type: 'person' }, { signer_number: phone, contact_type: 'person', signer_email: '' }],
  ['no phone where its own list is empty', { phone: [], phones: [phone] }, { signer_number: none }],
])('signs with %s', (_, contact, signer) => {
  // The contact's numeric id 7 must come out as the text '7'.
  expect(withSigner([], { db_id: 7, ...contact })[0]).toMatchObject({
    contact_id: '7',
    position: 1,
    authentication_method: 'email',
    action: 'POST',
    ...signer,
  });
});

it('lets nobody sign twice', () => {
  const two = withSigner(withSigner([], { db_id: 7 }), { db_id: 8 });
  // The third call passes '7' where the first passed 7. Ids are compared as text, so the length
  // stays 2.
  expect([two.length, two[1]!.position, withSigner(two, { db_id: '7' }).length]).toEqual([2, 2, 2]);
});

it.each<[string, (documents: DocumentService) => Observable<unknown>]>([
  [
    'GET /documents?document_type=all&property_id=9',
    (documents) => documents.getDocumentList({ document_type: 'all', property_id: '9' }),
  ],
  ['GET /document/7', (documents) => documents.getDocument('7')],
  ['POST /documents', (documents) => documents.insertDocument(fillDocument())],
  ['POST /document/7', (documents) => documents.updateDocument(fillDocument({ db_id: '7' }))],
  ['DELETE /document/7', (documents) => documents.deleteDocument('7')],
  ['POST /document/7/duplicate', (documents) => documents.duplicate({ db_id: '7' })],
  ['POST /document/7/signer/a%2Fb/resend', (documents) => documents.resendMessage('7', 'a/b')],
])('sends %s', (request, ask) => {
  TestBed.configureTestingModule({ providers: [provideHttpClient(), provideHttpClientTesting()] });
  const http = TestBed.inject(HttpTestingController);
  let answer: unknown;
  // The subscription must come first, because `expectOne` looks for a request that has already
  // been made. `flush` then delivers the answer at once, so `answer` is set before the check.
  ask(TestBed.inject(DocumentService)).subscribe((value) => (answer = value));
  http
    .expectOne(
      (one) => `${one.method} ${one.urlWithParams.replace(TestBed.inject(ApiUrlService).apiUrl(), '')}` === request,
    )
    .flush('{"db_id":"7"}');
  // The answer was flushed as JSON text, so this also checks that callers get an object. Extra
  // fields don't matter, such as the empty `documents` that the list call adds.
  expect(answer).toMatchObject({ db_id: '7' });
});
