import { deleteErrorKey as contactKept, updateErrorKey } from '#contacts/contacts-server.service';
import { deleteErrorKey, insertErrorKey, updateErrorKey as propertyErrorKey } from '#properties/property-refusals';

/** Keys that tell no more than that something failed. */
const GENERAL = /_(insert|update|delete)_error$|^error_on_delete$/;

/** A refusal in the words that the screens have for it, else in the server's own. New is what the server never had. */
export function refusalWords(kind: string, message: string, isNew: boolean): string {
  const keys =
    kind === 'property'
      ? [isNew ? insertErrorKey(message) : propertyErrorKey(message), deleteErrorKey(message)]
      : [updateErrorKey({ message }, kind), contactKept({ message })];
  return keys.find((key) => !GENERAL.test(key)) ?? message;
}

/** Somebody has deleted the record meanwhile, so that saving it again wouldn't help. */
export const isGone = (words: string): boolean => ['contact_not_found', 'property_gone'].includes(words);
