import { randomUUID } from 'node:crypto';
import type { Document, DocumentFee } from '#documents/document';
import { documentRefusals } from '#documents/server-refusals';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { documentRecords, type StoredDocument, type StoredSigner } from './document-records.ts';

type Needs = Pick<Services, 'db'>;

const MINUTE = 60_000;
/** Between two notices to the same person. */
const PAUSE = 60;
/** The signers here are nobody: one after the other they sign within some minutes. */
const SIGNS_AFTER = 3;

const PRICES = { document: 6.9, sms: 0.35, whatsapp: 0.9 };

/** Nothing is charged for an agency's first document. */
export function documentFee(
  services: Needs,
  database: string,
): { fee: DocumentFee; values: { value: number }[]; simulated: true } {
  const free_document = documentRecords(services).count(database, { sent: true }) === 0;
  return {
    fee: { sms_value: PRICES.sms, whatsapp_value: PRICES.whatsapp, free_document },
    values: [{ value: PRICES.document }],
    simulated: true,
  };
}

function isReached({ authentication_method, signer_email, signer_number }: StoredSigner): boolean {
  if (authentication_method === 'email') return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(signer_email);
  const { country_code = '+55', number = '' } = signer_number ?? {};
  // Numbers of other countries may be shorter.
  return number.replace(/\D/g, '').length >= (country_code === '+55' ? 10 : 7);
}

/** Tells a signer that something waits for them. Who can't be reached never signs. */
export function notifySigner(signer: StoredSigner, now: number, signs = true): StoredSigner {
  const { signs_at: _, ...rest } = signer;
  const reached = isReached(signer);
  return {
    ...rest,
    notified_at: new Date(now).toISOString(),
    message_status: reached ? 'delivered' : 'not_delivered',
    ...(signs && reached && { signs_at: new Date(now + signer.position * SIGNS_AFTER * MINUTE).toISOString() }),
  };
}

/** Lets the service know a signer; those that it knows stay as they are. */
export const enroll = (signer: StoredSigner, now: number): StoredSigner =>
  signer.d4sign_key_signer
    ? signer
    : notifySigner({ ...signer, status: 'pending', d4sign_key_signer: randomUUID() }, now);

/** Hands a document over to be signed. An agency's first one only has a safe made, which stands when it is sent again. */
export function sendToSignature(
  services: Needs,
  database: string,
  document: Pick<StoredDocument, 'signers'>,
  before?: StoredDocument,
): Pick<StoredDocument, 'status' | 'signers' | 'd4sign_uuid' | 'simulated'> {
  if (!integrationOf(services, database, 'd4sign')?.active) refuse(400, 'signingIsOff');
  const { signers } = document;
  if (!signers.length) refuse(400, 'Document has no signers');
  const now = Date.now();
  const asked = before?.status === 'pending_safe_creation';
  const ready = asked || documentRecords(services).count(database, { sent: true }) > 0;
  if (!ready) return { status: 'pending_safe_creation', signers, d4sign_uuid: null, simulated: true };
  return {
    status: 'waiting_signature',
    signers: signers.map((signer) => enroll(signer, now)),
    d4sign_uuid: randomUUID(),
    simulated: true,
  };
}

/** Reminds a signer, but not every moment. */
export function remind(document: StoredDocument, key: string): StoredSigner[] {
  const now = Date.now();
  const signer =
    document.signers.find((one) => one.d4sign_key_signer === key && one.status === 'pending') ??
    refuse(404, 'Signer not found');
  if (document.status !== 'waiting_signature') refuse(400, 'Document is not waiting for signatures');
  const reminded = notifySigner(signer, now);
  if (reminded.message_status === 'not_delivered') refuse(400, 'signerOutOfReach');
  const wait = Math.ceil(PAUSE - (now - Date.parse(signer.notified_at ?? '')) / MINUTE);
  if (wait > 0) refuse(400, `${documentRefusals.signerMustWait} ${wait} minutes`);
  return document.signers.map((one) => (one === signer ? reminded : one));
}

/** The signers as they stand at a time: who was to sign by then has signed. An agreement that lacks a party isn't signed. */
export function signaturesAt(
  { signers, missing_parties = [] }: Pick<StoredDocument, 'signers' | 'missing_parties'>,
  now: string,
): { signers: StoredSigner[]; status: Document['status'] } {
  const after = signers.map((signer): StoredSigner =>
    signer.status === 'pending' && signer.signs_at && signer.signs_at <= now
      ? { ...signer, status: 'signed', message_status: 'read' }
      : signer,
  );
  return {
    signers: after,
    status:
      !missing_parties.length && after.every((signer) => signer.status === 'signed') ? 'signed' : 'waiting_signature',
  };
}
