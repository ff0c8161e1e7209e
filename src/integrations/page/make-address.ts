import { toQueryText } from '#core/requests/query-text';

export interface Asker {
  phoneNumber: string;
  userName: string;
  realEstate: string;
}

/** The address of the request form for automations, filled in with the user's data. */
export function buildMakeUrl(form: string, { phoneNumber, userName, realEstate }: Asker): string {
  const entries = { 'entry.1841644015': phoneNumber, 'entry.573951894': userName, 'entry.1859202122': realEstate };
  return `${form}?&${toQueryText(entries)}`;
}
