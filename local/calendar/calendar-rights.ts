import type { AccessLevel } from '#core/user/user-rules';
import { refuse } from '#local/refusal';
import type { Call } from '#local/rest/api';
import { allows } from '#local/rest/rights';
import type { Services } from '#local/services';
import { hiddenWords, withoutWords } from '#local/timeline/known-text';
import type { ItemContent, StoredItem } from './calendar-records.ts';

type Texts = Pick<StoredItem, 'title' | 'description'>;

/**
 * An item's title and description as the user may see them. In texts by colleagues, names and streets of linked records
 * are cut out if the user may not see them.
 */
export function knownTexts(
  services: Pick<Services, 'db'>,
  call: Pick<Call, 'database' | 'user' | 'rules'>,
  { title, description, contact_id, guests, properties, user, created_by }: ItemContent & { created_by?: string },
): Texts {
  if ([user, created_by].includes(call.user.uid)) return { title, description };
  const words = hiddenWords(services, call, {
    contacts: [contact_id, ...guests.map((guest) => guest.contact_id)],
    properties: properties.map(({ id }) => id),
  });
  return withoutWords({ title, description }, words);
}

/** Refuses with 400: after a save, clients take a 403 to mean that Google has ended Kavori's access. */
export function requireToWrite(level: AccessLevel, needed: AccessLevel): void {
  if (!allows(level, needed)) refuse(400, 'notPermitted');
}
