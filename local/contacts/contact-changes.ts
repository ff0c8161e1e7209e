/*
 * Turns a contact record sent by a client into a patch for the stored one, and applies the links
 * that it names. `changesOf` merges sent and stored data but leaves writing the contact to its
 * caller, which can still check the result. `saveLinks` writes links at once and uses the
 * contact's key as one end, so the contact must be stored first. Both stop through `refuse` on
 * invalid input, so a caller that has already written needs a transaction around them.
 */
import type { BankAccountEntry, Contact, ContactLink, EntryAction, PixKey } from '#contacts/contact';
import type { ContactKind } from '#contacts/contact-enums';
import { allFields, type CustomFieldValue } from '#core/fields/custom-field';
import type { PhoneEntry } from '#core/user/user-profile';
import { storedPicture } from '#local/files/pictures';
import { refuse } from '#local/refusal';
import { locate } from '#local/places/places';
import type { Call } from '#local/rest/api';
import { shapeOf } from '#local/rest/shapes';
import type { Services } from '#local/services';
import type { Stored } from '#local/store/collection';
import { tellAssociation } from '#local/timeline/contact-events';
import { NO_MEDIA_SOURCE } from '#settings/media-source';
import { contactLinks, contactRecords, plainFields, type StoredContact, type StoredLink } from './contact-records.ts';
import { requireLinkable } from './contact-rights.ts';
import { isSameRelationship } from './same-relationship.ts';

export type SentContact = Partial<Omit<Contact, 'db_id'>> & { db_id?: string | number };

/** The configurable fields that the services read themselves, so their types are checked. */
const valuesShape = shapeOf<{ phone: PhoneEntry[] | null; email: string[] | null }>('field_values');

