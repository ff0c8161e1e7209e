import { escapeHtml } from '#core/markup/escape-html';
import { pick } from '#core/utils/pick';
import type { UserProfile } from '#core/user/user-profile';
import { type Document, type DocumentFile, fillDocument } from '#documents/document';
import type { DocumentKindEnum, DocumentStatusEnum } from '#documents/document-enums';
import { documentKinds } from '#documents/document-kinds';
import { hasGoneOut, statusesFor } from '#documents/form/document-rules';
import { isParty } from '#documents/form/signers/signer-rules';
import { notify } from '#local/notifications/notifications';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { Services } from '#local/services';
import { logUser } from '#local/timeline/user-logs';
import { contentOf } from './document-changes.ts';
import { uploadedPath } from './document-files.ts';
import { tellDocument } from './document-history.ts';
import { requireSeen } from './document-people.ts';
import { documentRecords, plainFields, type StoredDocument } from './document-records.ts';
import { enroll, notifySigner, sendToSignature, signaturesAt } from './signature-service.ts';

type Caller = Pick<Call, 'user' | 'database' | 'rules'>;
type New = Omit<StoredDocument, 'db_id' | 'code'>;

/** Whether a request may set the status. The others follow from sending or signing the document. */
function canChoose(kind: DocumentKindEnum, status: DocumentStatusEnum): boolean {
  const { choices, sending, signing } = documentKinds[kind];
  return status === 'canceled' ? !!signing : choices.includes(status) && status !== sending?.by;
}

/** The history entry for each status that gets one. */
export const statusTitles: Partial<Record<DocumentStatusEnum, string>> = {
  waiting_signature: 'document_waits_for_signature',
  signed: 'document_signed',
  canceled: 'document_canceled',
  notified_signers: 'document_signers_notified',
  waiting_file_attach: 'document_requested',
  file_save: 'document_file_added',
};

/** Stores a new document, or the changes of `before`, and sends it out if the requested status says so. */
export function saveDocument(
  services: Services,
  call: Caller,
  sent: Partial<Document>,
  before?: StoredDocument,
): StoredDocument {
  const { database, user } = call;
  const records = documentRecords(services);
  const wish = sent.status ?? before?.status ?? 'file_save';
  if (before?.status === 'signed' && wish !== 'signed')
    refuse(400, wish === 'canceled' ? 'documentIsFinished' : 'documentIsSigned');
  // A colleague has sent or canceled the document since this user opened it. Saving would undo that.
  if (
    before &&
    hasGoneOut(before) &&
    wish !== before.status &&
    !statusesFor(before.document_type, before).includes(wish)
  )
    refuse(400, 'documentHasChanged');
  const now = new Date().toISOString();
  const whole: New = { ...(before ?? newDocument(user.uid, now)), ...contentOf(services, sent, before) };
  if (!whole.name.trim()) refuse(400, 'Name is required');
  requireSeen(services, call, whole, before);
  const after: New = { ...whole, ...outcomeOf(services, database, whole, wish, before), updated_at: now };
  return services.db.transaction(() => {
    const stored = before ? records.update(database, before.db_id, after)! : records.insert(database, after);
    const kept = new Set(stored.files.map(({ url }) => url));
    forgetFiles(services, database, before?.files.filter(({ url }) => !kept.has(url)) ?? []);
    const title = stored.status !== before?.status && statusTitles[stored.status];
    if (title) tellDocument(services, database, stored, title, user.uid);
    const action = before ? 'update' : 'create';
    logUser(services, database, user.uid, { log_type: 'document', action, details: { title: stored.name } });
    return stored;
  });
}

/**
 * Deletes files that were uploaded for a document, as anyone with their address can open them. Files that another
 * document names stay, also if it belongs to another agency of the user who uploaded them.
 */
export function forgetFiles(
  services: Pick<Services, 'db' | 'documents' | 'files'>,
  database: string,
  files: readonly DocumentFile[],
): void {
  for (const path of files.flatMap(({ url }) => uploadedPath(url) ?? [])) {
    const [folder, owner = ''] = path.split('/');
    const others = folder === 'users' ? services.documents.get<UserProfile>('usersProfile', owner)?.databases : [owner];
    const isNamed = (agency: string): boolean => documentRecords(services).count(agency, { files: { has: path } }) > 0;
    if (![database, ...(others ?? [])].some(isNamed)) services.files.remove(path);
  }
}

export function newDocument(uid: string, created_at: string): New {
  const { db_id: _id, signers: _signers, ...blank } = fillDocument();
  return { ...blank, signers: [], user: uid, created_at, updated_at: created_at };
}

/** The fields that change with the requested status. Sending also notifies the signers. */
function outcomeOf(
  services: Services,
  database: string,
  document: New,
  wish: DocumentStatusEnum,
  before?: StoredDocument,
): Partial<New> {
  const { document_type: kind, signers } = document;
  const now = Date.now();
  const { sending, signing } = documentKinds[kind];
  if (wish === sending?.by) {
    if (!signing)
      return { status: sending.becomes, signers: signers.map((signer) => notifySigner(signer, now, false)) };
    if (!document.d4sign_uuid) return sendToSignature(services, database, document, before);
  }
  const stays = wish === before?.status && kind === before.document_type;
  if (!stays && !canChoose(kind, wish)) refuse(400, 'Invalid status');
  if (signing === 'on_paper')
    return {
      status: wish,
      signers: signers.map((signer) => ({ ...signer, status: wish === 'signed' ? 'signed' : 'pending' })),
    };
  if (!document.d4sign_uuid || wish !== 'waiting_signature') return { status: wish };
  if (!signers.length) refuse(400, 'Document has no signers');
  const stay = signers.map(({ contact_id }) => contact_id);
  const parties = before?.signers.filter((signer) => isParty(document, signer)) ?? [];
  const missing_parties = [...(before?.missing_parties ?? []), ...parties.map(({ contact_id }) => contact_id)].filter(
    (id, i, all) => !stay.includes(id) && all.indexOf(id) === i,
  );
  // Signers who were added after the document was sent are notified now.
  const enrolled = signers.map((signer) => enroll(signer, now));
  return { missing_parties, ...signaturesAt({ signers: enrolled, missing_parties }, new Date(now).toISOString()) };
}

/** Stores a copy that can be edited and sent again. */
export function duplicateDocument(services: Services, call: Caller, original: StoredDocument): StoredDocument {
  const { document_type, files, signers } = original;
  const content = pick(original, plainFields);
  const [status] = documentKinds[document_type].choices;
  return saveDocument(services, call, { ...content, document_type, files, signers, status: status! });
}

/** Simulates the signers: those whose time has come sign now. Call it before reading documents. */
export function letSignersSign(services: Services, database: string): void {
  const now = new Date().toISOString();
  services.db.forEach(
    documentRecords(services).all(database, { next_signature: { from: '1', to: now } }),
    (document) => {
      const after = documentRecords(services).update(database, document.db_id, {
        ...signaturesAt(document, now),
        updated_at: now,
      })!;
      if (after.status !== 'signed') return;
      tellDocument(services, database, after, 'document_signed');
      notify(services, database, after.user, {
        type: 'system',
        action: 'open_document',
        title: 'document_signed',
        description: escapeHtml(after.name),
        link: { type: 'Document', db_id: after.db_id, document: String(after.db_id) },
      });
    },
  );
}
