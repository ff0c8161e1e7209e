/*
 * Builds a full property record in layers: plain fields of a blank property, then empty values for
 * what only the record holds, then the given fields, which win.
 */
import { pick } from '#core/utils/pick';
import { fillProperty } from '#properties/property';
import { plainFields, type StoredProperty } from './property-records.ts';

/** A new property with defaults for all missing fields. */
export function newProperty(
  given: Partial<StoredProperty>,
  at = new Date().toISOString(),
): Omit<StoredProperty, 'db_id' | 'code'> {
  const blank = fillProperty();
  // A given field that is explicitly undefined also replaces its default.
  return {
    ...pick(blank, plainFields),
    site_highlights_section: false,
    building_id: null,
    owners: [],
    links: [],
    features: [],
    values: {},
    photos: [],
    cover_photo: null,
    cover_photo_private: null,
    multimidias: [],
    last_media: 0,
    owner_changes: false,
    created_at: at,
    updated_at: at,
    ...given,
  };
}
