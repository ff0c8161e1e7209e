import type { DocumentKindEnum, DocumentStatusEnum } from '#documents/document-enums';

type Statuses = readonly DocumentStatusEnum[];

interface DocumentKind {
  icon: string;
  /** How people sign it; null if nobody does. */
  signing: 'electronic' | 'on_paper' | null;
  /** Kept with its links only: it has any number of files, but no text and no signers. */
  isFiled: boolean;
  /** Asks people for a paper, so it needs no content of its own. Not offered by agencies without properties. */
  isRequest: boolean;
  /** The status with which a user sends it to its signers, and the one that it gets then. */
  sending: { by: DocumentStatusEnum; becomes: DocumentStatusEnum } | null;
  /** The statuses that a user can choose before the document has gone out. */
  choices: Statuses;
  /** The statuses of documents that have gone out, each with those that a user can choose then. */
  reached: Partial<Record<DocumentStatusEnum, Statuses>>;
  /** The statuses in the list's filter; null if it doesn't offer this kind. */
  filter: Statuses | null;
}

/** What each kind of document means, for client and services. Forms and lists offer every kind of this table. */
export const documentKinds: Readonly<Record<DocumentKindEnum, DocumentKind>> = {
  electronic_signature: {
    icon: 'draw',
    signing: 'electronic',
    isFiled: false,
    isRequest: false,
    sending: { by: 'send_to_signature', becomes: 'waiting_signature' },
    choices: ['draft', 'send_to_signature'],
    reached: {
      waiting_signature: ['waiting_signature', 'canceled'],
      pending_safe_creation: ['send_to_signature', 'canceled'],
      signed: ['signed'],
      canceled: ['canceled'],
    },
    filter: ['draft', 'pending_safe_creation', 'waiting_signature', 'signed', 'canceled'],
  },
  face_to_face_signature: {
    icon: 'history_edu',
    signing: 'on_paper',
    isFiled: false,
    isRequest: false,
    sending: null,
    choices: ['draft', 'waiting_signature', 'signed'],
    reached: { signed: ['signed'] },
    filter: ['draft', 'waiting_signature', 'signed', 'canceled'],
  },
  notify_signers: {
    icon: 'campaign',
    signing: null,
    isFiled: false,
    isRequest: false,
    sending: { by: 'notify_signers', becomes: 'notified_signers' },
    choices: ['draft', 'notify_signers'],
    reached: { notified_signers: ['notified_signers'] },
    filter: ['draft', 'notified_signers'],
  },
  attach_file: {
    icon: 'attach_file',
    signing: null,
    isFiled: true,
    isRequest: false,
    sending: null,
    choices: ['file_save'],
    reached: {},
    filter: ['file_save'],
  },
  request_document: {
    icon: 'upload_file',
    signing: null,
    isFiled: false,
    isRequest: true,
    sending: { by: 'send_to_request', becomes: 'waiting_file_attach' },
    choices: ['draft', 'send_to_request'],
    reached: { waiting_file_attach: ['waiting_file_attach'] },
    filter: null,
  },
};

type KindWithSigners = Exclude<DocumentKindEnum, 'attach_file'>;

export const hasSigners = (kind: DocumentKindEnum): kind is KindWithSigners => !documentKinds[kind].isFiled;
