import { RequestError } from '#core/requests/request-error';

/** Errors that can't be solved by trying again. */
const REFUSALS: Partial<Record<number, string>> = {
  403: 'network_no_longer_member',
  404: 'post_or_comment_gone',
  409: 'post_property_not_shared',
};

/** The translation key of why a post or comment couldn't be sent, read or deleted. */
export const feedFailure = (error: unknown, otherwise: string): string =>
  REFUSALS[RequestError.from(error).status] ?? otherwise;
