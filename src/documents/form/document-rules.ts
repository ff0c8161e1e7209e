import { findRefusal } from '#core/requests/find-refusal';
import { documentKinds } from '#documents/document-kinds';
import { documentRefusals } from '#documents/server-refusals';
import type { Document, DocumentTextTemplate, Phone } from '../document';
import type { DocumentKindEnum, DocumentStatusEnum } from '../document-enums';

type Standing = Pick<Document, 'document_type' | 'status'>;

/** Whether the signature service gets the document. */
export const isElectronic = ({ document_type }: Pick<Document, 'document_type'>): boolean =>
  documentKinds[document_type].signing === 'electronic';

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
  const { choices, reached, signing } = documentKinds[kind];
  const afterSending = stored?.document_type === kind ? reached[stored.status] : undefined;
  return afterSending ?? [...choices, ...(stored && signing ? (['canceled'] as const) : [])];
}

/** Changes the kind and sets its usual status. Only filed documents keep more than one file. */
export function withKind(document: Document, kind: DocumentKindEnum): Document {
  const { sending, choices, isFiled, isRequest } = documentKinds[kind];
  return {
    ...document,
    document_type: kind,
    status: sending?.by ?? choices[0]!,
    files: isFiled ? document.files : document.files.slice(0, 1),
    shared: document.shared || isRequest,
  };
}

/** Documents that were sent, signed or canceled keep their kind, links and content. */
export function hasGoneOut({ document_type, status, d4sign_uuid }: Standing & Pick<Document, 'd4sign_uuid'>): boolean {
  return !!d4sign_uuid || !!documentKinds[document_type].reached[status];
}

export function isDeletable({ document_type, status }: Standing): boolean {
  const { isFiled, signing } = documentKinds[document_type];
  if (isFiled || status === 'draft') return true;
  return status === (signing === 'on_paper' ? 'waiting_signature' : 'canceled');
}

/** A text whose content was just deleted still has its title, so its editor stays open. */
export const isInUse = ({ title, content }: DocumentTextTemplate): boolean => !!(title || content);

/** Whether the required file or text is missing. A request for papers needs neither. */
function isDocumentRequired({ document_type, files, text_templates }: Document): boolean {
  const { isFiled, isRequest } = documentKinds[document_type];
  if (files.length || isRequest) return false;
  return isFiled || !text_templates.some(({ content }) => content);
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
  const sends = source === 'digital_real_estate' && isElectronic({ document_type }) && status === 'draft';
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
  const { isFiled, signing } = documentKinds[document_type];
  return {
    ...document,
    name: document.name.trim(),
    // Documents signed on paper don't need the signature service's safe.
    status: signing === 'on_paper' && status === 'pending_safe_creation' ? 'waiting_signature' : status,
    // Links add signers to every kind of document, because the user may still change the kind. Attached files have
    // none.
    signers: isFiled
      ? signers.filter(({ action }) => action !== 'POST').map((signer) => ({ ...signer, action: 'DELETE' }))
      : signers,
  };
}

/** Whether this save sends the document to its signers, or hands it over on paper. */
export function isLeaving({ document_type, status }: Standing, stored?: Standing): boolean {
  const leaves = status === documentKinds[document_type].sending?.by || status === 'waiting_signature';
  return leaves && status !== stored?.status;
}

/** A document at the signature service can only be changed while the integration is active. */
export function documentRequireIntegration({ document_type, status }: Standing): boolean {
  return (
    documentKinds[document_type].signing !== 'on_paper' &&
    (status === 'waiting_signature' || status === 'pending_safe_creation')
  );
}

/** Tells the wizard to stay open with a notice, to explain that the safe isn't ready, or to close. */
export function afterSave(sent: Document, status: DocumentStatusEnum): { notice: string } | 'safe_pending' | 'close' {
  if (status === 'pending_safe_creation' && sent.status !== status) return 'safe_pending';
  if (status === sent.status) {
    const isOut = isElectronic(sent) && ['waiting_signature', 'signed'].includes(status);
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
