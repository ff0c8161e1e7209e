/** A kind of record that can be edited offline. */
export interface SyncKind {
  /** Its name in requests and in texts. */
  kind: string;
  /** The name of the store; several kinds may share one. */
  store: string;
  /** The path for new records. `change` is the path for existing ones. */
  create: string;
  change: string;
  /** Notify the user if the server refuses a record. */
  tells?: boolean;
}

/** Uploaded in this order: records that others refer to come first. */
export const syncKinds: readonly SyncKind[] = [
  { kind: 'media_source', store: 'media_sources', create: 'media-sources', change: 'media-source' },
  { kind: 'neighborhood', store: 'neighborhoods', create: 'neighborhoods', change: 'neighborhoods' },
  { kind: 'property_type', store: 'property_types', create: 'property-types', change: 'property-types' },
  { kind: 'property_feature', store: 'property_features', create: 'property-features', change: 'property-feature' },
  { kind: 'organization', store: 'contacts', create: 'organizations', change: 'organization', tells: true },
  { kind: 'person', store: 'contacts', create: 'persons', change: 'person', tells: true },
  { kind: 'lead', store: 'leads', create: 'leads', change: 'lead', tells: true },
  { kind: 'property', store: 'properties', create: 'properties', change: 'property', tells: true },
  { kind: 'timeline', store: 'timelines', create: 'timeline', change: 'timeline' },
];
