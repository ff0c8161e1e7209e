import { deleteErrorKey as contactKept, updateErrorKey } from '#contacts/contacts-server.service';
import { insertErrorKey } from '#properties/property-refusals';

/** Keys that tell no more than that something failed. */
const GENERAL = /_(insert|update|delete)_error$/;

/** A refusal in the words that the screens have for it, else in the server's own. */
export function refusalWords(kind: string, message: string): string {
  const keys =
    kind === 'property' ? [insertErrorKey(message)] : [updateErrorKey({ message }, kind), contactKept({ message })];
  return keys.find((key) => !GENERAL.test(key)) ?? message;
}
