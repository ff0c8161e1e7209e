import { fill } from '#core/utils/fill';

/** One thing that a listing portal asks of the agency, or one of its plans. */
export interface AdvertField {
  /** The label, and what the field is known by. */
  name: string;
  /** "boolean", "select", "plan" or a text. */
  type: string;
  value: string | number | boolean | null;
  required: boolean;
  position: number;
}

export interface PortalSettings {
  fields: AdvertField[];
  /** "xml" for a portal that reads a feed. */
  integration_type: string;
  /** The portal lets an agency publish without counting places. */
  unlimited_plan: boolean;
  /** It knows no other way. */
  only_unlimited_plan: boolean;
}

/** The source of contacts that nobody has named one for. */
export const NO_MEDIA_SOURCE = 'Nenhum';

/** A way by which contacts come to the agency. Contacts hold their source by its name. */
export interface MediaSource {
  /** Null until the server knows the source. */
  db_id: number | null;
  name: string;
  active: boolean;
  inactive: boolean;
  /** Every agency has it from the start. */
  default: boolean;
  type: string | null;
  /** Only for a listing portal: what it asks for. */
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