/** Names of persons have only letters, blanks and these signs. */
const isName = (text: string): boolean => /^[\p{L}\p{M}\s.'’-]*$/u.test(text);

/** Returns the changes that a sent record makes to the stored one. Refuses invalid names. */
export function changesOf(
  services: Services,
  sent: SentContact,
  kind: ContactKind,
  before?: StoredContact,
): Partial<StoredContact> {
  const changes: Partial<StoredContact> = {};
  // Missing fields keep their stored value.
  for (const field of plainFields) if (sent[field] !== undefined) Object.assign(changes, { [field]: sent[field] });
  const values = sentValues(sent);
  // Sent values are spread last, so they win by field key and the other fields stay: stored city A
  // and state B with a sent city C give city C and state B.
  if (values)
    changes.values = {
      ...before?.values,
      ...Object.fromEntries(values.map(({ field_id, value }) => [field_id, value])),
    };
  // Checks the merged values, so stored phones and e-mails have to pass as well.
  if (changes.values) valuesShape.check(changes.values);
  // When no values were sent, this compares the stored address with nothing and may be true. The
  // next line therefore asks for `changes.values` too.
  const hasMoved = ADDRESS.some((field) => (changes.values ?? {})[field] !== before?.values[field]);
  // Also looks up an unchanged address if no coordinates are stored yet. The result replaces a
  // `location` that was copied with the plain fields.
  if (changes.values && (hasMoved || !before?.location)) changes.location = locationOf(changes.values);
  // Applies to stored contacts whose gender is sent empty. Leaving the field out passes, and so
  // does a new contact without it.
  if (values?.some(({ field_id, value }) => field_id === 'gender' && before && !value)) refuse(400, 'genderMissing');

  if (kind === 'organization') {
    if (sent.name !== undefined) changes.name = sent.name.trim() || refuse(400, 'Name is required');
  } else if (sent.firstname !== undefined || sent.lastname !== undefined) {
    // A half that wasn't sent comes from the stored record, so that `name` stays complete: stored
    // "Ana Lima" with a sent lastname "Souza" becomes "Ana Souza". One half may be empty, but not
    // both.
    const firstname = (sent.firstname ?? before?.firstname ?? '').trim();
    const lastname = (sent.lastname ?? before?.lastname ?? '').trim();
    if (!isName(firstname)) refuse(400, 'firstnameInvalid');
    if (!isName(lastname)) refuse(400, 'lastnameInvalid');
    Object.assign(changes, {
      firstname,
      lastname,
      name: `${firstname} ${lastname}`.trim() || refuse(400, 'fullnameInvalid'),
    });
  }

  // An empty string stands for no manager, whether null or a DELETE entry was sent.
  if (sent.manager !== undefined)
    changes.manager = sent.manager && sent.manager.action !== 'DELETE' ? sent.manager.id : '';
  if (sent.managers_shared) changes.shared = withEntries(before?.shared ?? [], sent.managers_shared);
  // The lease mark is taken from the stored key with the same `pix_key`, never from the client,
  // which can neither set nor clear it. The sent list otherwise replaces the stored one.
  const isLinked = ({ pix_key }: PixKey): boolean =>
    !!before?.pix.some((key) => key.pix_key === pix_key && key.linked_to_lease);
  if (sent.pix)
    changes.pix = sent.pix.map(({ linked_to_lease: _, ...key }) =>
      isLinked(key) ? { ...key, linked_to_lease: true } : key,
    );
  if (sent.bank_data) changes.bank_data = withAccounts(before?.bank_data ?? [], sent.bank_data);
  // The history grows when the source changes to a real one. Saving the same source again,
  // clearing it or choosing "none" adds no entry.
  if (
    sent.media_source !== undefined &&
    sent.media_source !== before?.media_source &&
    sent.media_source &&
    sent.media_source !== NO_MEDIA_SOURCE
  ) {
    const history = changes.media_sources ?? before?.media_sources ?? [];
    changes.media_sources = [...history, { name: sent.media_source, date: new Date().toISOString() }];
  }
  // A null `profile_image_url` removes the picture, while a URL there changes nothing. Without a
  // new image or that null, the stored picture stays.
  const picture = sent.profile_image ?? (sent.profile_image_url === null ? null : undefined);
  if (picture !== undefined)
    changes.profile_image_url = picture ? (storedPicture(services, 'contacts', picture) ?? picture) : null;
  return changes;
}

/**
 * `locationOf` unpacks these by position, so the order must match its variables.
 */
const ADDRESS = ['address', 'neighborhood', 'city', 'state', 'zipcode'];

/** The coordinates of the address, as "-23.5,-46.6"; empty without a street or postal code. */
export function locationOf(values: Record<string, unknown>): string {
  const [address = '', neighborhood = '', city = '', state = '', zip_code = ''] = ADDRESS.map((field) =>
    String(values[field] ?? ''),
  );
  const found = (address || zip_code) && locate({ address, neighborhood, city, state, zip_code });
  return found ? `${found.latitude},${found.longitude}` : '';
}

/** Clients send flat `field_values`; a record made on a device may still have grouped `fields`. */
function sentValues({ field_values, fields }: SentContact): CustomFieldValue[] | undefined {
  // If both forms are sent, the flat one wins. A grouped field without a value becomes null and so
  // clears the stored value.
  return (
    field_values ?? (fields ? allFields(fields).map(({ field_id, value = null }) => ({ field_id, value })) : undefined)
  );
}

/**
 * The sent entries are edits, not the full list: before [a, b] with b as DELETE and a new c gives
 * [a, c]. Repeated ids collapse, and a DELETE wins over another entry with the same id.
 */
function withEntries(before: string[], sent: { id: string; action?: EntryAction }[]): string[] {
  const gone = new Set(sent.filter((entry) => entry.action === 'DELETE').map((entry) => entry.id));
  return [...new Set([...before, ...sent.map((entry) => entry.id)])].filter((id) => !gone.has(id));
}

const isSameAccount = (one: BankAccountEntry, other: BankAccountEntry): boolean =>
  (['bank_id', 'agency', 'account', 'account_type'] as const).every((key) => one[key] === other[key]);

/**
 * Accounts that aren't sent are kept. Those with a known id are changed or removed, and those
 * without an id are added unless a kept account has the same bank details.
 */
function withAccounts(before: BankAccountEntry[], sent: BankAccountEntry[]): BankAccountEntry[] {
  // New ids continue from the highest stored one: after 1 and 3 comes 4. Accounts deleted in this
  // call still count, so their ids aren't given out again here.
  let last = Math.max(0, ...before.map((account) => Number(account.id)));
  const kept = before.flatMap((account) => {
    const { action, ...change } = sent.find((entry) => entry.id === account.id) ?? {};
    if (action === 'DELETE') return account.linked_to_lease ? refuse(400, 'Bank account is linked to a lease') : [];
    return { ...account, ...change };
  });
  // A device may send a new account twice, because it doesn't know the account's key yet.
  const added = sent
    .filter((entry) => !entry.id && entry.action !== 'DELETE' && !kept.some((known) => isSameAccount(known, entry)))
    .map(({ action: _, ...account }) => ({ ...account, id: String(++last) }));
  return [...kept, ...added];
}

/** Adds, changes and removes links of the contact. Links between other contacts are refused. */
export function saveLinks(
  services: Services,
  call: Pick<Call, 'user' | 'rules' | 'database'>,
  contact: StoredContact,
  sent: SentContact,
): void {
  const { database, user } = call;
  const links = contactLinks(services);
  /** The same relationship may already be stored from the other contact's page. */
  const isKnown = ({ from, to, associate_type }: Omit<StoredLink, keyof Stored>): boolean => {
    // Looks for links in the opposite direction, from the other contact to this one, and passes
    // both records on for comparing the two types.
    const ends = [from, to].flatMap((end) => contactRecords(services).get(database, end) ?? []);
    return links
      .all(database, { from: to, to: from })
      .some((known) => isSameRelationship(known.associate_type, associate_type, ends));
  };
  const entries: ContactLink[] = [
    ...(sent.persons_associated ?? []),
    ...(sent.persons ?? []),
    ...(sent.organizations_associated ?? []),
  ];
  for (const { id, action, associate_type = '', ...other } of entries) {
    // The other contact's key comes under different names. Without any of them this is NaN, which
    // adds no link.
    const to = Number(other.contact_id ?? other.person_id ?? other.organization_id ?? other.db_id);
    const link = id ? links.get(database, id) : undefined;
    // Having a link's key isn't enough: one of its ends must be the contact being saved.
    if (link && link.from !== contact.db_id && link.to !== contact.db_id) refuse(403, 'notPermitted');
    // A link whose new type would repeat one stored from the other side is removed instead of
    // changed. If B already has A as "Cônjuge", changing A's link to B to "Cônjuge" leaves B's
    // link alone.
    if (id && action === 'DELETE') links.remove(database, id);
    else if (link && link.associate_type !== associate_type && isKnown({ ...link, associate_type }))
      links.remove(database, link.db_id);
    else if (id) links.update(database, id, { associate_type });
    else if (to && action !== 'DELETE') {
      // The other contact may have been deleted while the form was open. Save the rest.
      if (!contactRecords(services).get(database, to)) continue;
      // Asked for new links only, so a user can still change or remove a link to a contact that he
      // may not see.
      requireLinkable(services, call, [to]);
      if (isKnown({ from: contact.db_id, to, associate_type })) continue;
      // A device may send a new link twice, because it doesn't know the link's key yet.
      if (links.all(database, { from: contact.db_id, to }).some((known) => known.associate_type === associate_type))
        continue;
      tellAssociation(
        services,
        database,
        links.insert(database, { from: contact.db_id, to, associate_type }),
        user.uid,
      );
    }
  }
}
