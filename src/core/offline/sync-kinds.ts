/** A kind of record that can be written without a connection. */
export interface SyncKind {
  /** Its word in the request, and in the texts about it. */
  kind: string;
  /** The device's store, which kinds may share. */
  store: string;
  /** Where new records go, and the path of one that the server knows. */
  create: string;
  change: string;
  /** People learn of a refusal. */
  tells?: boolean;
}

/** In the order in which they go up: what others refer to comes first. */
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
