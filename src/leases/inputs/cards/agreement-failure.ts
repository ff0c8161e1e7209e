import { RequestError } from '#core/requests/request-error';
import type { DetailsFailure } from '#widgets/details/details-placeholder.component';

/** The error to show when a lease or contract can't be read. */
export function agreementFailure(kind: 'lease' | 'contract', error: unknown): DetailsFailure | undefined {
  if (!error) return undefined;
  const { status } = RequestError.from(error);
  if (status === 403) return { text: 'not_permitted', icon: 'lock_outline', final: true };
  if (status === 404) return { text: `${kind}_not_found`, icon: 'search_off', final: true };
  return { text: `${kind}_get_error`, icon: 'cloud_off', final: false };
}
