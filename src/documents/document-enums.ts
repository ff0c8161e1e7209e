/** Each kind is also the translation key of its name. */
export const DocumentKindEnum = {
  electronic_signature: 'electronic_signature',
  face_to_face_signature: 'face_to_face_signature',
  notify_signers: 'notify_signers',
  attach_file: 'attach_file',
  request_document: 'request_document',
} as const;
export type DocumentKindEnum = keyof typeof DocumentKindEnum;

/** Each status is also the translation key of its name. */
export const DocumentStatusEnum = {
  draft: 'draft',
  /** The signature service is creating the agency's safe, its folder for documents. */
  pending_safe_creation: 'pending_safe_creation',
  send_to_signature: 'send_to_signature',
  waiting_signature: 'waiting_signature',
  signed: 'signed',
  canceled: 'canceled',
  notify_signers: 'notify_signers',
  notified_signers: 'notified_signers',
  file_save: 'file_save',
  send_to_request: 'send_to_request',
  waiting_file_attach: 'waiting_file_attach',
} as const;
export type DocumentStatusEnum = keyof typeof DocumentStatusEnum;

/** Which part of the product created the document. */
export const DocumentSignatureProviderEnum = {
  kavori: 'kavori',
  digital_real_estate: 'digital_real_estate',
  devolus: 'devolus',
} as const;
export type DocumentSignatureProviderEnum = keyof typeof DocumentSignatureProviderEnum;

/** The wizard's mode. */
export const DocumentStateEnum = { CREATE: 0, EDIT: 1 } as const;
export type DocumentStateEnum = (typeof DocumentStateEnum)[keyof typeof DocumentStateEnum];
