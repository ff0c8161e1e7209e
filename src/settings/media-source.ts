import { fill } from '#core/utils/fill';

/** A field or a plan that a listing portal offers. */
export interface AdvertField {
  /** The label, also used as the key. */
  name: string;
  /** "boolean", "select", "plan" or a kind of text. */
  type: string;
  value: string | number | boolean | null;
  required: boolean;
  position: number;
}

export interface PortalSettings {
  fields: AdvertField[];
  /** "xml" for portals that read a feed. */
  integration_type: string;
  /** The portal allows an unlimited number of properties. */
  unlimited_plan: boolean;
  /** The portal always allows an unlimited number of properties. */
  only_unlimited_plan: boolean;
}

/** The source of contacts without a known one. */
export const NO_MEDIA_SOURCE = 'Nenhum';

/** A source of contacts. Contacts store its name. */
export interface MediaSource {
  /** Null until the source is stored. */
  db_id: number | null;
  name: string;
  active: boolean;
  inactive: boolean;
  /** Every agency starts with it. */
  default: boolean;
  type: string | null;
  /** The fields and plans of a listing portal; null for other sources. */
  settings: PortalSettings | null;
}

export interface PortalMediaSource extends MediaSource {
  settings: PortalSettings;
}

export function fillMediaSource(source: Partial<MediaSource> = {}): MediaSource {
  const active = source.active ?? !source.inactive;
  return fill<MediaSource>(
    { db_id: null, name: '', active, inactive: !active, default: false, type: null, settings: null },
    source,
  );
}
