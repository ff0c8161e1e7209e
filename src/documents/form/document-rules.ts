import { findRefusal } from '#core/requests/find-refusal';
import { documentRefusals } from '#documents/server-refusals';
import type { Document, DocumentTextTemplate, Phone } from '../document';
import type { DocumentKindEnum, DocumentStatusEnum } from '../document-enums';

type Standing = Pick<Document, 'document_type' | 'status'>;

const BEFORE_SENDING: Record<DocumentKindEnum, readonly DocumentStatusEnum[]> = {
  electronic_signature: ['draft', 'send_to_signature'],
  face_to_face_signature: ['draft', 'waiting_signature', 'signed'],
  notify_signers: ['draft', 'notify_signers'],
  attach_file: ['file_save'],
  request_document: ['draft', 'send_to_request'],
};

const AFTER_SENDING: Partial<Record<DocumentKindEnum, Partial<Record<DocumentStatusEnum, DocumentStatusEnum[]>>>> = {
  electronic_signature: {
    waiting_signature: ['waiting_signature', 'canceled'],
    pending_safe_creation: ['send_to_signature', 'canceled'],
    signed: ['signed'],
    canceled: ['canceled'],
  },
  face_to_face_signature: { signed: ['signed'] },
  notify_signers: { notified_signers: ['notified_signers'] },
  request_document: { waiting_file_attach: ['waiting_file_attach'] },
};

/**
 * The label of the save button. While the safe is being created there is no button until the user chooses another
 * status.
 */
export const SAVE_TEXTS: Record<DocumentStatusEnum, string> = {
  draft: 'save_and_exit',
  notified_signers: 'save_and_exit',
  send_to_signature: 'send',
  file_save: 'send',
  send_to_request: 'send',
  waiting_signature: 'save',
  signed: 'save',
  canceled: 'save',
  waiting_file_attach: 'save',
  notify_signers: 'notify',
  pending_safe_creation: '',
};

/**
 * The statuses that a user can choose. They depend on the stored document, so that a choice can be undone before
 * saving.
 */
export function statusesFor(kind: DocumentKindEnum, stored?: Standing): readonly DocumentStatusEnum[] {
  const cancelable = stored && (kind === 'electronic_signature' || kind === 'face_to_face_signature');
  const reached = stored?.document_type === kind ? AFTER_SENDING[kind]?.[stored.status] : undefined;
  return reached ?? [...BEFORE_SENDING[kind], ...(cancelable ? (['canceled'] as const) : [])];
}

/** Changes the kind and sets its usual status. Only "attach_file" keeps more than one file. */
export function withKind(document: Document, kind: DocumentKindEnum): Document {
  return {
    ...document,
    document_type: kind,
    status: kind === 'face_to_face_signature' ? 'draft' : BEFORE_SENDING[kind].at(-1)!,
    files: kind === 'attach_file' ? document.files : document.files.slice(0, 1),
    shared: document.shared || kind === 'request_document',
  };
}

/** Documents that were sent, signed or canceled keep their kind, links and content. */
export function hasGoneOut({ document_type, status, d4sign_uuid }: Standing & Pick<Document, 'd4sign_uuid'>): boolean {
  return !!d4sign_uuid || !!AFTER_SENDING[document_type]?.[status];
}

export function isDeletable({ document_type, status }: Standing): boolean {
  if (document_type === 'attach_file' || status === 'draft') return true;
  return status === (document_type === 'face_to_face_signature' ? 'waiting_signature' : 'canceled');
}

/** A text whose content was just deleted still has its title, so its editor stays open. */
export const isInUse = ({ title, content }: DocumentTextTemplate): boolean => !!(title || content);

/** Whether the required file or text is missing. A request for papers needs neither. */
function isDocumentRequired({ document_type, files, text_templates }: Document): boolean {
  if (files.length || document_type === 'request_document') return false;
  return document_type === 'attach_file' || !text_templates.some(({ content }) => content);
}

/** The translation key of what is missing in the first step, or ''. */
export function firstStepFault(document: Document, goneOut: boolean): string {
  if (document.files.some(({ status }) => status === 'in_transfer')) return 'document_in_transfer';
  if (document.files.some(({ status }) => status === 'error')) return 'document_file_not_sent';
  if (!document.name.trim()) return 'document_name_required';
  return !goneOut && isDocumentRequired(document) ? 'document_required' : '';
}

/** Drafts from the online rental are opened ready to be sent. */
export function toEdit(stored: Document): Document {
  const { source, document_type, status } = stored;
  const sends = source === 'digital_real_estate' && document_type === 'electronic_signature' && status === 'draft';
  return sends ? { ...stored, status: 'send_to_signature' } : stored;
}

/** Leaves out the country's flag and the phone's type, which only the field needs. */
const plainPhone = ({ country_code, number }: Partial<Phone> = {}): Phone => ({
  country_code: country_code || '+55',
  number: number ?? '',
});

export function toSent(document: Document): Document {
  const { document_type, status } = document;
  const signers = document.signers.map((signer) => ({ ...signer, signer_number: plainPhone(signer.signer_number) }));
  const onPaper = document_type === 'face_to_face_signature';
  return {
    ...document,
    name: document.name.trim(),
    // Documents signed on paper don't need the signature service's safe.
    status: onPaper && status === 'pending_safe_creation' ? 'waiting_signature' : status,
    // Links add signers to every kind of document, because the user may still change the kind. Attached files have
    // none.
    signers:
      document_type === 'attach_file'
        ? signers.filter(({ action }) => action !== 'POST').map((signer) => ({ ...signer, action: 'DELETE' }))
        : signers,
  };
}

/** Whether this save sends the document to its signers, or hands it over on paper. */
export function isLeaving({ status }: Standing, stored?: Standing): boolean {
  return (
    status !== stored?.status &&
    ['send_to_signature', 'send_to_request', 'notify_signers', 'waiting_signature'].includes(status)
  );
}

/** A document at the signature service can only be changed while the integration is active. */
export function documentRequireIntegration({ document_type, status }: Standing): boolean {
  return (
    document_type !== 'face_to_face_signature' && (status === 'waiting_signature' || status === 'pending_safe_creation')
  );
}

/** Tells the wizard to stay open with a notice, to explain that the safe isn't ready, or to close. */
export function afterSave(sent: Document, status: DocumentStatusEnum): { notice: string } | 'safe_pending' | 'close' {
  if (status === 'pending_safe_creation' && sent.status !== status) return 'safe_pending';
  if (status === sent.status) {
    const isOut = sent.document_type === 'electronic_signature' && ['waiting_signature', 'signed'].includes(status);
    return isOut ? { notice: 'document_saved' } : 'close';
  }
  if (sent.status === 'send_to_signature') return { notice: 'document_send_to_signature' };
  if (sent.status !== 'notify_signers') return 'close';
  const many = sent.signers.filter(({ action }) => action !== 'DELETE').length > 1;
  return { notice: many ? 'notified_signers' : 'signer_notified' };
}

const REFUSALS = {
  signingIsOff: 'd4sign/integration_not_enabled',
  largerThan10MB: 'document_larger_than_10mb',
  largerThan25MB: 'document_larger_than_25mb',
  documentNotFound: 'document_not_found',
  documentHasChanged: 'document_changed',
};

export const refusalKey = (message: string, isNew: boolean): string =>
  findRefusal(message, documentRefusals, REFUSALS, { exact: true }) ??
  (isNew ? 'document_save_error' : 'document_update_error');
