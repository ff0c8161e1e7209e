import { RequestError } from '#core/requests/request-error';

const REFUSALS: Record<number, string> = {
  403: 'partnership_not_permitted',
  409: 'partnership_answered_already',
  410: 'partnership_over',
};

/** The key of the words for an answer to a proposal that wasn't taken, in the chat and beside the item. */
export const whyUnanswered = (error: unknown, otherwise: string): string =>
  REFUSALS[RequestError.from(error).status] ?? otherwise;
