import { queryPair } from '#core/requests/query-text';
import { toDay } from '#core/dates/day';

/** The kinds of records that have revisions. */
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

/** "revision_" + action is the translation key. */
export const revisionActions = ['created', 'updated', 'deleted'] as const;
export type RevisionAction = (typeof revisionActions)[number];

export interface RevisionFilter {
  register_type: RegisterType;
  start_at: Date;
  end_at: Date;
  /** "all" or empty for all changes. */
  action: RevisionAction | 'all' | '';
  /** Empty for all users. */
  user_id: string;
  /** Empty for all records. */
  code: string;
}

/** An earlier state of a record. */
export interface Revision {
  revision_key: string;
  action: RevisionAction | (string & {});
  /** In lists, the columns. Otherwise the whole record, as the record's own screen expects it. */
  details: Record<string, unknown>;
  /** Only contacts: "person" or "organization". */
  type?: string;
  /** The names of the changed fields. */
  changed: string[];
  /** In lists, the day when the state arose, if that was before the revision. */
  since?: string;
}

export interface Revisions {
  revisions: Revision[];
  /** Empty on the last page. */
  cursor: string;
}

export interface RestoreRemark {
  /** A translation key. The text may contain {{names}}. */
  text: string;
  /** Codes of records, or names of items. */
  names: string[];
}

/** The restored record, with the keys that open it. */
export interface RevisionRestoreResult {
  type: RegisterType | (string & {});
  details: {
    /** The translation key of a notice to show. */
    message?: string;
    /** What couldn't be restored with the record, or still needs a decision. */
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

/** The query's format for days: 2024-5-7. */
const plainDay = (date: Date): string => toDay(date).replaceAll('-0', '-');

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
