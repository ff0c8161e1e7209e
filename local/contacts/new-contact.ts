/*
 * Completes a partial contact so that it can be inserted; the collection adds `db_id` and `code`.
 */
import type { ContactKind } from '#contacts/contact-enums';
import type { StoredContact } from './contact-records.ts';

/** Fills the missing fields of a new contact. */
export function newContact(
  given: Partial<StoredContact>,
  type: ContactKind,
  uid: string,
  clientId?: string,
): Omit<StoredContact, 'db_id' | 'code'> {
  const now = new Date().toISOString();
  // The order matters: given fields replace the defaults, even with undefined, while type and tags
  // come last and can't be overridden. The tag for the kind comes first, without duplicates.
  return {
    firstname: '',
    lastname: '',
    name: '',
    active: true,
    favorite: false,
    private: false,
    review_pending: false,
    location: '',
    media_source: null,
    media_sources: [],
    manager: '',
    shared: [],
    deal_rotation_id: null,
    bank_data: [],
    pix: [],
    profile_image_url: null,
    values: {},
    created_at: now,
    updated_at: now,
    ...given,
    type,
    tags: [...new Set([type === 'lead' ? 'lead' : 'contact', ...(given.tags ?? [])])].filter(
      (tag) => tag !== 'contacts',
    ),
    ...(clientId && { client_id: `${uid}:${clientId}` }),
  };
}
