import { randomUUID } from 'node:crypto';
import type { Document, DocumentFee } from '#documents/document';
import { documentRefusals } from '#documents/server-refusals';
import { integrationOf } from '#local/integrations/entries';
import { refuse } from '#local/refusal';
import type { Services } from '#local/services';
import { documentRecords, type StoredDocument, type StoredSigner } from './document-records.ts';

type Needs = Pick<Services, 'db'>;

const MINUTE = 60_000;
/** Minutes between two notices to the same signer. */
const PAUSE = 60;
/** Simulated signers sign one after the other, each this many minutes after the one before. */
const SIGNS_AFTER = 3;

const PRICES = { document: 6.9, sms: 0.35, whatsapp: 0.9 };

/** An agency's first document is free. */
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

/** Marks the signer as notified. A simulated signer without a valid address never signs. */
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

/** Registers and notifies a signer whom the signature service doesn't know yet. */
export const enroll = (signer: StoredSigner, now: number): StoredSigner =>
  signer.d4sign_key_signer
    ? signer
    : notifySigner({ ...signer, status: 'pending', d4sign_key_signer: randomUUID() }, now);

/**
 * Sends a document to be signed. An agency's first document only requests its safe, the service's folder for the
 * agency; the user sends it again when the safe is ready.
 */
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

/** Reminds a signer, at most once an hour. */
export function remind(document: StoredDocument, key: string): StoredSigner[] {
  const now = Date.now();
  const signer =
    document.signers.find((one) => one.d4sign_key_signer === key && one.status === 'pending') ??
    refuse(404, 'Signer not found');
  if (document.status !== 'waiting_signature') refuse(400, 'Document is not waiting for signatures');
  const reminded = notifySigner(signer, now);
  if (reminded.message_status === 'not_delivered') refuse(400, 'Signer is out of reach');
  const wait = Math.ceil(PAUSE - (now - Date.parse(signer.notified_at ?? '')) / MINUTE);
  if (wait > 0) refuse(400, `${documentRefusals.signerMustWait} ${wait} minutes`);
  return document.signers.map((one) => (one === signer ? reminded : one));
}

/** The signers at a given time. The document is signed when all of them have signed and no party is missing. */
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
