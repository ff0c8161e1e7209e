import { toQueryText } from '#core/requests/query-text';

export interface Asker {
  phoneNumber: string;
  userName: string;
  realEstate: string;
}

/** The form by which an agency asks for automations, filled in with what is known of who asks. */
export function buildMakeUrl(form: string, { phoneNumber, userName, realEstate }: Asker): string {
  const entries = { 'entry.1841644015': phoneNumber, 'entry.573951894': userName, 'entry.1859202122': realEstate };
  return `${form}?&${toQueryText(entries)}`;
}
