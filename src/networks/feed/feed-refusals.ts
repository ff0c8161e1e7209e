import { RequestError } from '#core/requests/request-error';

/** Where trying again wouldn't help. */
const REFUSALS: Partial<Record<number, string>> = {
  403: 'network_no_longer_member',
  404: 'post_or_comment_gone',
  409: 'post_property_not_shared',
};

/** What to tell of a post or comment that wasn't sent, read or deleted. */
export const feedFailure = (error: unknown, otherwise: string): string =>
  REFUSALS[RequestError.from(error).status] ?? otherwise;
