/*
 * Gives names to the texts with which the server refuses changes to deals and pipeline groups, so
 * that other code needn't repeat them. Some are sentences and others are keys, and they must match
 * the server's spelling exactly, including its punctuation.
 */
import { commonRefusals } from '#core/requests/server-refusals';

/**
 * The common refusals come first, so an entry below would replace one of the same name.
 */
export const dealRefusals = {
  ...commonRefusals,
  dealHasEnded: 'Deal has ended',
  dealIsWon: 'Deal is won',
  stageIsGone: 'Pipeline not found',
  tooManyFavorites: 'Can only have 10 favorite deals per pipeline group',
  valueMissing: 'Parameter "value" must be greater than zero',
  commissionTooHigh: 'message_deal_net_commission',
  commissionIsPaid: 'Commission is paid',
  reserveHasEnded: 'Reserve has ended',
  reserveDaysTaken: 'Property is reserved in this period',
} as const;

export const pipelineRefusals = {
  groupNameInvalid: 'PipelineGroup name invalid!',
  groupKeyInvalid: 'PipelineGroup description key invalid!',
  groupHasRotation: 'Pipeline Group have deal rotation!',
  stageNameMissing: 'Parameter "name" is required',
  /** The server adds a colon and the highest deal number in the group. */
  numberTaken: 'has_deal_with_code',
} as const;
