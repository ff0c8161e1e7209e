import { RequestError } from '#core/requests/request-error';

const REFUSALS: Record<number, string> = {
  403: 'partnership_not_permitted',
  409: 'partnership_answered_already',
  410: 'partnership_over',
};

/** The translation key for an answer to a proposal that failed, for the chat and the item's page. */
export const whyUnanswered = (error: unknown, otherwise: string): string =>
  REFUSALS[RequestError.from(error).status] ?? otherwise;
