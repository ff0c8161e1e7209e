import type { UserProfile } from '#core/user/user-profile';
import type { Document, DocumentList, DocumentSummary } from '#documents/document';
import { isElectronic } from '#documents/form/document-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import type { LocalArea, Services } from '#local/services';
import { registerDeletionGuard } from '#local/store/deletion-guards';
import { logUser } from '#local/timeline/user-logs';
import { registerHandOverStep } from '#local/users/hand-over';
import { knownLinks, presentPeople } from './document-people.ts';
import { documentRecords, type StoredDocument } from './document-records.ts';
import { onlyOwn, requireOnDocument } from './document-rights.ts';
import { duplicateDocument, forgetFiles, letSignersSign, saveDocument } from './document-saving.ts';
import { writeDemoDocuments } from './demo/demo-documents.ts';
import { documentFee, remind } from './signature-service.ts';

type Caller = Pick<Call, 'database' | 'user' | 'rules'>;

const PAGE = 50;
/**
 * The columns a caller may sort by. Any other `order_by` falls back to the newest first, and
 * `sort_by` is then ignored.
 */
const COLUMNS = ['created_at', 'document_type', 'status', 'name'];
/**
 * For creating and copying, where no right on an existing record covers the new one. Routes with
 * an empty object rely on `found` instead.
 */
const SAVES = { area: 'document' } as const;

export const documents: LocalArea = {
  register(services) {
    const { api } = services;
    const records = documentRecords(services);
    const found = (
      call: Pick<Call, 'database' | 'params' | 'user' | 'rules'>,
      needed: 'read' | 'read_write' | 'read_write_delete',
    ): StoredDocument => {
      // Has to come before the record is read. Otherwise a document whose last signature is due
      // would still look open and could be changed or deleted.
      letSignersSign(services, call.database);
      const document = records.get(call.database, call.params['id'] ?? '') ?? refuse(404, 'documentNotFound');
      requireOnDocument(call, document, needed);
      return document;
    };

    api.get('/documents', { area: 'document' }, (call): DocumentList => {
      letSignersSign(services, call.database);
      const { document_type, status, order_by = '', sort_by, property_id, contact_id, cursor } = call.query;
      const sorted = COLUMNS.includes(order_by);
      // Filters are added only when given, and `all` counts as not given. `onlyOwn` adds the limit
      // that the caller's rights impose.
      const page = records.page(call.database, {
        where: {
          ...onlyOwn(call),
          ...(document_type && document_type !== 'all' && { document_type }),
          ...(status && status !== 'all' && { status }),
          ...(property_id && { property: property_id }),
          ...(contact_id && { contacts: { has: contact_id } }),
        },
        order: [sorted ? order_by : 'created_at'],
        descending: sorted ? sort_by === 'desc' : true,
        limit: PAGE,
        ...(cursor && { cursor }),
      });
      return {
        documents: page.rows.map((document) => toRow(services, call, document)),
        cursor: page.cursor,
        count: page.count,
      };
    });
    api.get('/document/:id', {}, (call) => toDocument(services, call, found(call, 'read')));
    api.post<Partial<Document>>('/documents', SAVES, (call) =>
      toDocument(services, call, saveDocument(services, call, call.body)),
    );
    // `found` runs as an argument, so a missing document or right is refused before saving starts.
    // The stored record it passes marks this as a change and not a new document.
    api.post<Partial<Document>>('/document/:id', {}, (call) =>
      toDocument(services, call, saveDocument(services, call, call.body, found(call, 'read_write'))),
    );
    // Reading the source is enough, as the copy is a new document and leaves the source unchanged.
    api.post('/document/:id/duplicate', SAVES, (call) =>
      toDocument(services, call, duplicateDocument(services, call, found(call, 'read'))),
    );
    api.post('/document/:id/signer/:key/resend', {}, (call) => {
      const document = found(call, 'read_write');
      // `remind` refuses by throwing, so the signers are written only after a reminder went out.
      records.update(call.database, document.db_id, { signers: remind(document, call.params['key'] ?? '') });
      return {};
    });
    api.delete('/document/:id', {}, (call) => {
      const document = found(call, 'read_write_delete');
      // These two statuses block deletion only for electronic documents, while `signed` and
      // `notified_signers` block it for any type. Drafts and canceled documents can go.
      const out = isElectronic(document) && ['waiting_signature', 'pending_safe_creation'].includes(document.status);
      if (out || document.status === 'signed' || document.status === 'notified_signers')
        refuse(400, 'Esse documento já foi enviado');
      // The record goes before its files, so that this document no longer counts among those that
      // still name them.
      records.remove(call.database, document.db_id);
      forgetFiles(services, call.database, document.files);
      const details = { title: document.name };
      logUser(services, call.database, call.user.uid, { log_type: 'document', action: 'delete', details });
      return {};
    });
    api.get('/document-fee', { area: 'document' }, ({ database }) => documentFee(services, database));

    // Returning a reason stops the deletion of the property; `undefined` lets it go on.
    registerDeletionGuard(services, 'property', (database, property) =>
      records.count(database, { property: String(property) }) ? 'propertyHasDocument' : undefined,
    );
    registerHandOverStep(services, 'documents', ({ database, from, to }) => {
      // Collected before the updates, which take the records out of this very filter. The length
      // is the number of documents handed over.
      const own = records.all(database, { user: from });
      for (const { db_id } of own) records.update(database, db_id, { user: to });
      return own.length;
    });
  },

  demo: writeDemoDocuments,
};

/**
 * Later entries override the spread record: contacts, links and signers as the caller may see them
 * replace the stored ones, and the id becomes text. `user` is null when the owner has no profile.
 */
function toDocument(services: Services, call: Caller, stored: StoredDocument): Document {
  const { user: uid, updated_at: _touched, missing_parties: _missing, db_id, code: _code, ...document } = stored;
  const profile = services.documents.get<UserProfile>('usersProfile', uid);
  const { contacts, signers } = presentPeople(services, call, stored);
  return {
    ...document,
    contacts,
    ...knownLinks(services, call, stored),
    db_id: String(db_id),
    user: profile
      ? {
          uid,
          fullname: profile.fullname,
          email: profile.email,
          ...(profile.profile_image_url && { profile_image_url: profile.profile_image_url }),
        }
      : null,
    signers: signers.map(({ notified_at: _notified, signs_at: _signs, ...signer }) => signer),
  };
}

/** Lists leave out the texts, which are long. */
function toRow(services: Services, call: Caller, stored: StoredDocument): DocumentSummary {
  const { text_templates: _texts, ...row } = toDocument(services, call, stored);
  return row;
}
