import { deleteErrorKey as contactKept, updateErrorKey } from '#contacts/contacts-server.service';
import { deleteErrorKey, insertErrorKey, updateErrorKey as propertyErrorKey } from '#properties/property-refusals';

/** Translation keys that only say that something failed. */
const GENERAL = /_(insert|update|delete)_error$|^error_on_delete$/;

/**
 * The text of a refusal: the one that screens show for it, or the server's. `isNew` means that the server doesn't have
 * the record yet.
 */
export function refusalWords(kind: string, message: string, isNew: boolean): string {
  const keys =
    kind === 'property'
      ? [isNew ? insertErrorKey(message) : propertyErrorKey(message), deleteErrorKey(message)]
      : [updateErrorKey({ message }, kind), contactKept({ message })];
  return keys.find((key) => !GENERAL.test(key)) ?? message;
}
