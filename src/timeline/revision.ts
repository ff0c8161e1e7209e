import { queryPair } from '#core/requests/query-text';
import { toDay } from '#core/dates/day';

/** The kinds of records whose states are kept. */
export const registerTypes = [
  'deal',
  'property',
  'report',
  'site_content',
  'text_template',
  'contact',
  'lead',
  'calendar',
  'lease',
  'signature_and_sale',
  'parameters',
] as const;
export type RegisterType = (typeof registerTypes)[number];

/** What became of the record; "revision_" before it is the key of its name. */
export const revisionActions = ['created', 'updated', 'deleted'] as const;
export type RevisionAction = (typeof revisionActions)[number];

export interface RevisionFilter {
  register_type: RegisterType;
  start_at: Date;
  end_at: Date;
  /** "all" or nothing for every change. */
  action: RevisionAction | 'all' | '';
  /** Empty for everybody's. */
  user_id: string;
  /** Blank for every record. */
  code: string;
}

/** A state that a record once had. */
export interface Revision {
  revision_key: string;
  action: RevisionAction | (string & {});
  /** In a list, its columns; read by itself, the whole record as its screen takes it. */
  details: Record<string, unknown>;
  /** Of a contact: "person" or "organization". */
  type?: string;
  /** The fields that the change was about, by their names in the record. */
  changed: string[];
}

export interface Revisions {
  revisions: Revision[];
  /** Empty when no page follows. */
  cursor: string;
}

export interface RestoreRemark {
  /** The key of a sentence, which may name what it is about as {{names}}. */
  text: string;
  /** Codes of records. */
  names: string[];
}

/** What was restored, and what opens it. */
export interface RevisionRestoreResult {
  type: RegisterType | (string & {});
  details: {
    /** The key of a text to show. */
    message?: string;
    /** What couldn't come back with the record, or still needs a decision. */
    remarks?: RestoreRemark[];
    db_key?: string;
    code?: string;
    type?: string;
    report_key?: string;
    content_key?: string;
    contact_type?: string;
    contact_code?: string;
  };
}

/** A day as the list of revisions is asked for it: 2024-5-7. */
const plainDay = (date: Date): string => toDay(date).replaceAll('-0', '-');

/** Asks for the revisions that fit the filter. */
export function toRevisionQuery(
  { start_at, end_at, action, user_id, code }: RevisionFilter,
  order: 'ASC' | 'DESC',
): string {
  const pairs = [
    queryPair('start_at', plainDay(start_at)),
    queryPair('end_at', plainDay(end_at)),
    queryPair('order_date', order),
    action && action !== 'all' && queryPair('action', action),
    user_id && queryPair('user_id', user_id),
    code.trim() && queryPair('code', code.trim()),
  ];
  return pairs.filter(Boolean).join('&');
}
