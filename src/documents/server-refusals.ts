/**
 * Gives each refusal text a name. Values mix sentences and keys, and `as const` keeps them as
 * readonly literal types.
 */
export const documentRefusals = {
  documentNotFound: 'Document not found',
  documentIsFinished: 'Esse documento já foi finalizado',
  documentIsSigned: 'document_already_signed',
  documentHasChanged: 'document_changed',
  signingIsOff: 'd4sign/integration_not_enabled',
  largerThan10MB: 'document_file_larger_than_10mb',
  largerThan25MB: 'document_file_larger_than_25mb',
  /** The number of minutes follows. */
  signerMustWait: 'You can send another after',
} as const;
