/*
 * Checks the signer rules, the fee calculation and the WhatsApp parameters as plain functions,
 * without starting Angular. Two helpers build the data: one makes signers with consecutive keys,
 * the other wraps them in a document that is about to be sent. Each case then states only what
 * differs from these defaults.
 */
import { type Document, type DocumentSigner, fillDocument, withSigner } from '../../document';
import { calculateDocumentFee } from './document-fees';
import { whatsAppParams } from './signer-notices.service';
import { addSigner, allowedAuthMethodsOnEdit, removeSigner, secondStepFault, signerFaults } from './signer-rules';

const signer_number = { country_code: '+55', number: '(11) 98422-1706' };
const signer_email = 'a@b.exemplo';
/**
 * The keys count from 1, so the tests can refer to '1' and '2'. The given fields are spread last
 * and override the defaults, among them sign-in by e-mail with no address yet.
 */
const list = (...given: Partial<DocumentSigner>[]): DocumentSigner[] =>
  given.map((more, i) => ({ ...withSigner([], { db_id: i + 1 })[0]!, ...more }));
/**
 * The later spread lets a case replace the kind or status, for example to get a canceled document.
 */
const sending = (signers: DocumentSigner[], more: Partial<Document> = {}): Document =>
  fillDocument({ document_type: 'electronic_signature', status: 'send_to_signature', signers, ...more });

// Signers who signed or were removed report no faults of their own, but their addresses still
// count as taken, hence the two duplicate cases. Phone numbers may repeat, as only e-mail
// addresses are compared.
it.each<[string, Document]>([
  ['document_signers_required', sending(list({ signer_email, action: 'DELETE' }))],
  ['signer_invalid_email', sending(list({}))],
  ['signer_email_required', sending(list({ authentication_method: 'sms', signer_number }))],
  ['signer_number_required', sending(list({ authentication_method: 'sms', signer_email }))],
  ['whats_number_required', sending(list({ authentication_method: 'whats', signer_email }))],
  ['signer_duplicate_email', sending(list({ signer_email, status: 'signed' }, { signer_email }))],
  ['signer_duplicate_email', sending(list({ signer_email, action: 'DELETE' }, { signer_email }))],
  ['', sending(list({ action: 'DELETE' }, { signer_email }))],
  [
    '',
    sending(list({ authentication_method: 'whats', signer_number }, { authentication_method: 'whats', signer_number })),
  ],
  ['', sending(list({}), { status: 'canceled' })],
  ['signer_invalid_email', sending(list({}), { document_type: 'face_to_face_signature', status: 'signed' })],
])('checks the signers: "%s" (%#)', (fault, document) => {
  // Runs both functions in sequence, as the second picks just one message: the missing signers
  // first, otherwise the first fault found.
  expect(secondStepFault(document, signerFaults(document))).toBe(fault);
});

it('needs no e-mail address of those who were notified by WhatsApp, unless they sign', () => {
  const notice = sending(list({}, {}), { document_type: 'notify_signers', status: 'notify_signers' });
  // Neither signer has an address. Only '1' is on the list of those notified, so '2' alone is
  // reported.
  expect(signerFaults(notice, ['1']).map(({ contact_id }) => contact_id)).toEqual(['2']);
  // With a kind that has to be signed, the list no longer helps, and both are reported although
  // both are on it.
  expect(signerFaults({ ...notice, document_type: 'electronic_signature' }, ['1', '2'])).toHaveLength(2);
});

it('tells the server of a stored signer who is removed, and lets them come back', () => {
  // The inner call drops '1' entirely, as the server doesn't know it yet. The outer call keeps
  // '2', whose action isn't "POST", marks it "DELETE" and numbers it 1 because it is now first.
  const left = removeSigner(removeSigner(list({}, { action: undefined }), '1'), '2');
  expect(left).toMatchObject([{ contact_id: '2', action: 'DELETE', position: 1 }]);
  // The same key is found with "DELETE", so the entry is revived with "PUT" instead of being added
  // a second time.
  expect(addSigner(left, { db_id: 2 })).toMatchObject([{ contact_id: '2', action: 'PUT' }]);
});

// An empty list means the person has no phone, so "phones" is ignored. With null nothing is said
// about it, and the number comes from "phones".
it.each([
  [[], ''],
  [null, signer_number.number],
])('takes a number from "phones" unless "phone" is an empty list: %j', (phone, number) => {
  const [signer] = addSigner([], { db_id: 1, phone, phones: [signer_number] });
  expect(signer!.signer_number).toEqual({ country_code: '+55', number });
});

it('keeps known signers from changing to or from SMS', () => {
  const signers = list(
    { authentication_method: 'sms' },
    { authentication_method: 'sms', d4sign_key_signer: 'k' },
    { d4sign_key_signer: 'l' },
  );
  // The first signer has no key from the signature service and may choose freely. The second is
  // bound to SMS, and the third may switch between the other two.
  expect(signers.map(allowedAuthMethodsOnEdit)).toEqual([['email', 'whats', 'sms'], ['sms'], ['email', 'whats']]);
});

it('charges for those who remain, to the cent', () => {
  const sms = { authentication_method: 'sms' } as const;
  const signers = list(sms, sms, sms, {}, { authentication_method: 'whats', action: 'DELETE' });
  const fee = { sms_value: 0.35, whatsapp_value: 0.9, free_document: false };
  // Three remaining signers at 0.35 make 1.05, compared exactly, so a floating-point remainder
  // would fail. The WhatsApp signer is marked "DELETE" and costs nothing.
  expect(calculateDocumentFee(signers, { fee, values: [] })).toMatchObject({
    sms_count: 3,
    sms_value: 1.05,
    whatsapp_count: 0,
    whatsapp_value: 0,
  });
});

it('hands WhatsApp the deal under its key, the typed number, and an address that opens anywhere', () => {
  const [signer] = list({ signer_number });
  const files = [{ name: 'a', file_type: 'application/pdf', url: '/files/a.pdf', cript_sha256: 'abc' }];
  const document = sending([], { db_id: '4', name: 'Laudo', deal: { deal_key: '8', title: 'Casa' }, files });
  // The translator returns the keys themselves, so the pattern needs no real texts. Its "s" flag
  // lets the dot match line breaks, and the "$" requires the full address to end the message.
  expect(whatsAppParams(document, signer!, (key) => key)).toMatchObject({
    deal: { db_id: '8' },
    whatsappNumber: signer_number,
    defaultMessage: expect.stringMatching(/\*abc\*.*\*Laudo\*\n http:\/\/.+\/files\/a\.pdf$/s),
  });
  const text_templates = [{ title: 'Distrato', content: '<h2>Distrato</h2><p>Sá &amp; Filhos<br>aceita.</p>' }];
  const { defaultMessage } = whatsAppParams({ ...document, files: [], text_templates }, signer!, (key) => key);
  // Without files the text itself closes the message: headings and paragraphs are set apart by
  // blank lines, a line break stays one, and "&amp;" becomes "&".
  expect(defaultMessage).toMatch(/\*Laudo\*\n Distrato\n\nSá & Filhos\naceita\.$/);
  expect(defaultMessage).not.toContain('notify_whatsapp_2');
  // A request for papers takes the other branch, which passes the document's key and a template
  // instead of a message.
  expect(whatsAppParams({ ...document, document_type: 'request_document' }, signer!, (key) => key)).toMatchObject({
    document: { db_id: '4' },
    source: 'digital_real_estate',
  });
});
